// Accounts, with the stand-in backend.
#include "data/EncryptionManager.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/objects/Stage.h"
#include "flow/AppDelegate.h"
#include "flow/ProcessDeepLinkManager.h"
#include "localisation/Terms.h"
#include "login/LoginNavigation.h"
#include "login/LoginTest.h"
#include "login/RegistrationManager.h"
#include "login/parts/AvatarMessageManager.h"
#include "login/signin/LoginParent.h"
#include "login/signin/LoginStudent.h"
#include "login/signin/StudentTiles.h"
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
  // So the family of Pat has as many children as before.
  void ReplaceSamByZoeElsewhere() {
    NetworkManager::Instance->RegisterHomeStudent(201, "token-201", Constants::ENGLISH, "Zoe", "2018-05-01");
    app->Wait(1);
    backend->Service().Change([](Database& store) { store.Execute("DELETE FROM Account WHERE id = ?", 101); });
  }
  // Up to the last page, which makes the account.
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

TEST_F(AccountTest, AGuestGetsAFamilyAndIsFoundOnAnotherDevice) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  Next();
  app->Wait(5);
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
  EXPECT_EQ(UserManager::student->first_name, "Mia");
  EXPECT_EQ(UserManager::parent->first_name, "Kim");
  EXPECT_FALSE(StudentDAO::Instance->GetStudentFromUsername("Guest"));
  EXPECT_TRUE(app->Find("switchAppButton")->ActiveSelf()) << "the menu is still a guest's";
  EXPECT_FALSE(backend->Received("getinitialdata").empty()) << "so is the learning zone";

  CloseFor(std::chrono::days(1));
  Open("english");  // the parent is remembered
  backend->server.ForgetRequests();
  auto tile = app->Get<Button>("studentTilesView/form/tilesScroll/tilesContent/StudentTile/button");
  tile->Press();
  tile->Press();  // two quick taps are one
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Points(), 5);
  EXPECT_EQ(backend->Received("authenticatestudent").size(), 1u);

  TakeOtherDevice();
  Open("english");
  Tap("loginOrGetStartedView/loginButton");
  Tap("parentButton");
  TypeInto("parentLoginView/form/card/content/fields/email", "kim@example.org");
  TypeInto("parentLoginView/form/card/content/fields/password", "Kites-42");
  Tap("parentLoginView/form/goButton");
  app->Wait(3);
  Tap("studentTilesView/form/tilesScroll/tilesContent/StudentTile/button");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->first_name, "Mia");
  EXPECT_EQ(Points(), 5);
}

TEST_F(AccountTest, AnAppThatWasLeftOpenUndoesNoChoiceMadeOnAnotherDevice) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  Next();
  app->Wait(10);
  Clock::Skip(std::chrono::hours(1));
  Json elsewhere = State::currentState.Copy();
  State::SetJsonProperty("currentCountry", "ireland", "english", elsewhere);
  const Student child = *UserManager::student;
  NetworkManager::Instance->UpdateStudent(child.id, child.api_token, Constants::ENGLISH, elsewhere.Write());
  app->Wait(1);

  Clock::Skip(std::chrono::hours(1));
  Platform::ReportPause(true);
  app->Wait(1);
  CloseFor(std::chrono::hours(1));
  Open("english");
  Tap("studentTilesView/form/tilesScroll/tilesContent/StudentTile/button");
  WaitForLoad();
  EXPECT_EQ(State::GetJsonProperty("currentCountry", "english", ""), "ireland");
}

TEST_F(AccountTest, ALinkDuringTheRegistrationCostsNoWork) {
  GoOnline();
  BeginAsGuest();
  const Parent pat = {
      .id = 201, .email = "pat@example.org", .first_name = "Pat", .family_id = 11, .api_token = "token-201"};
  RegistrationManager::RegisterHomeStudent(pat, "Mia");
  ProcessDeepLinkManager::ProcessLink("app://classcode");
  AppDelegate::Instance->DetermineLoginState(true);
  WaitForLoad();
  const std::vector<Student> family = StudentDAO::Instance->GetAllStudentsInFamily(11);
  ASSERT_FALSE(family.empty());
  EXPECT_EQ(Json::Parse(family.back().json)["english"].Get("points", 0), 5);
}

TEST_F(AccountTest, AFormIsFilledInByKeysAlone) {
  GoOnline();
  Open("english");
  Tap("loginOrGetStartedView/loginButton");
  Tap("parentButton");
  app->Type("pat@example.org");
  for (int i = 0; i < 4; ++i) app->PressKey(Key::Tab);  // out of the form, and round again
  app->Type("Kites-42");
  app->PressKey(Key::Return);
  app->Wait(3);
  EXPECT_TRUE(app->Find("studentTilesView")->IsActive());
}

