// Tests how families, guests and pupils sign up and sign in, with the stand-in backend.
#pragma once

#include "login/LoginTest.h"
#include "login/signup/SignUpManager.h"
#include "services/Service.h"

class AccountTest : public LoginTest {
 protected:
  void BeginAsGuest() {
    Open("english");
    Tap("getStartedButton");
    Next();
    WaitForLoad();
    State::AddStars(5);
  }
  void LogInAsPat() {
    Open("english");
    Tap("loginOrGetStartedView/loginButton");
    Tap("parentButton");
    TypeInto("parentLoginView/form/card/content/fields/email", "pat@example.org");
    TypeInto("parentLoginView/form/card/content/fields/password", "Kites-42");
    Tap("parentLoginView/form/goButton");
    app->Wait(3);
  }
  void ExpectTilesTomorrow() {
    ASSERT_EQ(Scenes::Active(), "MainMenu");
    CloseFor(std::chrono::days(1));
    Open("english");
    EXPECT_TRUE(app->Get<View>("studentTilesView")->IsShown());
  }
  // Replaces Sam by a new child, Zoe, as if on another device. Pat's family still has the same number of children.
  void ReplaceSamByZoeElsewhere() {
    NetworkManager::Instance->RegisterHomeStudent(201, "token-201", Constants::ENGLISH, "Zoe", "2018-05-01");
    app->Wait(1);
    backend->Service().Change([](Database& store) { store.Execute("DELETE FROM Account WHERE id = ?", 101); });
  }
  // Fills in the sign-up, up to the last page, which creates the account.
  void FillInSignUp(const std::string& child = "mia") {
    SignUpManager::Instance->ShowNextViewIfRequired();
    app->Wait(0.5);
    TypeInto("createChildView/form/content/firstNameInput", child);
    Next();
    FillInParent();
  }
  void FillInParent() {
    TypeInto("createParentView/form/content/names/firstNameInput", "kim ");
    TypeInto("createParentView/form/content/names/lastNameInput", "reed");
    Next();
    TypeInto("createParentOptionsView/form/content/account/emailInput", "kim@example.org ");
    TypeInto("createParentOptionsView/form/content/account/passwordInput", "Kites-42");
    Tap("termsAgreementToggle/box");
  }
  void JoinFamilyOfPat(const std::string& child) {
    BeginAsGuest();
    FillInSignUp(child);
    app->Get<TextField>("createParentOptionsView/form/content/account/emailInput/inputField")->SetText("");
    TypeInto("createParentOptionsView/form/content/account/emailInput", "pat@example.org");
    Next();
    app->Wait(5);
  }
  void LogInAsStudent(const std::string& password) {
    const std::string field = "studentLoginView/form/card/content/fields/password";
    app->Get<TextField>(field + "/inputField")->SetText("");
    TypeInto(field, password);
    Tap("studentLoginView/form/goButton");
    app->Wait(1);
  }
  void OpenStudentLogin() {
    Open("english");
    Tap("loginOrGetStartedView/loginButton");
    Tap("studentButton");
    TypeInto("studentLoginView/form/card/content/fields/username", "sam7");
  }
  int Points() { return State::GetJsonProperty("points", "versioned", 0); }
};
