// Tests signing up, and guests who join a family.
#include "login/AccountTest.h"

#include "engine/drawing/graphics/Group.h"
#include "flow/AppDelegate.h"
#include "flow/ProcessDeepLinkManager.h"
#include "localisation/Terms.h"
#include "login/RegistrationManager.h"
#include "login/parts/AvatarMessageManager.h"

TEST_F(AccountTest, GuestWhoSignsUpIsNoLongerTreatedAsAGuest) {
  GoOnline();
  SignUpAsMia();
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
  EXPECT_EQ(UserManager::student->first_name, "Mia");
  EXPECT_EQ(UserManager::parent->first_name, "Kim");
  EXPECT_FALSE(StudentDAO::Instance->GetStudentFromUsername("Guest"));
  EXPECT_TRUE(app->Find("switchAppButton")->ActiveSelf()) << "the menu still shows what guests see";
  EXPECT_FALSE(backend->ReceivedBodies("getinitialdata").empty()) << "the learning zone still shows what guests see";
}

TEST_F(AccountTest, DoubleTapOnATileSignsInOnce) {
  GoOnline();
  SignUpAsMia();
  CloseFor(std::chrono::days(1));
  Open("english");  // the parent is remembered
  backend->server.ClearRequests();
  auto tile = app->Get<Button>(firstTile);
  tile->Press();
  tile->Press();
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Points(), guestsStars);
  EXPECT_EQ(backend->ReceivedBodies("authenticatestudent").size(), 1u);
}

TEST_F(AccountTest, GuestWhoSignsUpFindsTheirWorkOnAnotherDevice) {
  GoOnline();
  SignUpAsMia();
  TakeOtherDevice();
  LogInAsParent("kim@example.org");
  TapFirstTile();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->first_name, "Mia");
  EXPECT_EQ(Points(), guestsStars);
}

TEST_F(AccountTest, AppLeftOpenDoesntUndoChoicesMadeOnAnotherDevice) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  Next();
  app->Wait(10);

  // On another device, the child travels to Ireland.
  Clock::Skip(std::chrono::hours(1));
  Json stateOnOtherDevice = State::currentState.Copy();
  State::SetJsonProperty("currentCountry", "ireland", "english", stateOnOtherDevice);
  const Student child = *UserManager::student;
  NetworkManager::Instance->UpdateStudent(child.id, child.api_token, Constants::ENGLISH, stateOnOtherDevice.Write());
  app->Wait(1);

  // This device still has the app open, and saves its older copy when it's put away.
  Clock::Skip(std::chrono::hours(1));
  Platform::QueuePauseEvent(true);
  app->Wait(1);
  CloseFor(std::chrono::hours(1));
  Open("english");
  TapFirstTile();
  EXPECT_EQ(State::GetJsonProperty("currentCountry", "english", ""), "ireland");
}

// The link signs the guest out while the backend is still creating their account.
TEST_F(AccountTest, LinkDuringTheRegistrationLosesNoWork) {
  GoOnline();
  BeginAsGuest();
  RegistrationManager::RegisterHomeStudent(Pat(), "Mia");
  ProcessDeepLinkManager::ProcessLink("app://classcode");
  AppDelegate::Instance->DetermineLoginState(/*useDeepLinkManager=*/true);
  WaitForLoad();

  const std::vector<Student> family = StudentDAO::Instance->GetAllStudentsInFamily(patsFamilyId);
  const auto mia = std::ranges::find(family, std::optional<std::string>("Mia"), &Student::first_name);
  ASSERT_TRUE(mia != family.end());
  EXPECT_EQ(Json::Parse(mia->json)["english"].Get("points", 0), guestsStars);
}

TEST_F(AccountTest, FormsCanBeFilledInByKeyboardAlone) {
  GoOnline();
  Open("english");
  Tap("loginOrGetStartedView/loginButton");
  Tap("parentButton");
  app->Type("pat@example.org");
  // Tab leads to the password, out of the form, back to the email address, and to the password again.
  for (int i = 0; i < 4; ++i) app->PressKey(Key::Tab);
  app->Type("Kites-42");
  app->PressKey(Key::Return);
  app->Wait(3);
  EXPECT_TRUE(app->Find("studentTilesView")->IsActive());
}