TEST_F(AccountTest, ASignUpThatStopsHalfwayGoesOnFromThere) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  backend->server.AnswerNext("POST", "/api/checkusername", {.body = "<html>Welcome to our hotel</html>"});
  Next();
  app->Wait(2);
  EXPECT_EQ(backend->Received("registerparent").size(), 0u);
  // Nothing that was typed is wrong: the next tap tries again.
  backend->server.AnswerNext("POST", "/api/registerhomestudent", {.body = "<html>Welcome to our hotel</html>"});
  Next();
  app->Wait(5);
  EXPECT_EQ(StoredSettings::GetText("loginState"), "signup");  // the guest is found after a restart
  Tap("signUp/choiceModal/modal/closeButton");
  app->Wait(1);
  backend->server.AnswerNext("POST", "/api/updatestudent", {.status = 500});  // the next save sends it again
  Next();
  app->Wait(5);
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
  EXPECT_EQ(backend->Received("registerparent").size(), 1u);
  EXPECT_EQ(StoredSettings::GetText("loginState"), "parent");
}

TEST_F(AccountTest, AnAccountWhoseReplyWasLostIsTakenByItsPassword) {
  GoOnline();
  BeginAsGuest();
  RegistrationManager::RegisterParent("Kim", "Reed", "kim@example.org", "Kites-42", false, true);
  app->Wait(1);
  FillInSignUp();
  for (const char* password : {"Kites-43", "Kites-42"}) {
    app->Get<TextField>("createParentOptionsView/form/content/account/passwordInput/inputField")->SetText("");
    TypeInto("createParentOptionsView/form/content/account/passwordInput", password);
    EXPECT_TRUE(SignUpManager::ViewIsRequired());
    Next();
    app->Wait(5);
  }
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
  EXPECT_EQ(backend->Received("registerparent").size(), 1u);
  EXPECT_EQ(UserManager::student->first_name, "Mia");
}

TEST_F(AccountTest, AChildWhoseReplyWasLostGetsNoTwin) {
  GoOnline();
  BeginAsGuest();
  const Parent pat = {
      .id = 201, .email = "pat@example.org", .first_name = "Pat", .family_id = 11, .api_token = "token-201"};
  NetworkManager::Instance->RegisterHomeStudent(pat.id, pat.api_token, Constants::ENGLISH, "Zoe", "2018-05-01");
  app->Wait(1);
  backend->server.AnswerNext("POST", "/api/registerhomestudent", {.status = 500});
  for (int tries = 0; tries < 2; ++tries) {
    RegistrationManager::RegisterHomeStudent(pat, "Zoe", "2018-05-01");
    app->Wait(2);
  }
  EXPECT_EQ(backend->Received("registerhomestudent").size(), 2u);  // the lost one, and the one that failed
  EXPECT_EQ(UserManager::student->first_name, "Zoe");
  EXPECT_EQ(Points(), 5);
}

TEST_F(AccountTest, AGuestJoinsTheFamilyThatItsParentHasFromAnotherApp) {
  GoOnline();
  JoinFamilyOfPat("mia");
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
  EXPECT_EQ(UserManager::student->first_name, "Mia");
  EXPECT_EQ(UserManager::student->family_id, 11);
  EXPECT_EQ(Points(), 5);
  EXPECT_TRUE(StudentDAO::Instance->GetStudentFromUsername("sam7")) << "a brother's tile would be missing";
}

TEST_F(AccountTest, AGuestWhomTheFamilyHasFromAnotherAppStaysOneChild) {
  GoOnline();
  backend->SetState(101, R"({"universal":{"countryCode":"sco","totalStarsEarned":7},
                             "maths":{"points":7,"totalStarsEarned":7}})");
  JoinFamilyOfPat("sam");
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(Points(), 5);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points.In("maths")), 7);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::totalStarsOfAllProducts), 12);
  EXPECT_FALSE(StudentDAO::Instance->GetStudentFromUsername("Guest"));
}

TEST_F(AccountTest, AGuestWhomTheFamilyHasFromAnotherTabletHasTheStarsOfBoth) {
  GoOnline();
  backend->SetState(101, R"({"universal":{"countryCode":"sco","totalStarsEarned":7},
                             "english":{"points":3,"totalStarsEarned":7}})");
  JoinFamilyOfPat("sam");
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(Points(), 8);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::totalStarsOfAllProducts), 12);
  EXPECT_TRUE(backend->Received("registerhomestudent").empty());
}

