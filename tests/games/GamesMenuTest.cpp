#include "games/NumberGameTest.h"

namespace {

class MenuOfGames : public NumberGameTest {
 protected:
  std::string Listed() {
    The<GamesMenu>()->OnLoad();
    std::string ids;
    for (auto& button : The<GamesMenu>()->object->GetAllBelow<GamesButton>()) ids += button->object->name + " ";
    return ids;
  }
  std::string Lock() {
    Menu()->RefreshLockStatusOfButtons();
    app->Wait(0.2);
    return The<GamesMenuButton>()->message;
  }
};

}  // namespace

TEST_F(MenuOfGames, FollowsAgeAndHiddenGames) {
  Arrive("maths", 7);
  OpenGames();
  Keep("menu");
  EXPECT_EQ(Listed(), "bakeryBlast monkeyMania mathsExplosion ");
  State::RemoveJsonProperty(StateKeys::dateOfBirth);
  State::SetJsonProperty("monkeyManiaHidden", true, "maths");
  EXPECT_EQ(Listed(), "bakeryBlast hungryDonkey ");
}

TEST_F(MenuOfGames, OpensOnlyAfterEnoughWorkAndNotAfterTooMuch) {
  Arrive("maths");
  EXPECT_EQ(Lock(), "") << "a guest";
  UserManager::student->first_name = "Maya";
  EXPECT_NE(Lock(), "");
  OpenDrawer();
  Tap("gamesMenuButton");
  Keep("locked");
  EXPECT_FALSE(Menu()->gamesView->IsShown());

  State::SetJsonProperty(StateKeys::assessmentDone, true);
  State::SetJsonProperty(StateKeys::kelvraAge, Decimal(7));
  State::SetJsonProperty(StateKeys::targetStars, 20);
  EXPECT_TRUE(Lock().ends_with("Then the games open.")) << Lock();
  State::UpdateTodaysWorkRecordForGames(7, 0);
  EXPECT_EQ(Lock(), "To open Games, earn 3 more stars.");
  State::UpdateTodaysWorkRecordForGames(3, 0);
  EXPECT_EQ(Lock(), "");
  State::UpdateTodaysWorkRecordForGames(200, 0);
  Lock();
  EXPECT_EQ(The<GamesMenuButton>()->messageType, "HEALTHYUSAGE");
  The<GamesMenuButton>()->HealthyUsageUnlocked();
  EXPECT_EQ(Lock(), "");
}
