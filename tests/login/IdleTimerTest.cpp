// Tests what a form keeps for the next person who uses the device.
#include "flow/AppDelegate.h"
#include "login/AccountTest.h"

class IdleTimerTest : public AccountTest {
 protected:
  const std::string fields = "studentLoginView/form/card/content/fields/";

  Ref<PasswordTextInputField> Password() { return app->Get<PasswordTextInputField>(fields + "password"); }
  std::string Typed() { return Password()->inputField->GetText(); }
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
  struct Case {
    const char* what;
    std::function<void()> act;
  };
  for (const Case& one : std::vector<Case>{
           {"never sent", [] {}},
           {"refused without a network, below the dialog",
            [&] {
              backend->server.SwitchOff();
              Tap("studentLoginView/form/goButton");
              EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "You are offline");
            }},
           {"readable", [&] { Tap(fields + "password/inputField/inner/fill/visibilityButton"); }},
           {"without a name", [&] { app->Get<TextField>(fields + "username/inputField")->SetText(""); }},
       }) {
    SCOPED_TRACE(one.what);
    if (app->Find("Login/choiceModal")->IsActive()) Tap("Login/choiceModal/modal/closeButton");
    TypeInto(fields + "password", "apples");
    one.act();
    app->Wait(55);
    EXPECT_EQ(Typed(), "apples");
    app->Wait(6);
    EXPECT_EQ(Typed(), "");
    EXPECT_FALSE(Password()->IsShowing());
    EXPECT_FALSE(app->Get<CTAButton>("studentLoginView/form/goButton")->Interactable());
  }
  app->PictureInAllShapes("login-left");
  app->Get<TextField>(fields + "username/inputField")->SetText("sam7");
  TypeInto(fields + "password", "apples");
  app->Wait(61);
  TypeInto(fields + "username", "kim8");
  EXPECT_EQ(app->Get<TextField>(fields + "username/inputField")->GetText(), "kim8")
      << "the field must only contain the next pupil's name";
}

TEST_F(IdleTimerTest, PasswordIsNotClearedWhileSomebodyIsTypingOrWaiting) {
  GoOnline();
  OpenStudentLogin();
  app->UseLongFrames();
  Tap(fields + "password/inputField");
  app->Wait(100);  // the child is looking for the first letter
  for (const char letter : std::string("apples")) {
    app->Type(std::string(1, letter));
    app->Wait(50);
  }
  app->PressKey(Key::Backspace);
  app->Wait(50);
  EXPECT_EQ(Typed(), "apple");

  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.kind = HttpAnswer::Kind::Hang});
  const double patience = std::exchange(NetworkManager::callTimeout, 0.3);
  app->Get<CTAButton>("studentLoginView/form/goButton")->button->Press();
  NetworkManager::callTimeout = patience;
  Clock::Skip(std::chrono::minutes(2));
  app->Wait(1);
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "We can't log you in");
  EXPECT_EQ(Typed(), "apple");
}

// The device has been asleep, or the child has been looking something up in another app.
TEST_F(IdleTimerTest, PasswordIsGoneInTheFirstFrameAfterSleep) {
  GoOnline();
  OpenStudentLogin();
  TypeInto(fields + "password", "apples");
  GoAwayFor(std::chrono::seconds(30));
  app->Frame();
  EXPECT_EQ(Typed(), "apples");
  GoAwayFor(std::chrono::seconds(40));
  app->Frame();
  EXPECT_EQ(Typed(), "");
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
  Tap("Login/choiceModal/modal/buttons/primaryButton");
  WaitForLoad();
  app->PictureInAllShapes("login-offline-returned");
  EXPECT_EQ(Scenes::Active(), "Login");
  EXPECT_FALSE(UserManager::student);
  EXPECT_FALSE(app->Find("Login/choiceModal")->IsActive());
  EXPECT_EQ(Typed(), "");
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
  EXPECT_EQ(page->emailInput->inputField->GetText(), "kim@example.org ");
  EXPECT_FALSE(SignUpManager::Instance->nextButton->Interactable());
}
