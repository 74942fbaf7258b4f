// Tests signing in, with and without a network.
#include "core/Deployment.h"
#include "flow/AppDelegate.h"
#include "localisation/Terms.h"
#include "login/AccountTest.h"
#include "login/signin/LoginParent.h"
#include "login/signin/LoginStudent.h"
#include "network/AnalyticsManager.h"

TEST_F(AccountTest, PupilCanSignInOnlineAndThenOffline) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("apples");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  State::AddStars(3);

  CloseFor(std::chrono::days(1));
  backend->server.SwitchOff();
  Open("english");
  EXPECT_EQ(app->Get<TextField>(pupilsUsername + "/inputField")->GetText(), "sam7");
  EXPECT_TRUE(app->Get<TextField>(pupilsPassword + "/inputField")->IsEditing());
  LogInAsStudent("apples");
  EXPECT_TRUE(TextOf("Login/choiceModal/modal/messages/messageText").starts_with("Sam can work offline."));
  GoOnOffline();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Points(), 3);
}

TEST_F(AccountTest, WrongPasswordIsRefusedOnlineAndOffline) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("pears");
  EXPECT_EQ(Scenes::Active(), "Login");
  LogInAsStudent("apples");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");

  CloseFor(std::chrono::days(1));
  backend->server.SwitchOff();
  Open("english");
  LogInAsStudent("pears");
  EXPECT_FALSE(app->Find("Login/choiceModal")->IsActive()) << "the app offers to work offline";
}

TEST_F(AccountTest, SigningInKeepsASiblingOnThisDevice) {
  GoOnline();
  OpenStudentLogin();
  std::vector<Student> sister = {
      {.id = 102, .username = "ann8", .first_name = "Ann", .api_token = "token-102", .family_id = patsFamilyId}};
  StudentDAO::Instance->InsertParentWithStudents({}, sister);
  LogInAsStudent("apples");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_TRUE(StudentDAO::Instance->GetStudentFromUsername("ann8"));
}

TEST_F(AccountTest, UnknownPasswordIsNotCalledWrongOffline) {
  GoOnline();
  Open("english", linkOfSam);
  CloseFor(std::chrono::days(1));
  backend->server.SwitchOff();
  Open("english");
  LogInAsStudent("apples");
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "You are offline");
}

// Somebody closes the laptop while the other product is starting, and the next child opens it.
TEST_F(AccountTest, ChildSwitchingProductsIsNotSignedInTheNextDay) {
  GoOnline();
  for (const int closingFrame : {0, 5, 60, 120}) {
    SCOPED_TRACE(closingFrame);
    onFrame = [closingFrame, frame = 0]() mutable {
      if (frame == closingFrame) {
        Platform::QueuePauseEvent(true);
      } else if (frame == closingFrame + 1) {
        Clock::Skip(std::chrono::hours(20));
        Platform::QueuePauseEvent(false);
      }
      ++frame;
    };
    Open("english", linkOfSam);
    EXPECT_EQ(Scenes::Active(), "Login");
    EXPECT_FALSE(UserManager::student);
    app.reset();
  }
}

// The reply to a login may arrive after the next child has opened the laptop, when the form is about to be reloaded.
TEST_F(AccountTest, LateReplySignsNobodyInBehindTheForm) {
  OpenStudentLogin();
  SceneParameters::LoadScene("Login");
  Stage::Scene().GetInSubtree<LoginStudent>(true)->ProceedWithLogin({}, {.id = samsId, .username = "sam7"},
                                                                    /*loggedInWithSso=*/false);
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "Login");
  EXPECT_FALSE(UserManager::student);
  EXPECT_NE(StoredSettings::GetText("loginState"), "student");
}

TEST_F(AccountTest, LateReplySignsNobodyInBehindTheTiles) {
  GoOnline();
  LogInAsPat();
  SceneParameters::LoadScene("Login");
  app->Get<StudentTiles>("studentTilesView")->ProceedWithLogin(Pat(), Sam());
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "Login");
  EXPECT_FALSE(UserManager::student);
}

