// Tests how families, guests and pupils sign up and sign in, with the stand-in backend.
#pragma once

#include "login/LoginTest.h"
#include "login/signin/StudentTiles.h"
#include "login/signup/SignUpManager.h"
#include "services/Service.h"

class AccountTest : public LoginTest {
 protected:
  static constexpr char firstTile[] = "studentTilesView/form/tilesScroll/tilesContent/StudentTile/button";
  static inline const std::string newParentsPassword = "createParentOptionsView/form/content/account/passwordInput";
  static inline const std::string newParentsEmail = "createParentOptionsView/form/content/account/emailInput";
  static constexpr int samsId = 101, patsFamilyId = 11;
  static constexpr int guestsStars = 5;                           // earned in BeginAsGuest
  static constexpr char kimsEmailAsTyped[] = "kim@example.org ";  // phone keyboards often add a space

  // The other products open the app with these links. A link names the family's parent, unless the other product seems
  // to be offline, or the child is a pupil. Then it names the child.
  static constexpr char linkOfPat[] = "kelvraenglish://switchapp?user_type=parent&user_id=201&api_token=token-201";
  static constexpr char linkOfSam[] = "kelvraenglish://switchapp?user_type=student&username=sam7&api_token=token-101";
  static constexpr char linkOfKim[] = "kelvraenglish://switchapp?user_type=student&username=kim8&api_token=token-104";

  static Parent Pat() {
    return {.id = 201,
            .email = "pat@example.org",
            .first_name = "Pat",
            .family_id = patsFamilyId,
            .api_token = "token-201"};
  }
  static Student Sam() {
    return {.id = samsId, .username = "sam7", .first_name = "Sam", .api_token = "token-101", .family_id = patsFamilyId};
  }

  // Gets started without an account, and earns some stars.
  void BeginAsGuest() {
    Open("english");
    Tap("getStartedButton");
    Next();
    WaitForLoad();
    State::AddStars(guestsStars);
  }
  void LogInAsParent(const std::string& email) {
    Open("english");
    Tap("loginOrGetStartedView/loginButton");
    Tap("parentButton");
    FillInParentLogin(email, "Kites-42");
    Tap("parentLoginView/form/goButton");
    app->Wait(3);
  }
  void LogInAsPat() { LogInAsParent("pat@example.org"); }
  void TapFirstTile() {
    Tap(firstTile);
    WaitForLoad();
  }
  std::string LabelOfTile(size_t tile) {
    return app->Get<StudentTiles>("studentTilesView")->studentTiles[tile]->object->GetInSubtree<Text>(true)->GetText();
  }
  // Accepts to work offline, in the dialog that says when the child last worked on this device.
  void GoOnOffline() {
    Tap("Login/choiceModal/modal/buttons/primaryButton");
    WaitForLoad();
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
    backend->Service().Change([](Database& store) { store.Execute("DELETE FROM Account WHERE id = ?", samsId); });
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
    TypeInto(newParentsEmail, kimsEmailAsTyped);
    TypeInto(newParentsPassword, "Kites-42");
    Tap("termsAgreementToggle/box");
  }
  // Gets started as a guest, who then becomes Kim's child Mia.
  void SignUpAsMia() {
    BeginAsGuest();
    FillInSignUp();
    Next();
    app->Wait(5);
  }
  void ReplaceText(const std::string& field, const std::string& text) {
    app->Get<TextField>(field + "/inputField")->SetText("");
    TypeInto(field, text);
  }
  // Confirms the last page of the sign-up again, with this password.
  void RetrySignUpWith(const std::string& password) {
    ReplaceText(newParentsPassword, password);
    Next();
    app->Wait(5);
  }
  void JoinFamilyOfPat(const std::string& child) {
    BeginAsGuest();
    FillInSignUp(child);
    ReplaceText(newParentsEmail, "pat@example.org");
    Next();
    app->Wait(5);
  }
  void LogInAsStudent(const std::string& password) {
    ReplaceText(pupilsPassword, password);
    Tap("studentLoginView/form/goButton");
    app->Wait(1);
  }
  // Sends the pupil's name and password to a backend that never replies. The app gives up soon.
  void LogInWithoutReply() {
    backend->server.AnswerNext("POST", "/api/authenticatestudent", {.kind = HttpAnswer::Kind::Hang});
    const double usualTimeout = std::exchange(NetworkManager::callTimeout, 0.3);
    app->Get<CTAButton>("studentLoginView/form/goButton")->button->Press();
    NetworkManager::callTimeout = usualTimeout;
  }
  // Opens the link while the app is in the background. Then Sam signs in, and is asked for the class code.
  void LogInAsSamThroughTeachersLink() {
    FollowLink("app://classcode");
    Tap("hasAccountButton");
    FillInPupilLogin("sam7", "apples");
    Tap("studentLoginView/form/goButton");
    app->Wait(5);
  }
  void OpenStudentLogin() {
    Open("english");
    Tap("loginOrGetStartedView/loginButton");
    Tap("studentButton");
    TypeInto(pupilsUsername, "sam7");
  }
  int Points() { return State::GetJsonProperty("points", productSection, 0); }
};