// The child had played on this tablet without a network, before the family signed out.
TEST_F(AccountTest, AGuestWhomTheFamilyHasKeepsWhatOnlyThisTabletKnows) {
  GoOnline();
  backend->SetState(101, R"({"universal":{"countryCode":"sco"},"english":{"points":7,"totalStarsEarned":7}})");
  Open("english");
  Student sam{.id = 101, .username = "sam7", .first_name = "Sam", .api_token = "token-101", .family_id = 11};
  sam.json = R"({"universal":{"countryCode":"sco"},"english":{"points":20,"totalStarsEarned":20}})";
  StudentDAO::Instance->InsertOrUpdateStudent(sam, true);
  JoinFamilyOfPat("sam");
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(Points(), 25);
}

TEST_F(AccountTest, AGuestWhomTheFamilyHasGetsNoTwinOnABadNetwork) {
  GoOnline();
  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.status = 502});
  JoinFamilyOfPat("sam");
  EXPECT_TRUE(SignUpManager::ViewIsRequired());
  Tap("signUp/choiceModal/modal/closeButton");
  Next();
  app->Wait(5);
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(Points(), 5);
}

TEST_F(AccountTest, AChildWhoWasTakenOutOfItsFamilyStaysOneChildInTheNext) {
  GoOnline();
  backend->SetState(101, R"({"universal":{"countryCode":"sco"}})");
  backend->Service().Change(
      [](Database& store) { store.Execute("UPDATE Account SET family_id = NULL WHERE id = 101"); });
  OpenStudentLogin();
  LogInAsStudent("apples");
  WaitForLoad();
  SignUpManager::Instance->Show(SignUpManager::Instance->createParentView);  // as the grown-ups' pages do
  app->Wait(0.5);
  FillInParent();
  Next();
  app->Wait(5);
  ASSERT_TRUE(UserManager::parent);
  EXPECT_EQ(UserManager::parent->first_name, "Kim");
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_TRUE(backend->Received("registerhomestudent").empty());
}

// A slow backend takes its time, and an impatient parent closes the app.
TEST_F(AccountTest, AtNoMomentOfTheSignUpWouldTheNextStartMissTheChildsWork) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  app->eachFrame = [] {
    if (!StudentDAO::Instance->GetStudentFromUsername("Guest")) return;
    EXPECT_EQ(StoredSettings::GetText("loginState"), "signup") << "the guest would not be found";
    EXPECT_EQ(StudentDAO::Instance->GetStudentsCount(), 1) << "the guest would go on beside the registered child";
  };
  Next();
  app->Wait(5);
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
}

TEST_F(AccountTest, NoAccountIsMadeOfWhatWasCorrectedOrClosedMeanwhile) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  const auto next = app->Get<CTAButton>("signUp/baseView/form/nextButton");
  next->button->Press();  // asks whether the address is free
  app->Get<TextField>("createParentOptionsView/form/content/account/emailInput/inputField")->Type("x");
  app->Wait(2);
  EXPECT_TRUE(next->Interactable());
  next->button->Press();
  app->Get<CTAButton>("signUp/baseView/form/backButton")->button->Press();
  app->Wait(2);
  EXPECT_EQ(backend->Received("checkusername").size(), 2u);
  EXPECT_EQ(backend->Received("registerparent").size(), 0u);
}

TEST_F(AccountTest, APupilSignsInOnlineAndThenOffline) {
  GoOnline();
  OpenStudentLogin();
  std::vector<Student> sister = {
      {.id = 102, .username = "ann8", .first_name = "Ann", .api_token = "token-102", .family_id = 11}};
  StudentDAO::Instance->InsertParentWithStudents({}, sister);
  LogInAsStudent("pears");
  EXPECT_EQ(Scenes::Active(), "Login");
  LogInAsStudent("apples");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_TRUE(StudentDAO::Instance->GetStudentFromUsername("ann8"));
  State::AddStars(3);

  CloseFor(std::chrono::days(1));
  backend->server.SwitchOff();
  Open("english");
  EXPECT_EQ(app->Get<TextField>("studentLoginView/form/card/content/fields/username/inputField")->GetText(), "sam7");
  EXPECT_TRUE(app->Get<TextField>("studentLoginView/form/card/content/fields/password/inputField")->IsEditing());
  LogInAsStudent("pears");
  EXPECT_FALSE(app->Find("Login/choiceModal")->IsActive());
  LogInAsStudent("apples");
  EXPECT_TRUE(TextOf("Login/choiceModal/modal/messages/messageText").starts_with("Sam can work offline."));
  Tap("Login/choiceModal/modal/buttons/primaryButton");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Points(), 3);
}