// This happens if the data was moved to another computer without the key file. No work can be stored without a name.
TEST_F(AccountTest, ChildWithAnUnreadableNameCannotWorkOffline) {
  GoOnline();
  LogInAsPat();
  TapFirstTile();
  State::AddStars(3);
  CloseFor(std::chrono::days(1));
  backend->server.SwitchOff();
  const Deployment before = Deployment::Get();
  Deployment::Get().encryptionKey = std::string(32, 'a');
  Open("english");
  Tap(firstTile);
  app->Wait(3);
  EXPECT_EQ(TextOf("Login/choiceModal/modal/messages/messageText"), Terms::messageOfflineNoUsernameStored());
  Deployment::Get() = before;
}

TEST_F(AccountTest, TypingAgainReplacesARejectedPassword) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("pears");
  TypeInto(pupilsPassword, "apples");
  app->PressKey(Key::Return);
  app->Wait(1);
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

// After ten wrong passwords, even the right one is refused for a minute. If the message called it wrong, a child who
// has finally remembered it would give up.
TEST_F(AccountTest, RightPasswordMustWaitAfterTenWrongOnes) {
  GoOnline();
  OpenStudentLogin();
  for (int i = 0; i < 10; ++i) LogInAsStudent("pears");
  LogInAsStudent("apples");
  EXPECT_TRUE(TextOf("Login/choiceModal/modal/messages/messageText").contains("Wait a minute"));
}

TEST_F(AccountTest, NextAttemptWorksAfterSwitchingTheNetworkOn) {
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

TEST_F(AccountTest, WorkFromOtherDevicesArrivesOnceTheNetworkIsBack) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("apples");
  WaitForLoad();
  State::AddStars(3);
  const Json stateOnOtherDevice = State::currentState.Copy();
  stateOnOtherDevice["english"].Set("totalStarsEarned", 30);
  stateOnOtherDevice["english"].Set("points", 20);

  CloseFor(std::chrono::days(1));
  backend->SetState(samsId, stateOnOtherDevice.Write());
  backend->server.SwitchOff();
  Open("english");
  LogInAsStudent("apples");
  GoOnOffline();
  EXPECT_EQ(Points(), 3);

  backend->server.SwitchOn();
  AppDelegate::Instance->CheckInternetConnection();
  app->Wait(1);
  SceneParameters::LoadScene("MainMenu");  // the app does this after an exercise
  WaitForLoad();
  EXPECT_EQ(Points(), 20);
}

TEST_F(AccountTest, OfflineSignInDoesntUndoChoicesMadeOnAnotherDevice) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("apples");
  WaitForLoad();
  State::AddStars(3);
  Json stateOnOtherDevice = State::currentState.Copy();
  CloseFor(std::chrono::hours(10));
  State::SetJsonProperty("currentCountry", "ireland", "english", stateOnOtherDevice);
  backend->SetState(samsId, stateOnOtherDevice.Write());

  CloseFor(std::chrono::hours(10));
  backend->server.SwitchOff();
  Open("english");
  LogInAsStudent("apples");
  backend->server.SwitchOn();  // a laptop that wakes up finds its network a moment later
  AppDelegate::Instance->CheckInternetConnection();
  app->Wait(1);
  GoOnOffline();
  EXPECT_EQ(State::GetJsonProperty("currentCountry", "english", ""), "ireland");
}

TEST_F(AccountTest, NextPupilCanTypeOverTheLastOnesName) {
  GoOnline();
  OpenStudentLogin();
  LogInAsStudent("apples");
  WaitForLoad();
  CloseFor(std::chrono::minutes(5));
  Open("english");
  TypeInto(pupilsUsername, "kim8");
  LogInAsStudent("plums");
  WaitForLoad();
  ASSERT_TRUE(UserManager::student);
  EXPECT_EQ(UserManager::student->username, "kim8");
}

// A hotel's network may answer every request with its own web page. The form must still work after that.
TEST_F(AccountTest, FormStillWorksAfterAnUnreadableReply) {
  GoOnline();
  OpenStudentLogin();
  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.body = networkLoginPage});
  LogInAsStudent("apples");
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "We can't log you in");
  Tap("Login/choiceModal/modal/closeButton");
  app->Wait(0.5);
  Tap("studentLoginView/form/goButton");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