TEST_F(AccountTest, InterruptedSignUpContinuesWhereItStopped) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();

  // The email address can't be checked.
  backend->server.AnswerNext("POST", "/api/checkusername", {.body = networkLoginPage});
  Next();
  app->Wait(2);
  EXPECT_EQ(backend->ReceivedBodies("registerparent").size(), 0u);

  // None of the entries was wrong, so the next tap just tries again. Now the parent's account is created, but not the
  // child's.
  backend->server.AnswerNext("POST", "/api/registerhomestudent", {.body = networkLoginPage});
  Next();
  app->Wait(5);
  EXPECT_EQ(StoredSettings::GetText("loginState"), "signup");  // or the guest wouldn't be found after a restart
  Tap("signUp/choiceModal/modal/closeButton");
  app->Wait(1);

  // The child's account is created, but their work isn't saved. That's fine, because the next save sends everything
  // again.
  backend->server.AnswerNext("POST", "/api/updatestudent", {.status = 500});
  Next();
  app->Wait(5);
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
  EXPECT_EQ(backend->ReceivedBodies("registerparent").size(), 1u);
  EXPECT_EQ(StoredSettings::GetText("loginState"), "parent");
}

TEST_F(AccountTest, SignUpButtonShowsTheWaitForTheBackend) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  backend->server.AnswerNext("POST", "/api/checkusername", {.body = networkLoginPage});
  const auto next = SignUpManager::Instance->nextButton;
  next->button->Press();
  EXPECT_EQ(next->label->GetText(), Terms::labelLoading());
  app->Wait(2);
  EXPECT_EQ(next->label->GetText(), Terms::labelNext());
}

TEST_F(AccountTest, SignUpContinuedInAnotherAppCreatesNoDuplicateChild) {
  // Kim's account is created, but the request for her child Mia fails.
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  backend->server.AnswerNext("POST", "/api/registerhomestudent", {.status = 500});
  Next();
  app->Wait(5);
  Tap("signUp/choiceModal/modal/closeButton");

  // In the maths app, Kim continues, and Mia earns seven stars.
  Services::Account kim;
  backend->Service().Change([&](Database& store) { kim = *Services::FindByName(store, "kim@example.org"); });
  NetworkManager::Instance->RegisterHomeStudent(kim.id, kim.token, Constants::MATHS, "Mia", "");
  app->Wait(1);
  backend->Service().Change([&](Database& store) {
    const auto mia = store.FirstRow<Services::Account>("WHERE family_id = ? AND type = ?", *kim.family_id,
                                                       Services::UserType::Child);
    store.Insert(Services::Document{mia->id, R"({"universal":{},"maths":{"points":7,"totalStarsEarned":7}})"});
  });
  backend->server.ClearRequests();

  // Without an answer, the app can't know which children the family has.
  backend->server.AnswerNext("POST", "/api/authenticateparent", {.status = 500});
  for (const bool isAnswered : {false, true}) {
    Next();
    app->Wait(5);
    EXPECT_EQ(SignUpManager::ViewIsRequired(), !isAnswered);
    EXPECT_TRUE(backend->ReceivedBodies("registerhomestudent").empty()) << "Mia already has an account";
  }
  EXPECT_EQ(Points(), guestsStars);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points.In("maths")), 7);
}

TEST_F(AccountTest, ParentWhoseSignUpReplyWasLostIsSignedInByPassword) {
  GoOnline();
  BeginAsGuest();
  // The backend has created the account, but the form doesn't know about it.
  RegistrationManager::RegisterParent("Kim", "Reed", "kim@example.org", "Kites-42", /*marketingOptIn=*/false,
                                      /*linking=*/true);
  app->Wait(1);

  FillInSignUp();
  RetrySignUpWith("Kites-43");
  EXPECT_TRUE(SignUpManager::ViewIsRequired()) << "the password is wrong";
  RetrySignUpWith("Kites-42");
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
  EXPECT_EQ(backend->ReceivedBodies("registerparent").size(), 1u);
  EXPECT_EQ(UserManager::student->first_name, "Mia");
}