TEST_F(AccountTest, OfflineNoPasswordIsCalledWrongThatWasNeverTypedHere) {
  GoOnline();
  Open("english", "kelvraenglish://switchapp?user_type=student&username=sam7&api_token=token-101");
  CloseFor(std::chrono::days(1));
  backend->server.SwitchOff();
  Open("english");
  LogInAsStudent("apples");
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "You are offline");
}

TEST_F(AccountTest, ThePasswordIsTypedAgainInPlaceOfARefusedOne) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("pears");
  TypeInto("studentLoginView/form/card/content/fields/password", "apples");
  app->PressKey(Key::Return);
  app->Wait(1);
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

TEST_F(AccountTest, WhoSwitchesTheNetworkOnGetsInAtTheNextTry) {
  GoOnline();
  OpenStudentLogin();
  backend->server.SwitchOff();
  LogInAsStudent("apples");
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "You are offline");
  Tap("Login/choiceModal/modal/closeButton");
  backend->server.SwitchOn();
  LogInAsStudent("apples");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

TEST_F(AccountTest, AfterAnOfflineSignInTheWorkOfOtherDevicesComesWithTheNetwork) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("apples");
  WaitForLoad();
  State::AddStars(3);
  const Json elsewhere = State::currentState.Copy();
  elsewhere["english"].Set("totalStarsEarned", 30);
  elsewhere["english"].Set("points", 20);

  CloseFor(std::chrono::days(1));
  backend->SetState(101, elsewhere.Write());
  backend->server.SwitchOff();
  Open("english");
  LogInAsStudent("apples");
  Tap("Login/choiceModal/modal/buttons/primaryButton");
  WaitForLoad();
  EXPECT_EQ(Points(), 3);

  backend->server.SwitchOn();
  AppDelegate::Instance->CheckInternetConnection();
  app->Wait(1);
  SceneParameters::LoadScene("MainMenu");  // as after an exercise
  WaitForLoad();
  EXPECT_EQ(Points(), 20);
}

TEST_F(AccountTest, AnOfflineSignInUndoesNoChoiceMadeOnAnotherDevice) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("apples");
  WaitForLoad();
  State::AddStars(3);
  Json elsewhere = State::currentState.Copy();
  CloseFor(std::chrono::hours(10));
  State::SetJsonProperty("currentCountry", "ireland", "english", elsewhere);
  backend->SetState(101, elsewhere.Write());

  CloseFor(std::chrono::hours(10));
  backend->server.SwitchOff();
  Open("english");
  LogInAsStudent("apples");
  backend->server.SwitchOn();  // a laptop that wakes up finds its network a moment later
  AppDelegate::Instance->CheckInternetConnection();
  app->Wait(1);
  Tap("Login/choiceModal/modal/buttons/primaryButton");
  WaitForLoad();
  EXPECT_EQ(State::GetJsonProperty("currentCountry", "english", ""), "ireland");
}

TEST_F(AccountTest, TheNextPupilWritesOverTheNameOfTheLast) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("apples");
  WaitForLoad();
  CloseFor(std::chrono::minutes(5));
  Open("english");
  TypeInto("studentLoginView/form/card/content/fields/username", "kim8");
  LogInAsStudent("plums");
  WaitForLoad();
  ASSERT_TRUE(UserManager::student);
  EXPECT_EQ(UserManager::student->username, "kim8");
}

// On a tablet of a school, say, where another parent has begun to sign up.
TEST_F(AccountTest, APupilIsOfferedNothingOfAnothersSignUp) {
  GoOnline();
  Open("english");
  StoredSettings::SetText("ParentFirstName", "Pat");
  StoredSettings::SetText("ChildDateOfBirth", "2015-05-15");
  StoredSettings::SetText("ChildCurriculum", "esp");
  Tap("loginOrGetStartedView/loginButton");
  Tap("studentButton");
  TypeInto("studentLoginView/form/card/content/fields/username", "kim8");
  LogInAsStudent("plums");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  for (const char* answer : {"ParentFirstName", "ChildDateOfBirth", "ChildCurriculum"})
    EXPECT_FALSE(StoredSettings::Has(answer)) << answer;
}

