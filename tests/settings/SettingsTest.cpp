// Tests which tabs of the settings open, and for whom.
#include "SettingsTabsFixture.h"
#include "settings/programme/WorkProgramme.h"

class SettingsTest : public SettingsTabsFixture {};

TEST_F(SettingsTest, PinOpensAllTabsForOneVisit) {
  Visit("maths");
  Tap("aboutButton");
  app->PictureInAllShapes("settings-about");
  Tap("ChildDetailsButton");
  EXPECT_FALSE(IsShown("childPanel")) << "it needs the PIN";
  app->Wait(3);
  app->Tap(child->pinModalManager->pinModal->closeButton);
  app->Wait(1);

  OpenLocked("parentDetailsButton");
  app->PictureInAllShapes("settings-parent");
  EXPECT_EQ(TextOf("parentEmailText"), "pat@example.org");
  Tap("ChildDetailsButton");
  app->PictureInAllShapes("settings-child");
  EXPECT_TRUE(IsShown("childPanel"));

  ComeBack();
  EXPECT_FALSE(IsShown("childPanel"));
  EXPECT_TRUE(IsLocked("ChildDetailsButton"));
}

TEST_F(SettingsTest, GuestOnlySeesInformationAboutThisDevice) {
  Deployment::Get().hasAccounts = false;  // or the sign-up would come first
  Open("english");
  Tap("getStartedButton");
  Next();
  WaitForLoad();
  app->Find("views")->GetInParents<MainMenuNavigation>()->OpenSettings();
  app->Wait(1);

  Tap("workProgrammeButton");
  app->Wait(1);
  ParentalGate& gate = *app->Get<ChildDetails>("childPanel")->pinModalManager->parentalGate;
  PassCheck(gate, gate.correctCode);
  const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
  EXPECT_TRUE(programme->deviceSyncIcon->object->IsActive());
  EXPECT_FALSE(programme->serverSyncIcon->object->IsActive());
  app->Picture("settings-guest");

  Tap("aboutButton");
  app->Wait(1);
  EXPECT_TRUE(app->Find("aboutPanel")->IsActive());
  EXPECT_FALSE(app->Find("privacyButton")->IsActive());
  app->Picture("settings-about-guest");
}

TEST_F(SettingsTest, OfflineFeaturesExplainThatTheyNeedTheInternet) {
  Visit("maths");
  OpenLocked("workProgrammeButton");
  const auto explanation = app->Find("explanationPopup");
  backend->server.SwitchOff();
  app->Get<ScrollView>("workProgrammePanel/list/scrollView")->SetVerticalPosition(0);
  Tap("UpdateQuestionDatabaseButton");
  app->Tap(app->Get<WorkProgramme>("workProgrammePanel")->yesOrNoPopup->yesButton);
  app->Wait(3);
  EXPECT_TRUE(explanation->IsActive());
  app->Tap(explanation->Find("card/closeButton"));

  ComeBack();
  Tap("ChildDetailsButton");
  app->Wait(3);
  EXPECT_TRUE(explanation->IsActive());
  app->PictureInAllShapes("settings-offline");
}
