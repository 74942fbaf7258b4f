#include "app/SceneList.h"
#include "core/BuildSettings.h"
#include "login/LoginTest.h"
#include "login/accesscode/AccessCodeLogin.h"
#include "login/accesscode/LoginKeyboard.h"

class AccessCodeTest : public LoginTest {
 protected:
  Ref<AccessCodeLogin> form;
  Ref<LoginKeyboard> keyboard;

  void SetUp() override {
    GoOnline();
    Open("english");
    BuildSettings::Instance->enableAccessCodes = true;
    Scenes::SetList(ScenesOfThisBuild());
    SceneParameters::LoadScene("AccessCodeLogin");
    WaitForLoad();
    form = app->Find("loginView")->GetInParents<AccessCodeLogin>();
    keyboard = app->Get<LoginKeyboard>("keyboard");
    EXPECT_FALSE(form->parentalGateBypassToggle->object->IsActive());  // only in developers' builds
    Tap("loginWithAccessCodeButton");
    Tap("username");
  }
};

TEST_F(AccessCodeTest, CodeIsSentInCapitalsAndNotRemembered) {
  // Eve's username is eve9, and her code is OWL7.
  constexpr int eve = 108;
  TapKeys("eve");
  Tap("Symbols");
  TapKeys("9");
  Tap("Done");         // leads to the field for the access code
  Tap("loginButton");  // too early, because the code is missing
  app->PictureInAllShapes("access-code-missing");
  EXPECT_TRUE(form->accessCode->errorText->object->IsActive());
  EXPECT_TRUE(backend->ReceivedBodies("authenticatestudent").empty());

  Tap("Symbols");  // back to the letters
  TapKeys("owl");
  Tap("Symbols");
  TapKeys("7");
  Tap("CapsLock");  // among the symbols, this key shows the second page
  app->Picture("access-code-signs");
  Tap("Done");
  app->Wait(3);
  WaitForLoad();
  EXPECT_EQ(backend->ReceivedBodies("authenticatestudent").at(0).Get("password", ""), "OWL7");
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->id, eve);
  EXPECT_NE(StoredSettings::GetText("lastLoginType"), "student");
}

TEST_F(AccessCodeTest, NextPupilIsNotSignedInAsTheLastOne) {
  TapKeys("eve");
  app->Get<TextField>("accessCode")->BeginEditing();
  app->Type("owl7");
  app->UseLongFrames();
  app->Wait(55);
  EXPECT_EQ(form->accessCode->GetText(), "owl7");
  app->Wait(6);
  EXPECT_EQ(form->accessCode->GetText(), "") << "the code must be cleared after a minute";
  EXPECT_EQ(form->username->GetText(), "eve");
}

TEST_F(AccessCodeTest, KeysTypeAndDeleteAtTheCaret) {
  TapKeys("ad");
  app->Wait(0.1);
  app->PressKey(Key::Left);
  TapKeys("bxc");  // gives "abxcd", with the caret before the d
  app->Wait(0.1);
  app->PressKey(Key::Left);
  Tap("Backspace");  // deletes the x
  EXPECT_EQ(form->username->GetText(), "abcd");
}

TEST_F(AccessCodeTest, AHeldBackspaceRepeatsUntilTheFingerLiftsAnywhere) {
  app->Type("abcdefghij");
  app->Press("Backspace");
  app->Wait(1);  // deletes two characters, after 30 and 57 frames
  app->MoveTo("Top1");
  app->Release();
  app->Wait(3);
  EXPECT_EQ(form->username->GetText(), "abcdefgh");
}