TEST_F(AccountTest, ChildIsNotDuplicatedIfTheReplyWasLost) {
  GoOnline();
  BeginAsGuest();
  const Parent pat = Pat();
  // The backend creates Zoe's account, but the app only gets an error.
  NetworkManager::Instance->RegisterHomeStudent(pat.id, pat.api_token, Constants::ENGLISH, "Zoe", "2018-05-01");
  app->Wait(1);
  backend->server.AnswerNext("POST", "/api/registerhomestudent", {.status = 500});
  RegistrationManager::RegisterHomeStudent(pat, "Zoe", "2018-05-01");
  app->Wait(2);
  backend->server.ClearRequests();

  // After an error, the next try first looks for the child in the family.
  RegistrationManager::RegisterHomeStudent(pat, "Zoe", "2018-05-01");
  app->Wait(2);
  EXPECT_TRUE(backend->ReceivedBodies("registerhomestudent").empty());
  EXPECT_EQ(UserManager::student->first_name, "Zoe");
  EXPECT_EQ(Points(), guestsStars);
}

// There may be no guest any more when the parent comes back from the web page, only the answers to the sign-up.
TEST_F(AccountTest, RegisteredChildHasTheBirthDateEnteredBefore) {
  GoOnline();
  Open("english");
  StoredSettings::SetText("ChildDateOfBirth", "2018-05-01");
  RegistrationManager::RegisterHomeStudent(Pat(), "Zoe");
  app->Wait(2);
  ASSERT_EQ(UserManager::student->first_name, "Zoe");
  EXPECT_EQ(UserManager::student->date_of_birth, "2018-05-01");
}

TEST_F(AccountTest, GuestJoinsTheFamilyCreatedInAnotherApp) {
  GoOnline();
  JoinFamilyOfPat("mia");
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
  EXPECT_EQ(UserManager::student->first_name, "Mia");
  EXPECT_EQ(UserManager::student->family_id, patsFamilyId);
  EXPECT_EQ(Points(), guestsStars);
  EXPECT_TRUE(StudentDAO::Instance->GetStudentFromUsername("sam7")) << "the sibling's tile would be missing";
}

TEST_F(AccountTest, GuestIsMergedWithTheSameChildFromAnotherApp) {
  GoOnline();
  backend->SetState(samsId, R"({"universal":{"countryCode":"sco","totalStarsEarned":7},
                             "maths":{"points":7,"totalStarsEarned":7}})");
  JoinFamilyOfPat("sam");
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(Points(), guestsStars);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points.In("maths")), 7);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::totalStarsOfAllProducts), 7 + guestsStars);
  EXPECT_FALSE(StudentDAO::Instance->GetStudentFromUsername("Guest"));
}

TEST_F(AccountTest, GuestMergedFromAnotherTabletKeepsTheStarsFromBoth) {
  GoOnline();
  backend->SetState(samsId, R"({"universal":{"countryCode":"sco","totalStarsEarned":7},
                             "english":{"points":3,"totalStarsEarned":7}})");
  JoinFamilyOfPat("sam");
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(Points(), 3 + guestsStars);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::totalStarsOfAllProducts), 7 + guestsStars);
  EXPECT_TRUE(backend->ReceivedBodies("registerhomestudent").empty());
}

