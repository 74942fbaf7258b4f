// A guest who has finished the day's work, and opens the games from the drawer.
#pragma once

#include "core/BuildSettings.h"
#include "engine/values/Random.h"
#include "games/menu/GamesMenuButton.h"
#include "support/GuestChild.h"

class NumberGameTest : public GuestChild {
 protected:
  enum AnswerKind { RightAnswer, WrongAnswer };

  bool KnowsAnswer(const Question&) override { return true; }
  void TakePicture(const std::string& name) { app->PictureInAllShapes("games-" + name); }

  // Opens this product as a new guest.
  void Arrive(const std::string& inProduct, int age = 8) {
    Random::Seed(7);
    product = inProduct;
    GetStarted();
    State::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(MakeDateTime(2026 - age, 1, 1)));
  }
  void OpenDrawer() {
    Menu()->drawer->Show();
    app->Wait(1);
  }
  void OpenGames() {
    BuildSettings::Instance->enableGamesAccess = true;
    Menu()->RefreshLockStatusOfButtons();
    OpenDrawer();
    Tap("gamesMenuButton");
    app->Wait(1);
  }
  void OpenGame(const std::string& id) {
    OpenGames();
    app->Tap(id);
    app->Wait(1);
    WaitForLoad();
  }
  void Choose(const std::string& dialog, const std::string& button) {
    app->Wait(0.5);
    Tap(dialog + "/modal/buttons/" + button);
  }
  void ExpectBackInGames() {
    for (int i = 0; i < 15 && Scenes::Active() != "MainMenu"; ++i) app->Wait(1);
    WaitForLoad();
    ASSERT_EQ(Scenes::Active(), "MainMenu");
    EXPECT_TRUE(Menu()->gamesView->IsVisible());
  }
  void ExpectStars(int stars) {
    EXPECT_EQ(State::GetJsonProperty(StateKeys::points), stars);
    EXPECT_EQ(State::GetJsonProperty(StateKeys::starsThisWeek), stars);
    EXPECT_EQ(State::StarsEarnedToday(), stars);
  }

  template <class T>
  Ref<T> The() {
    return Stage::Scene().GetInSubtree<T>(true);
  }
  Ref<MainMenuNavigation> Menu() { return The<MainMenuNavigation>(); }
};
