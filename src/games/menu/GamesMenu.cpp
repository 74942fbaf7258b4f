#include "games/menu/GamesMenu.h"

#include <map>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/tasks/Waits.h"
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

void GamesButton::SetButtonLockState(bool isLocked) { padlock->SetActive(locked = isLocked); }

void GamesButton::SetGame(const std::string& label, const std::string& image) {
  if (Picture picture = Util::LoadImage(image); picture && screenshot) screenshot->SetPicture(picture);
  object->Find("face/Label")->Get<Text>()->SetText(label);
}

GamesMenu::GameIds GamesMenu::GamesOfChild() {
  switch (BuildSettings::Instance->productId) {
    case Constants::MATHS:
      if (CurrentStateManager::GetActualAge() < 7) return mathsEarlyYearsGamesButtons;
      return CurrentStateManager::UserRegion() == Constants::Region::US ? mathsUSRegionGamesButtons : mathsGamesButtons;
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
  for (auto& old : gameTemplate->object->Parent()->Children()) {
    if (old != gameTemplate->object) Destroy(old);
  }
  for (const std::string& id : gameIds) {
    if (CurrentStateManager::GetJsonProperty(id + "Hidden", "versioned", false)) continue;
    const MenuGame& game = gameScenes.at(id);
    const bool inSpanish = game.hasSpanishPicture && ILocalizationManager::CurrentLanguage() == "es-ES";
    Ref<GamesButton> button = Duplicate(gameTemplate);
    button->object->name = id;
    button->object->SetAsLastSibling();
    button->object->Get<Button>()->onClick.Add(this, [this, scene = game.scene] { GameButtonOnClick(scene); });
    button->SetGame(game.label(), id + (inSpanish ? "Screenshot_es" : "Screenshot"));
  }
}

Routine GamesMenu::RepositionScroll() {
  co_await NextFrame();
  scrollRect->SetHorizontalPosition(0);
}

Task<void> GamesMenu::GameButtonOnClick(std::string sceneName) {
  if (LoadingIndicator::Instance) LoadingIndicator::Instance->Show(sceneName);
  co_await Seconds(0.8);
  SceneParameters::LoadScene(sceneName, {.navigatingFrom = "mainMenu"});
}