// The tablets have rated the tables at different times, and removed the gifts of different winters. This would make one
// of two copies of a child's work outdated, but a guest's work has to be added to the child's.
TEST_F(AccountTest, GuestMergedFromAnotherTabletKeepsAllWorkFromBoth) {
  GoOnline();
  backend->SetState(samsId, R"({"universal":{"countryCode":"sco"},"tables":{"points":1,"totalStarsEarned":4,
      "starsByDevice":{"7":4},"tablesRatedTimestamp":100,"timesTablesData":{"7":{"mastered":true},"8":{}},
      "badges":[{"id":4,"achieved":"Monday"}],"adventRemoved2024":true,"songsOwned":{"waltz":true}}})");

  // On this tablet, the guest earns stars and masters another table.
  Open("tables");
  Tap("getStartedButton");
  Next();
  WaitForLoad();
  State::AddStars(guestsStars);
  const Json guestsWork = Json::Parse(R"({"tablesRatedTimestamp":200,"adventRemoved2025":true,
      "timesTablesData":{"7":{},"8":{"mastered":true}}})");
  for (const auto& [name, value] : guestsWork.Members()) State::SetJsonProperty(name, value, "tables");

  Student sam = Sam();
  StudentDAO::Instance->InsertOrUpdateStudent(sam, /*updateJsonProperties=*/true);
  RegistrationManager::RegisterHomeStudent(Pat(), "Sam");
  app->Wait(5);

  EXPECT_EQ(UserManager::student->username, "sam7");
  const Json tables = State::currentState["tables"];
  EXPECT_EQ(tables.Get("totalStarsEarned", 0), 4 + guestsStars);
  EXPECT_EQ(tables.Get("points", 0), 1 + guestsStars);
  EXPECT_EQ(tables["starsByDevice"].Size(), 2) << "each tablet counts its own stars";
  for (const char* table : {"7", "8"}) EXPECT_TRUE(tables["timesTablesData"][table].Get("mastered", false)) << table;
  EXPECT_TRUE(tables["songsOwned"].Has("waltz"));
  EXPECT_TRUE(tables["badges"].Write().contains("Monday"));
}

// The child had played on this tablet without a network before the family signed out.
TEST_F(AccountTest, MergedGuestKeepsWorkThatOnlyThisTabletHas) {
  GoOnline();
  backend->SetState(samsId, R"({"universal":{"countryCode":"sco"},"english":{"points":7,"totalStarsEarned":7}})");
  Open("english");
  Student sam = Sam();
  sam.json = R"({"universal":{"countryCode":"sco"},"english":{"points":20,"totalStarsEarned":20}})";
  StudentDAO::Instance->InsertOrUpdateStudent(sam, /*updateJsonProperties=*/true);
  JoinFamilyOfPat("sam");
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(Points(), 20 + guestsStars);
}

TEST_F(AccountTest, GuestIsNotDuplicatedOnABadNetwork) {
  GoOnline();
  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.status = 502});
  JoinFamilyOfPat("sam");
  EXPECT_TRUE(SignUpManager::ViewIsRequired());
  Tap("signUp/choiceModal/modal/closeButton");
  Next();
  app->Wait(5);
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(Points(), guestsStars);
}

TEST_F(AccountTest, ChildTakenOutOfTheirFamilyKeepsTheirAccountWithANewParent) {
  GoOnline();
  backend->SetState(samsId, R"({"universal":{"countryCode":"sco"}})");
  backend->Service().Change(
      [](Database& store) { store.Execute("UPDATE Account SET family_id = NULL WHERE id = ?", samsId); });
  OpenStudentLogin();
  LogInAsStudent("apples");
  WaitForLoad();
  SignUpManager::Instance->Show(SignUpManager::Instance->createParentView);  // the pages for grown-ups do this
  app->Wait(0.5);
  FillInParent();

  // Kim's account is created, but linking it to Sam fails.
  backend->server.AnswerNext("POST", "/api/assignparent", {.status = 500});
  Next();
  app->Wait(5);
  Tap("signUp/choiceModal/modal/closeButton");
  EXPECT_FALSE(UserManager::parent);

  // The next try has to sign in to the new account.
  RetrySignUpWith("Kites-43");
  EXPECT_FALSE(UserManager::parent) << "the password is wrong";
  RetrySignUpWith("Kites-42");
  ASSERT_TRUE(UserManager::parent);
  EXPECT_EQ(UserManager::parent->first_name, "Kim");
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(backend->ReceivedBodies("registerparent").size(), 1u);
  EXPECT_TRUE(backend->ReceivedBodies("registerhomestudent").empty()) << "Sam already has an account";
}

