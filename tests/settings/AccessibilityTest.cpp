#include "SettingsTabsFixture.h"
#include "localisation/Terms.h"
#include "settings/accessibility/Accessibility.h"
#include "ui/ColouredOverlay.h"

class AccessibilityTest : public SettingsTabsFixture {
 protected:
  void OpenTints() { Tap("accessibilityPanel/list/scrollView/content/right/overlayRow/overlayButton"); }
  void TapTwice(const std::string& name) {
    const Vec2 centre = app->Find(name)->CanvasCentre();
    app->Tap(centre);
    app->Tap(centre);
    app->Wait(0.5);
  }
};

TEST_F(AccessibilityTest, AccessibilityStartsWithWhatSuitsTheChildAndTheGame) {
  Visit("maths");
  app->PictureInAllShapes("settings-accessibility");
  EXPECT_TRUE(app->Get<Toggle>("TextToSpeechToggle")->IsOn()) << "because Sam is seven";
  EXPECT_EQ(app->Get<DropDown>("timerDropdown")->ChosenText(), "10 seconds");
}

TEST_F(AccessibilityTest, ChallengeInTimesTablesStartsWithNineSeconds) {
  Visit("tables");
  app->PictureInAllShapes("settings-accessibility-tables");
  EXPECT_EQ(app->Get<DropDown>("timerDropdown")->ChosenText(), "9 seconds");
}

TEST_F(AccessibilityTest, AccessibilitySettingsAreSavedImmediatelyAndSentOnLeaving) {
  Visit("maths");
  Tap("MusicToggle");
  OpenTints();
  app->PictureInAllShapes("settings-tints");
  Tap("Rose");
  EXPECT_EQ(ColouredOverlay::Instance->image->GetColor(), Color(1, 0.5f, 0.5f, 0.25f));

  const auto timer = app->Get<DropDown>("timerDropdown");
  constexpr int eightSeconds = 1, noTimeLimit = 6;
  timer->Choose(eightSeconds);
  timer->Choose(noTimeLimit);
  app->Wait(0.1);
  EXPECT_EQ(Saved()["maths"], State::currentState["maths"])
      << "it must be saved now, because the child may leave at any moment";

  menu->OpenLearningZone();
  app->Wait(2);
  const Json sent = Json::Parse(backend->StateOf(samsId))["maths"];
  EXPECT_TRUE(sent.Get("muteMusic", false));
  EXPECT_EQ(sent.Get("monkeyManiaTime", 0), 8);
  EXPECT_FALSE(sent.Get("monkeyManiaTimerEnabled", true));

  menu->OpenSettings();
  EXPECT_EQ(timer->ChosenText(), Terms::labelNoTimeLimit());
  EXPECT_EQ(TextOf("selectionButtonLabel"), "Rose");
}

TEST_F(AccessibilityTest, SecondTapOnAChoiceDoesntReachTheSwitchUnderneath) {
  Visit("maths");
  OpenTints();
  TapTwice("Rose");
  EXPECT_EQ(ColouredOverlay::Instance->image->GetColor(), Color(1, 0.5f, 0.5f, 0.25f));
  EXPECT_TRUE(app->Get<Toggle>("TextToSpeechToggle")->IsOn());

  app->Tap("timerDropdown");
  TapTwice("row1");
  EXPECT_EQ(app->Get<DropDown>("timerDropdown")->ChosenText(), "8 seconds");
  EXPECT_TRUE(app->Get<Toggle>("seasonalChallengeToggle")->IsOn());
}