// Anyone can send a link with a child's username, but only the child's own links contain the stored token.
TEST_F(AccountTest, LinkOnlySignsInOfflineWithTheStoredToken) {
  const std::map<std::string, bool> links = {{"username=sam7", false},
                                             {"username=sam7&api_token=", false},
                                             {"username=sam7&api_token=token-9", false},
                                             {"username=sam7&api_token=token-101", true}};
  const Student sam = {.id = 101,
                       .username = "sam7",
                       .first_name = "Sam",
                       .api_token = "token-101",
                       .json = R"({"english":{"workDuringWeek":[]}})"};
  for (const auto& [parameters, offersWork] : links) {
    Open("english");
    std::vector<Student> children = {sam};  // a copy, because storing a child changes their document
    StudentDAO::Instance->InsertParentWithStudents({}, children);
    CloseFor(std::chrono::minutes(5));

    Open("english", "kelvraenglish://studentssologin?" + parameters);
    const char* title = offersWork ? "You are offline" : "Oops!";
    EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), title) << parameters;
    app.reset();
  }
}

// A link may only sign a child in if this device has started that sign-on.
TEST_F(AccountTest, UnrequestedSignOnIsRejected) {
  GoOnline();
  Open("english", "kelvraenglish://studentssologin?login_token=login-101&state=ABCD");
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "Oops!");
  EXPECT_EQ(backend->ReceivedBodies("authenticatestudent").size(), 0u);
}

TEST_F(AccountTest, ParentsSignOnIsOnlyReportedIfItSucceeds) {
  GoOnline();
  Open("english");
  for (const bool succeeds : {false, true}) {
    AnalyticsService::Reset();
    if (!succeeds) backend->server.AnswerNext("POST", "/api/authenticateparent", {.status = 500});
    AppDelegate::Instance->ssoRequestType = "login";
    FollowLink("app://parentssologin?user_id=201&api_token=token-201&auth=login");
    EXPECT_EQ(app->Get<View>("studentTilesView")->IsShown(), succeeds);
    const auto& events = AnalyticsService::Events();
    EXPECT_EQ(std::ranges::count(events, "login_parent_method", &AnalyticsService::Event::name), succeeds ? 1 : 0);
  }
}

TEST_F(AccountTest, FailedParentLinkLeadsToTheFirstScreen) {
  const std::pair<const char*, const char*> links[] = {{"the token is missing", "user_id=201"},
                                                       {"the other product reports an error", "error=1"}};
  for (const auto& [what, parameters] : links) {
    Open("english", std::string("kelvraenglish://switchapp?user_type=parent&") + parameters);
    EXPECT_TRUE(app->Get<View>("loginOrGetStartedView")->IsShown()) << what;
    app.reset();
  }
}

TEST_F(AccountTest, LateReplySignsNobodyInAfterGoingBack) {
  GoOnline();
  Open("english");
  Tap("loginOrGetStartedView/loginButton");
  Tap("parentButton");
  FillInParentLogin("pat@example.org", "Kites-42");
  const auto parent = app->Get<LoginParent>("parentLoginView");
  parent->loginButton->button->Press();
  parent->backButton->Press();
  app->Wait(1);
  EXPECT_TRUE(app->Get<View>("studentTilesView")->IsHidden());

  Tap("studentButton");
  FillInPupilLogin("sam7", "apples");
  const auto student = app->Get<LoginStudent>("studentLoginView");
  student->loginButton->button->Press();
  student->backButton->Press();
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "Login");
}

TEST_F(AccountTest, ButtonShowsTheWaitUntilTheBackendTimesOut) {
  GoOnline();
  OpenStudentLogin();
  TypeInto(pupilsPassword, "apples");
  const auto button = app->Get<CTAButton>("studentLoginView/form/goButton");
  const std::string caption = button->label->GetText();
  LogInWithoutReply();
  EXPECT_EQ(button->label->GetText(), Terms::labelLoading());
  EXPECT_FALSE(button->Interactable());

  app->Wait(1);
  EXPECT_EQ(TextOf("Login/choiceModal/modal/heading/title"), "We can't log you in");
  EXPECT_EQ(button->label->GetText(), caption);
  EXPECT_TRUE(button->Interactable());
}