TEST_F(AccountTest, AParentAddsABrotherWhoFollowsTheSameCurriculum) {
  GoOnline();
  backend->SetState(101, R"({"universal":{"countryCode":"sco"}})");
  LogInAsPat();
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->CreateNewStudent();  // behind the parental gate
  app->Wait(3);
  EXPECT_EQ(StoredSettings::GetText("loginState"), "parent") << "or the next start would sign the family out";
  TypeInto("createChildView/form/content/firstNameInput", " tom ");  // phones leave blanks behind
  Next();
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->first_name, "Tom");
  EXPECT_EQ(UserManager::student->family_id, 11);
  EXPECT_EQ(State::GetJsonProperty("countryCode", "universal", ""), "sco");
  EXPECT_TRUE(StudentDAO::Instance->GetStudentFromUsername("sam7"));
  EXPECT_FALSE(StudentDAO::Instance->GetStudentFromUsername("Guest"));
}

TEST_F(AccountTest, AChildOfTheOtherTabletGetsItsTileAndNoTwin) {
  GoOnline();
  LogInAsPat();
  ReplaceSamByZoeElsewhere();
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  for (const bool opensSignUp : {false, true}) {
    tiles->CreateNewStudent();
    app->Wait(3);
    EXPECT_EQ(tiles->studentTiles.size(), 1u);
    EXPECT_EQ(SignUpManager::Instance->curriculumSelectionView->IsVisible(), opensSignUp);
  }
}

TEST_F(AccountTest, AChildWhoWasDeletedElsewhereLosesItsTile) {
  GoOnline();
  LogInAsPat();
  ReplaceSamByZoeElsewhere();
  Tap("studentTilesView/form/tilesScroll/tilesContent/StudentTile/button");
  app->Wait(3);
  const auto tiles = app->Get<StudentTiles>("studentTilesView");
  ASSERT_EQ(tiles->studentTiles.size(), 1u);
  EXPECT_EQ(tiles->studentTiles[0]->object->GetBelow<Text>(true)->GetText(), "Zoe");
  EXPECT_FALSE(tiles->choiceModal->object->IsActive());
}