// The backend may be slow, and an impatient parent may close the app at any moment.
TEST_F(AccountTest, WorkIsKeptIfTheAppClosesAtAnyMomentOfTheSignUp) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  app->onFrame = [] {
    if (!StudentDAO::Instance->GetStudentFromUsername("Guest")) return;
    EXPECT_EQ(StoredSettings::GetText("loginState"), "signup") << "the next start wouldn't find the guest";
    EXPECT_EQ(StudentDAO::Instance->GetStudentsCount(), 1) << "there would be both a guest and a registered child";
  };
  Next();
  app->Wait(5);
  EXPECT_FALSE(SignUpManager::ViewIsRequired());
}

TEST_F(AccountTest, NoAccountIsCreatedFromAFormThatWasChangedOrClosed) {
  GoOnline();
  BeginAsGuest();
  FillInSignUp();
  const auto next = app->Get<CTAButton>("signUp/baseView/form/nextButton");
  next->button->Press();  // asks the backend whether the email address is free
  app->Get<TextField>(newParentsEmail + "/inputField")->Type("x");
  app->Wait(2);
  EXPECT_TRUE(next->Interactable());

  next->button->Press();
  app->Get<CTAButton>("signUp/baseView/form/backButton")->button->Press();
  app->Wait(2);
  EXPECT_EQ(backend->ReceivedBodies("checkusername").size(), 2u);
  EXPECT_EQ(backend->ReceivedBodies("registerparent").size(), 0u);
}

// On a school tablet, another child's parent may have begun to sign up, but not finished.
TEST_F(AccountTest, PupilDoesntSeeAnotherFamilysSignUp) {
  GoOnline();
  Open("english");
  StoredSettings::SetText("ParentFirstName", "Pat");
  StoredSettings::SetText("ChildDateOfBirth", "2015-05-15");
  StoredSettings::SetText("ChildCurriculum", "esp");
  Tap("loginOrGetStartedView/loginButton");
  Tap("studentButton");
  TypeInto(pupilsUsername, "kim8");
  LogInAsStudent("plums");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  for (const char* answer : {"ParentFirstName", "ChildDateOfBirth", "ChildCurriculum"})
    EXPECT_FALSE(StoredSettings::Has(answer)) << answer;
}

TEST_F(AccountTest, GuestInTheLearningZoneCanCloseTheParentalGate) {
  BeginAsGuest();
  ASSERT_EQ(Scenes::Active(), "MainMenu");  // the learning zone
  const Ref<ParentalGate> gate = SignUpManager::Instance->parentalGate;
  gate->ShowWithLink("https://example.org", {}, /*promptCreateParentAccountOnQuit=*/true);
  ASSERT_TRUE(gate->object->IsActive());
  gate->ShowQuitPopup();
  gate->choiceModal->PrimaryButtonPressed();  // "Yes, go to the learning zone"
  EXPECT_FALSE(gate->object->IsActive());
}

TEST_F(AccountTest, NewSignUpPageReplacesOneThatIsStillAppearing) {
  Open("maths");
  const Ref<SignUpManager> signUp = SignUpManager::Instance;
  signUp->Show(signUp->regionSelectionView);
  app->Wait(0.1);
  signUp->Show(signUp->curriculumSelectionView);
  app->Wait(1);
  EXPECT_TRUE(signUp->regionSelectionView->IsHidden());
  EXPECT_TRUE(signUp->curriculumSelectionView->IsVisible());
  const Ref<SceneObject> bubble = AvatarMessageManager::Instance->content;
  EXPECT_TRUE(bubble->IsActive() && bubble->Get<Group>()->Opacity() == 1)
      << "the message that the page is for grown-ups must be visible";
}

TEST_F(AccountTest, NameMustNotBeBlank) {
  Open("english");
  const Ref<SignUpManager> signUp = SignUpManager::Instance;
  signUp->Show(signUp->createChildView);
  app->Wait(1);
  TypeInto("createChildView/form/content/firstNameInput", " ");
  EXPECT_FALSE(signUp->nextButton->Interactable());
  app->Type("Mia");
  EXPECT_TRUE(signUp->nextButton->Interactable());
}
