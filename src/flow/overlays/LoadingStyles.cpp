#include "flow/overlays/LoadingStyles.h"

#include <map>

#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"

using LoadingTerm = std::string (*)();

struct LoadingStyleRow {
  Color32 panel;
  bool lightText;
  const char* picture;
  std::vector<LoadingTerm> messages;
};

// Games and reward worlds.
static const std::map<std::string, LoadingStyleRow> worldStyles = {
    {"Spaceman",
     {{38, 33, 102}, true, "spacemanWaving", {Terms::loadingGamesSpaceman, Terms::loadingGamesLoadingYourLetters}}},
    {"Muddle",
     {{255, 155, 155}, true, "muddleLoading", {Terms::loadingGamesMuddle, Terms::loadingGamesLoadingYourLetters}}},
    {"MathsExplosion", {{57, 139, 146}, true, "bomb2", {Terms::loadingGamesMathsExplosion}}},
    {"BakeryBlast",
     {{255, 155, 155}, true, "cake4", {Terms::loadingGamesBakeryBlast, Terms::loadingGamesBakingYourCakes}}},
    {"HungryDonkey",
     {{117, 183, 51}, true, "carrot3", {Terms::loadingGamesHungryDonkey, Terms::loadingGamesLoadingYourCarrots}}},
    {"MonkeyMania",
     {{0, 204, 255}, true, "coconut", {Terms::loadingGamesMonkeyMania, Terms::loadingGamesLoadingYourCoconuts}}},
    {"WordSearch",
     {{255, 241, 229},
      false,
      "wordsearchLoading",
      {Terms::loadingGamesWordSearch, Terms::loadingGamesLoadingYourLetters}}},
    {"Crossword",
     {{252, 244, 211}, false, "xWordsLoading", {Terms::loadingGamesXWords, Terms::loadingGamesLoadingYourClues}}},
    {"Pet", {{213, 246, 246}, false, "robotLoading", {Terms::loadingYourRobot, Terms::loadingBuildingYourRobot}}},
    {"Wizard", {{119, 61, 189}, true, "cauldron", {Terms::loadingYourWizard, Terms::loadingPreparingYourPotions}}},
    {"Panda", {{255, 57, 90}, true, "panda_Happy", {Terms::loadingYourPanda}}},
    {"MyTravels", {{167, 223, 242}, true, "plane", {Terms::loadingMyTravels, Terms::loadingPreparingYourMap}}},
};

static const std::vector<LoadingTerm> loadingGames = {Terms::loadingYourGames, Terms::loadingPreparingYourGames};
static const std::vector<LoadingTerm> loadingResults = {Terms::loadingCalculatingYourResults,
                                                        Terms::loadingPreparingYourResults};

// All other scenes look the same, but these have messages of their own.
static const std::map<std::string, std::vector<LoadingTerm>> screenMessages = {
    {"ConceptExplanation", {Terms::loadingYourExplanation, Terms::loadingPreparingYourExplanation}},
    {"Results", loadingResults},
    {"ResultsBaseline", loadingResults},
    {"GamesMenu", loadingGames},
};

static std::vector<std::string> TranslateTerms(const std::vector<LoadingTerm>& terms) {
  std::vector<std::string> texts;
  for (LoadingTerm term : terms) texts.push_back(term());
  return texts;
}

LoadingStyle LoadingStyle::Of(const std::optional<std::string>& name, bool isModal) {
  if (auto world = worldStyles.find(name.value_or("")); world != worldStyles.end()) {
    const LoadingStyleRow& row = world->second;
    return {row.panel, row.lightText, row.picture, TranslateTerms(row.messages)};
  }

  LoadingStyle style{isModal ? Color32{103, 103, 103, 156} : Color32{0, 123, 253}};
  if (auto screen = screenMessages.find(name.value_or("")); screen != screenMessages.end()) {
    style.messages = TranslateTerms(screen->second);
  } else if (name == "Questions") {
    if (SceneParameters::exercise == ExerciseNames::xADay)
      style.messages = {Terms::loadingPersonalisingYourQuestions()};
    style.defaultMessages = LoadingIndicator::GetDefaultQuestionLoadingMessages();
  } else if (name == "MainMenu") {
    if (SceneParameters::viewToShow == "games") style.messages = TranslateTerms(loadingGames);
    style.defaultMessages = LoadingIndicator::GetDefaultLearningZoneLoadingMessages();
  } else {
    style.defaultMessages = LoadingIndicator::GetDefaultLoadingMessages();
  }
  return style;
}

bool LoadingStyle::SlidesIn(const std::optional<std::string>& name) { return worldStyles.contains(name.value_or("")); }