TEST_F(AccountTest, AFamilyThatCameFromAnotherProductIsStillThereTheNextDay) {
  GoOnline();
  Open("english", "kelvraenglish://switchapp?user_type=parent&user_id=201&api_token=token-201");
  ASSERT_TRUE(app->Get<View>("studentTilesView")->IsShown());
  CloseFor(std::chrono::days(1));
  Open("english");
  ASSERT_TRUE(app->Get<View>("studentTilesView")->IsShown());
  Tap("studentTilesView/form/tilesScroll/tilesContent/StudentTile/button");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

// Without a connection the other product names the child, not the parent.
TEST_F(AccountTest, AFamilyKeepsItsTilesWhenAChildComesFromAnotherProductOffline) {
  GoOnline();
  LogInAsPat();
  Tap("studentTilesView/form/tilesScroll/tilesContent/StudentTile/button");
  WaitForLoad();
  State::AddStars(3);
  CloseFor(std::chrono::minutes(5));
  backend->server.SwitchOff();
  Open("english", "kelvraenglish://switchapp?user_type=student&username=sam7&api_token=token-101");
  Tap("Login/choiceModal/modal/buttons/primaryButton");
  WaitForLoad();
  ExpectTilesTomorrow();
}

TEST_F(AccountTest, AFamilyKeepsItsTilesWhenTheOtherProductHasNotNoticedThatItIsOnline) {
  GoOnline();
  LogInAsPat();
  CloseFor(std::chrono::minutes(5));
  Open("english", "kelvraenglish://switchapp?user_type=student&username=sam7&api_token=token-101");
  WaitForLoad();
  ExpectTilesTomorrow();
}

// A brother with an account of his school, say.
TEST_F(AccountTest, AFamilyKeepsItsTilesWhenAPupilComesFromAnotherProduct) {
  GoOnline();
  LogInAsPat();
  CloseFor(std::chrono::minutes(5));
  Open("english", "kelvraenglish://switchapp?user_type=student&username=kim8&api_token=token-104");
  ASSERT_TRUE(UserManager::student);
  EXPECT_EQ(UserManager::student->username, "kim8");
  ExpectTilesTomorrow();
  CloseFor(std::chrono::minutes(5));
  backend->server.SwitchOff();
  Open("english", "kelvraenglish://switchapp?user_type=student&username=kim8&api_token=token-104");
  Tap("Login/choiceModal/modal/buttons/primaryButton");
  WaitForLoad();
  EXPECT_FALSE(UserManager::parent) << "the pupil has joined the family";
  ExpectTilesTomorrow();
}

TEST_F(AccountTest, AFamilyFindsItsTilesWhenTheOtherProductHasNotNoticedThatItIsOffline) {
  GoOnline();
  LogInAsPat();
  CloseFor(std::chrono::minutes(5));
  backend->server.SwitchOff();
  Open("english", "kelvraenglish://switchapp?user_type=parent&user_id=201&api_token=token-201");
  EXPECT_TRUE(app->Get<View>("studentTilesView")->IsShown());
  EXPECT_FALSE(app->Get<View>("parentLoginView")->IsShown());
}

// At home, after a look at a teacher's link. Else a child who gets started there would sign the family out.
TEST_F(AccountTest, AFamilyThatLeavesATeachersLinkFindsItsTiles) {
  GoOnline();
  LogInAsPat();
  app->PutAway();
  app->BringBack("app://classcode");
  WaitForLoad();
  Tap("classCodeView/form/backButton");
  WaitForLoad();
  ASSERT_TRUE(app->Get<View>("studentTilesView")->IsShown());
  Tap("studentTilesView/form/tilesScroll/tilesContent/StudentTile/button");
  WaitForLoad();
  ExpectTilesTomorrow();
}

TEST_F(AccountTest, AChildWhoJoinsAClassAtHomeLeavesTheTilesToTheOthers) {
  GoOnline();
  LogInAsPat();
  for (const bool knowsCode : {false, true}) {
    app->PutAway();
    app->BringBack("app://classcode");
    WaitForLoad();
    Tap("hasAccountButton");
    TypeInto("studentLoginView/form/card/content/fields/username", "sam7");
    TypeInto("studentLoginView/form/card/content/fields/password", "apples");
    Tap("studentLoginView/form/goButton");
    app->Wait(5);
    if (knowsCode) break;
    for (int page = 0; page < 2; ++page) Tap("classCodeView/form/backButton");
    WaitForLoad();
    EXPECT_TRUE(app->Get<View>("studentTilesView")->IsShown());
    EXPECT_FALSE(UserManager::student);
  }
  TypeInto("classCode", "hill3");
  for (int page = 0; page < 2; ++page) {
    Tap("classCodeView/form/goButton");
    app->Wait(5);
  }
  WaitForLoad();
  EXPECT_EQ(UserManager::student->class_id, 41);
  ExpectTilesTomorrow();
}

// Else a child would need the parent's password.
TEST_F(AccountTest, ATileOpensAfterTheChildGotAnotherUserNameElsewhere) {
  GoOnline();
  LogInAsPat();
  const Student sam = StudentDAO::Instance->GetStudentFromUsername("sam7").value();
  NetworkManager::Instance->UpdateMySettings(sam.id, sam.api_token, {.username = "samuel7"});
  app->Wait(1);
  Tap("studentTilesView/form/tilesScroll/tilesContent/StudentTile/button");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->username, "samuel7");
}

// The family has come over from another app, where it has its account.
TEST_F(AccountTest, AFamilyThatAddsAChildLeavesAWaitingGuestItsWork) {
  GoOnline();
  backend->SetState(101, R"({"universal":{"countryCode":"sco"}})");
  BeginAsGuest();
  app->PutAway();
  app->BringBack("kelvraenglish://switchapp?user_type=parent&user_id=201&api_token=token-201");
  WaitForLoad();
  app->Get<StudentTiles>("studentTilesView")->CreateNewStudent();
  app->Wait(3);
  TypeInto("createChildView/form/content/firstNameInput", "tom");
  Next();
  WaitForLoad();
  ASSERT_EQ(UserManager::student->first_name, "Tom");
  EXPECT_EQ(Points(), 0);

  SceneParameters::LoadScene("Login");
  WaitForLoad();
  Stage::Scene().GetBelow<LoginNavigation>(true)->GetStartedButtonOnClick();
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Points(), 5);
  EXPECT_EQ(StoredSettings::GetText("loginState"), "signup") << "the next start would not find the guest";
}

