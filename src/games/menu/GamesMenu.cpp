#include "games/menu/GamesMenu.h"

#include <map>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(GamesButton)
COMPONENT(GamesMenu)

namespace {

struct MenuGame {
  std::string scene;
  std::string (*label)();
  bool hasSpanishPicture = false;
};

const std::map<std::string, MenuGame> gameScenes = {
    {"crossword", {"Crossword", Terms::titleCrossword}},
    {"wordsearch", {"WordSearch", Terms::titleWordSearch}},
    {"bakeryBlast", {"BakeryBlast", Terms::bakeryGame, true}},
    {"monkeyMania", {"MonkeyMania", Terms::monkeyGame, true}},
    {"hungryDonkey", {"HungryDonkey", Terms::donkeyGame, true}},
    {"mathsExplosion", {"MathsExplosion", Terms::bombGame, true}},
    {"muddle", {"Muddle", Terms::titleMuddle}},
    {"spaceman", {"Spaceman", Terms::titleSpaceman}},
};

}  // namespace

void GamesButton::SetButtonLockState(bool isLocked) {
  locked = isLocked;
  padlock->SetActive(isLocked);
}

void GamesButton::SetGame(const std::string& label, const std::string& image) {
  const Picture picture = Util::LoadImage(image);
  if (picture && screenshot) screenshot->SetPicture(picture);
  object->Find("face/Label")->Get<Text>()->SetText(label);
}

GamesMenu::GameIds GamesMenu::MathsGamesOfChild() {
  if (CurrentStateManager::IsInEarlyYears()) return mathsEarlyYearsGamesButtons;
  const bool isInUS = CurrentStateManager::UserRegion() == Constants::Region::US;
  return isInUS ? mathsUSRegionGamesButtons : mathsGamesButtons;
}

GamesMenu::GameIds GamesMenu::GamesOfChild() {
  switch (BuildSettings::Instance->productId) {
    case Constants::MATHS: return MathsGamesOfChild();
    case Constants::ENGLISH: return englishGamesButtons;
    case Constants::SPELL: return spellGamesButtons;
    default: return {};
  }
}

Task<void> GamesMenu::OnLoad() {
  GenerateButtons(GamesOfChild());
  RepositionScroll();
  co_return;
}

void GamesMenu::GenerateButtons(const GameIds& gameIds) {
  for (auto& oldButton : gameTemplate->object->Parent()->Children()) {
    if (oldButton != gameTemplate->object) Destroy(oldButton);
  }
  for (const std::string& id : gameIds) {
    const bool isHidden = CurrentStateManager::GetJsonProperty(id + "Hidden", productSection, false);  // by the backend
    if (!isHidden) AddButton(id);
  }
}

void GamesMenu::AddButton(const std::string& id) {
  const MenuGame& game = gameScenes.at(id);
  const bool isSpanish = game.hasSpanishPicture && ILocalizationManager::CurrentLanguage() == "es-ES";
  const std::string picture = id + (isSpanish ? "Screenshot_es" : "Screenshot");

  Ref<GamesButton> button = Duplicate(gameTemplate);
  button->object->name = id;
  button->object->SetAsLastSibling();
  button->object->Get<Button>()->onClick.Add(this, [this, scene = game.scene] { GameButtonOnClick(scene); });
  button->SetGame(game.label(), picture);
}

void GamesMenu::RepositionScroll() {
  LayoutNow(*scrollRect->object);  // the new buttons may have changed the list's width
  scrollRect->SetHorizontalPosition(0);
}

Task<void> GamesMenu::GameButtonOnClick(std::string sceneName) {
  if (LoadingIndicator::Instance) LoadingIndicator::Instance->Show(sceneName);
  co_await Seconds(0.8);  // while the loading overlay slides over the screen
  SceneParameters::LoadScene(sceneName, {.navigatingFrom = "mainMenu"});
}
