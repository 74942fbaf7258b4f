// The main menu's view with the games of this product, each shown as a picture to tap.
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/graphics/Image.h"
#include "engine/ui/ScrollView.h"
#include "flow/menu/MainMenuView.h"

// One game in the menu. The drawer's button for the games menu uses this component, too.
class GamesButton : public Component {
 public:
  Ref<SceneObject> padlock;
  OptionalRef<Image> screenshot;
  bool locked = false;

  void SetButtonLockState(bool isLocked);
  void SetGame(const std::string& label, const std::string& image);

  FIELDS(padlock, screenshot)
};

class GamesMenu : public MainMenuView {
 public:
  using GameIds = std::vector<std::string>;
  static inline const GameIds englishGamesButtons = {"crossword", "wordsearch"},
                              mathsGamesButtons = {"bakeryBlast", "monkeyMania", "mathsExplosion"},
                              mathsUSRegionGamesButtons = {"bakeryBlast", "monkeyMania"},
                              mathsEarlyYearsGamesButtons = {"bakeryBlast", "monkeyMania", "hungryDonkey"},
                              spellGamesButtons = {"muddle", "spaceman"};

  Ref<GamesButton> gameTemplate;
  Ref<ScrollView> scrollRect;

  Task<void> OnLoad() override;
  void GenerateButtons(const GameIds& gameIds);
  Task<void> GameButtonOnClick(std::string sceneName);
  void RepositionScroll();

  FIELDS(gameTemplate, scrollRect)

 private:
  static GameIds GamesOfChild();
  static GameIds MathsGamesOfChild();
  void AddButton(const std::string& id);
};