TEST_F(AccountTest, AChildCanBeAddedAfterAFailedTry) {
  GoOnline();
  LogInAsPat();
  for (const bool fails : {true, false}) {
    app->Get<StudentTiles>("studentTilesView")->CreateNewStudent();
    app->Wait(3);
    Next();  // the curriculum
    ASSERT_TRUE(SignUpManager::Instance->createChildView->IsVisible()) << (fails ? "at first" : "later");
    if (!fails) break;
    TypeInto("createChildView/form/content/firstNameInput", "tom");
    backend->server.AnswerNext("POST", "/api/registerhomestudent", {.status = 500});
    Next();
    app->Wait(2);
    Tap("signUp/choiceModal/modal/closeButton");
    Tap("signUp/baseView/form/backButton");
  }
}

TEST_F(AccountTest, ANewChildWhoseSignInFailsGetsNoTwin) {
  GoOnline();
  LogInAsPat();
  app->Get<StudentTiles>("studentTilesView")->CreateNewStudent();
  app->Wait(3);
  Next();  // the curriculum
  TypeInto("createChildView/form/content/firstNameInput", "tom");
  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.status = 500});
  Next();
  WaitForLoad();
  Tap("Login/choiceModal/modal/closeButton");
  app->Picture("account-new-tile");
  EXPECT_FALSE(SignUpManager::Instance->createChildView->IsVisible());
  const auto& tiles = app->Get<StudentTiles>("studentTilesView")->studentTiles;
  ASSERT_EQ(tiles.size(), 2u);
  app->Tap(tiles[1]);
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->first_name, "Tom");
}

TEST_F(AccountTest, AFamilyIsStillThereAfterALookElsewhere) {
  GoOnline();
  LogInAsPat();
  StoredSettings::Delete("lastLoggedInUserID");  // as after a sign-on on the web pages
  app->Get<StudentTiles>("studentTilesView")->CreateNewStudent();
  app->Wait(3);
  app->PutAway();
  app->BringBack();
  app->Wait(4);
  EXPECT_EQ(StoredSettings::GetText("loginState"), "parent");
  EXPECT_TRUE(SignUpManager::Instance->curriculumSelectionView->IsVisible());
}

TEST_F(AccountTest, AFamilyThatHasSignedOutLeavesNoWayBackIn) {
  GoOnline();
  LogInAsPat();
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->BackButtonOnClick();
  app->Wait(1);
  app->Tap(tiles->choiceModal->primaryButton);
  app->Wait(1);
  EXPECT_FALSE(UserManager::parent) << "a child who gets started would join the family";
  EXPECT_EQ(app->Get<TextField>("parentLoginView/form/card/content/fields/password/inputField")->GetText(), "");
}

TEST_F(AccountTest, AGuestInTheLearningZoneCanLeaveTheGate) {
  BeginAsGuest();
  const Ref<ParentalGate> gate = SignUpManager::Instance->parentalGate;
  gate->ShowWithLink("https://example.org", {}, true);
  ASSERT_TRUE(gate->object->IsActive());
  gate->ShowQuitPopup();
  gate->choiceModal->PrimaryButtonPressed();
  EXPECT_FALSE(gate->object->IsActive());
}

TEST_F(AccountTest, ALargeFamilyHasNoTileForOneMore) {
  Open("english");
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->studentTilesView->Show(false);
  for (size_t children : {0, 1, 5, 6}) {
    tiles->PopulateStudentTiles({}, std::vector<Student>(children));
    EXPECT_EQ(tiles->studentTiles.size(), children);
    EXPECT_EQ(tiles->addAChildTile->IsActive(), children < 6) << children;
  }
}

TEST_F(AccountTest, OnAPhoneTheTilesOfTheSecondRowCanBeSeen) {
  Open("english");
  app->Resize(1560, 720);
  auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->studentTilesView->Show(false);
  tiles->PopulateStudentTiles({}, std::vector<Student>(5));
  app->Wait(0.2);
  EXPECT_GT(tiles->addAChildTile->BoxOnCanvas().Top(), app->Find("tilesScroll")->BoxOnCanvas().Bottom() + 50);
}

// The page with which a hotel's network answers everything must leave the form usable.
TEST_F(AccountTest, AnUnreadableAnswerIsAnErrorAndNotTheEnd) {
  GoOnline();
  OpenStudentLogin();
  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.body = "<html>Welcome to our hotel</html>"});
  LogInAsStudent("apples");
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "We can't log you in");
  Tap("Login/choiceModal/modal/closeButton");
  app->Wait(0.5);
  Tap("studentLoginView/form/goButton");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

