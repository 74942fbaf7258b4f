// Tests what a form keeps for the next person who uses the device.
#include "flow/AppDelegate.h"
#include "login/AccountTest.h"

class IdleTimerTest : public AccountTest {
 protected:
  Ref<PasswordTextInputField> Password() { return app->Get<PasswordTextInputField>(pupilsPassword); }
  std::string TypedPassword() { return Password()->inputField->GetText(); }
  void GoAwayFor(std::chrono::seconds time) {
    app->MoveToBackground();
    Clock::Skip(time);
    app->MoveToForeground();
  }
};

TEST_F(IdleTimerTest, PasswordIsClearedAfterAMinute) {
  GoOnline();
  OpenStudentLogin();
  app->UseLongFrames();
  auto sendWithoutNetwork = [&] {
    backend->server.SwitchOff();
    Tap("studentLoginView/form/goButton");
    EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "You are offline");
  };
  const std::pair<const char*, std::function<void()>> actionsAfterTyping[] = {
      {"never sent", [] {}},
      {"refused without a network, below the dialog", sendWithoutNetwork},
      {"readable", [&] { Tap(pupilsPassword + "/inputField/inner/fill/visibilityButton"); }},
      {"without a name", [&] { app->Get<TextField>(pupilsUsername + "/inputField")->SetText(""); }}};
  for (const auto& [password, act] : actionsAfterTyping) {
    SCOPED_TRACE(password);
    if (app->Find("Login/choiceModal")->IsActive()) Tap("Login/choiceModal/modal/closeButton");
    TypeInto(pupilsPassword, "apples");
    act();
    app->Wait(55);
    EXPECT_EQ(TypedPassword(), "apples");
    app->Wait(6);
    EXPECT_EQ(TypedPassword(), "");
    EXPECT_FALSE(Password()->IsShowing());
    EXPECT_FALSE(app->Get<CTAButton>("studentLoginView/form/goButton")->Interactable());
  }
  app->PictureInAllShapes("login-left");
}

TEST_F(IdleTimerTest, NextPupilTypesOverTheNameThatWasLeftBehind) {
  GoOnline();
  OpenStudentLogin();
  app->UseLongFrames();
  TypeInto(pupilsPassword, "apples");
  app->Wait(61);
  TypeInto(pupilsUsername, "kim8");
  EXPECT_EQ(app->Get<TextField>(pupilsUsername + "/inputField")->GetText(), "kim8");
}

TEST_F(IdleTimerTest, PasswordIsNotClearedWhileSomebodyIsTyping) {
  GoOnline();
  OpenStudentLogin();
  app->UseLongFrames();
  Tap(pupilsPassword + "/inputField");
  app->Wait(100);  // the child is looking for the first letter
  for (const char letter : std::string("apples")) {
    app->Type(std::string(1, letter));
    app->Wait(50);
  }
  app->PressKey(Key::Backspace);
  app->Wait(50);
  EXPECT_EQ(TypedPassword(), "apple");
}

TEST_F(IdleTimerTest, PasswordIsNotClearedWhileWaitingForTheBackend) {
  GoOnline();
  OpenStudentLogin();
  TypeInto(pupilsPassword, "apples");
  LogInWithoutReply();
  Clock::Skip(std::chrono::minutes(2));
  app->Wait(1);
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "We can't log you in");
  EXPECT_EQ(TypedPassword(), "apples");
}

// The device has been asleep, or the child has been looking something up in another app.
TEST_F(IdleTimerTest, PasswordIsGoneInTheFirstFrameAfterSleep) {
  GoOnline();
  OpenStudentLogin();
  TypeInto(pupilsPassword, "apples");
  GoAwayFor(std::chrono::seconds(30));
  app->Frame();
  EXPECT_EQ(TypedPassword(), "apples");
  GoAwayFor(std::chrono::seconds(40));
  app->Frame();
  EXPECT_EQ(TypedPassword(), "");
}

TEST_F(IdleTimerTest, NextChildDoesntContinueAsTheLastOneOffline) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("apples");
  WaitForLoad();
  CloseFor(std::chrono::days(1));
  backend->server.SwitchOff();
  Open("english");
  app->UseLongFrames();
  LogInAsStudent("apples");
  app->Wait(61);
  app->PictureInAllShapes("login-offline-left");

  GoOnOffline();
  app->PictureInAllShapes("login-offline-returned");
  EXPECT_EQ(Scenes::Active(), "Login");
  EXPECT_FALSE(UserManager::student);
  EXPECT_FALSE(app->Find("Login/choiceModal")->IsActive());
  EXPECT_EQ(TypedPassword(), "");
}

// The parent has abandoned the sign-up, and the child opens it again.
TEST_F(IdleTimerTest, ClosedSignUpDoesntKeepThePassword) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  Tap("signUp/baseView/form/backButton");
  app->Wait(1);
  SignUpManager::Instance->ShowNextViewIfRequired();
  app->Wait(1);

  const auto page = SignUpManager::Instance->createParentOptionsView;
  ASSERT_TRUE(page->IsVisible());
  EXPECT_EQ(page->passwordInput->inputField->GetText(), "");
  EXPECT_EQ(page->emailInput->inputField->GetText(), kimsEmailAsTyped);
  EXPECT_FALSE(SignUpManager::Instance->nextButton->Interactable());
}
