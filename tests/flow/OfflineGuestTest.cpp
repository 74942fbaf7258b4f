// Tests a guest whose network comes and goes.
#include "localisation/Terms.h"
#include "localisation/terms/login.h"
#include "state/ExerciseNames.h"
#include "state/progress/WorkRecordManager.h"
#include "support/GuestChild.h"
#include "ui/adultcheck/ParentalGate.h"

class OfflineGuestTest : public GuestChild {
 protected:
  bool KnowsAnswer(const Question&) override { return true; }

  void GetStartedAndLoseConnection(const std::string& product) {
    this->product = product;
    GoOnline();
    GetStarted();
    FollowTour();
    backend->server.SwitchOff();
  }
  void TapInDrawer(const std::string& entry) {
    app->Get<View>("drawer")->Show();
    app->Wait(0.6);
    Tap(entry);
    app->Wait(0.5);
  }
  void PassGate() {
    const auto gate = app->Get<ParentalGate>("pinModalManager/parentalGate");
    gate->boxes->BeginTyping();
    app->Type(gate->correctCode);
    app->Tap(gate->primaryButton);
    app->Wait(1);
  }
  bool IsShown(const std::string& name) { return app->Find(name)->IsActive(); }
  bool IsInSignUp() { return IsShown("signUp/baseView"); }
};

TEST_F(OfflineGuestTest, SeesNothingThatNeedsAnAccount) {
  GetStartedAndLoseConnection("english");
  TapInDrawer("friendsMenuButton");
  EXPECT_FALSE(IsInSignUp());
  EXPECT_EQ(TextOf("friendsLockedPopup/card/messageText"), Terms::messageFeatureUnavailableOffline());
  app->PictureInAllShapes("offline-guest-friends");
  Tap("friendsLockedPopup/card/okButton");

  Tap("offlineFlagButton");
  EXPECT_EQ(TextOf("explanationPopup/card/message"), Terms::messageLogOutLosesWork());
  app->PictureInAllShapes("offline-guest-badge");
  Tap("explanationPopup/card/closeButton");

  TapInDrawer("signOutButton");
  EXPECT_EQ(TextOf("MainMenu/choiceModal/modal/messages/messageText"), Terms::messageLogOutLosesWork());
  app->PictureInAllShapes("offline-guest-logout");
  Tap("MainMenu/choiceModal/modal/buttons/primaryButton");
  EXPECT_FALSE(IsInSignUp());

  // Before the placement test is done, nobody could repeat it, so its button would be missing anyway.
  State::SetJsonProperty(StateKeys::assessmentDone, true);
  TapInDrawer("settingsMenuButton");
  app->PictureInAllShapes("offline-guest-settings");
  EXPECT_FALSE(IsInSignUp());
  EXPECT_FALSE(IsShown("ChildDetailsButton"));

  Tap("workProgrammeButton");
  PassGate();
  app->PictureInAllShapes("offline-guest-work-programme");
  EXPECT_TRUE(IsShown("workProgrammePanel"));
  constexpr char repeatPlacementTest[] = "recalibrateButton";
  for (const char* accountButton : {repeatPlacementTest, "UpdateQuestionDatabaseButton"})
    EXPECT_FALSE(IsShown(accountButton)) << accountButton;
}

TEST_F(OfflineGuestTest, GetsAllTabsAndFriendsAfterSigningUp) {
  GetStartedAndLoseConnection("spell");
  // The friends' page opens for children who have done the placement test, worked today and reached their target.
  State::SetJsonProperty(StateKeys::assessmentDone, true);
  State::SetJsonProperty(StateKeys::targetStars, 1);
  WorkRecordManager::RecordExerciseInWorkRecords(ExerciseNames::xADay, 1, {{.question = Question{.id = 1}}}, {}, 0);

  // A grown-up has a look at the settings. Guests have no PIN, so they only have to pass the parental gate.
  TapInDrawer("settingsMenuButton");
  Tap("workProgrammeButton");
  PassGate();

  backend->server.SwitchOn();
  TapInDrawer("signOutButton");
  Tap("MainMenu/choiceModal/modal/buttons/primaryButton");  // stays, and makes an account
  ASSERT_TRUE(IsInSignUp());
  FillInSignUp();

  EXPECT_TRUE(IsShown("accessibilityPanel"));
  EXPECT_TRUE(IsShown("ChildDetailsButton"));
  EXPECT_FALSE(IsShown("friendsMenuButton/padlock"));
  EXPECT_TRUE(IsShown("workProgrammeButton/words/lockedIcon")) << "from now on, this tab needs the family's PIN";
}