// A link can come from anybody.
TEST_F(AccountTest, OfflineALinkSignsInOnlyWithTheStoredToken) {
  const std::map<std::string, bool> links = {{"username=sam7", false},
                                             {"username=sam7&api_token=", false},
                                             {"username=sam7&api_token=token-9", false},
                                             {"username=sam7&api_token=token-101", true}};
  for (const auto& [parameters, offersWork] : links) {
    Open("english");
    std::vector<Student> sam = {{.id = 101,
                                 .username = "sam7",
                                 .first_name = "Sam",
                                 .api_token = "token-101",
                                 .json = R"({"english":{"workDuringWeek":[]}})"}};
    StudentDAO::Instance->InsertParentWithStudents({}, sam);
    CloseFor(std::chrono::minutes(5));
    Open("english", "kelvraenglish://studentssologin?" + parameters);
    EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), offersWork ? "You are offline" : "Oops!") << parameters;
    app.reset();
  }
}

// Only the answer to a sign-on that this device has begun signs in.
TEST_F(AccountTest, ASignOnOfSomebodyElseIsRefused) {
  GoOnline();
  Open("english", "kelvraenglish://studentssologin?login_token=login-101&state=ABCD");
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "Oops!");
  EXPECT_EQ(backend->Received("authenticatestudent").size(), 0u);
}

TEST_F(AccountTest, ANewPageOfTheSignUpReplacesOneThatIsStillComing) {
  Open("maths");
  const Ref<SignUpManager> signUp = SignUpManager::Instance;
  signUp->Show(signUp->regionSelectionView);
  app->Wait(0.1);
  signUp->Show(signUp->curriculumSelectionView);
  app->Wait(1);
  EXPECT_TRUE(signUp->regionSelectionView->IsHidden());
  EXPECT_TRUE(signUp->curriculumSelectionView->IsVisible());
  const Ref<SceneObject> bubble = AvatarMessageManager::Instance->content;
  EXPECT_TRUE(bubble->IsActive() && bubble->Get<Group>()->Opacity() == 1) << "says that the page is for grown-ups";
}

TEST_F(AccountTest, ANameOfBlanksIsNone) {
  Open("english");
  const Ref<SignUpManager> signUp = SignUpManager::Instance;
  signUp->Show(signUp->createChildView);
  app->Wait(1);
  TypeInto("createChildView/form/content/firstNameInput", " ");
  EXPECT_FALSE(signUp->nextButton->Interactable());
  app->Type("Mia");
  EXPECT_TRUE(signUp->nextButton->Interactable());
}

TEST_F(AccountTest, AParentsLinkThatSignsNobodyInEndsOnAView) {
  for (const char* parameters : {"user_id=201", "error=1"}) {
    Open("english", std::string("kelvraenglish://switchapp?user_type=parent&") + parameters);
    EXPECT_TRUE(app->Get<View>("loginOrGetStartedView")->IsShown()) << parameters;
    app.reset();
  }
}

TEST_F(AccountTest, WhoHasGoneBackIsNotSignedInByALateAnswer) {
  GoOnline();
  Open("english");
  Tap("loginOrGetStartedView/loginButton");
  Tap("parentButton");
  TypeInto("parentLoginView/form/card/content/fields/email", "pat@example.org");
  TypeInto("parentLoginView/form/card/content/fields/password", "Kites-42");
  const auto parent = app->Get<LoginParent>("parentLoginView");
  parent->loginButton->button->Press();
  parent->backButton->Press();
  app->Wait(1);
  EXPECT_TRUE(app->Get<View>("studentTilesView")->IsHidden());

  Tap("studentButton");
  TypeInto("studentLoginView/form/card/content/fields/username", "sam7");
  TypeInto("studentLoginView/form/card/content/fields/password", "apples");
  const auto student = app->Get<LoginStudent>("studentLoginView");
  student->loginButton->button->Press();
  student->backButton->Press();
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "Login");
}

TEST_F(AccountTest, ASilentBackendIsGivenUpAndTheButtonSaysSoMeanwhile) {
  GoOnline();
  OpenStudentLogin();
  TypeInto("studentLoginView/form/card/content/fields/password", "apples");
  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.kind = HttpAnswer::Kind::Hang});
  const double patience = std::exchange(NetworkManager::callPatience, 0.3);
  const auto button = app->Get<CTAButton>("studentLoginView/form/goButton");
  const std::string caption = button->label->GetText();
  button->button->Press();
  NetworkManager::callPatience = patience;
  EXPECT_EQ(button->label->GetText(), Terms::labelLoading());
  EXPECT_FALSE(button->Interactable());
  app->Wait(1);
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "We can't log you in");
  EXPECT_EQ(button->label->GetText(), caption);
  EXPECT_TRUE(button->Interactable());
}
