#include "FlowTest.h"
#include "engine/scenes/Siblings.h"
#include "engine/storage/Files.h"
#include "flow/FlowConnections.h"
#include "flow/WebPages.h"
#include "flow/menu/MainMenuNavigation.h"
#include "support/backend/TestBackend.h"

class LinksTest : public FlowTest {};

TEST_F(LinksTest, AreSplitIntoTheirParts) {
  struct Case {
    std::string link, route, host, path;
    std::map<std::string, std::string> parameters;
  };
  const std::vector<Case> cases = {
      {"com.app://classcode", "classcode", "classcode", "", {}},
      {"https://a.example/ZIVe?region=us&x=1#end",
       "a.example/ZIVe",
       "a.example",
       "ZIVe",
       {{"region", "us"}, {"x", "1"}}},
      {"app://switchapp?username=a%26b%3Dc&&flag&a=1=2&a=3&",
       "switchapp",
       "switchapp",
       "",
       {{"username", "a&b=c"}, {"flag", ""}, {"a", "3"}}},
      {"app://classcode?back=https://b.example/x", "classcode", "classcode", "", {{"back", "https://b.example/x"}}},
      {"a.example/", "a.example/", "a.example", "", {}},
      {"", "", "", "", {}}};
  for (const auto& [link, route, host, path, parameters] : cases) {
    SCOPED_TRACE(link);
    ProcessDeepLinkManager::ProcessLink(link);
    EXPECT_EQ(ProcessDeepLinkManager::route, route);
    EXPECT_EQ(ProcessDeepLinkManager::host, host);
    EXPECT_EQ(ProcessDeepLinkManager::path.value_or(""), path);
    EXPECT_EQ(ProcessDeepLinkManager::parameters, parameters);
  }
}

TEST_F(LinksTest, UnknownRegionCountsAsTheUK) {
  for (auto [region, storedRegion] : {std::pair("us", "us"), {"uk", "uk"}, {"US", "uk"}}) {
    ProcessDeepLinkManager::ProcessLink(std::string("app://classcode?region=") + region);
    EXPECT_EQ(StoredSettings::GetText("region"), storedRegion) << region;
  }
}

// The schools' sign-on page has to repeat the state in its reply, which proves that the reply isn't faked.
TEST_F(LinksTest, SchoolsSignOnPageGetsANewStateEachTime) {
  BuildSettings::Instance->authSsoUrl = "https://auth.example/sso/initiate/";
  BuildSettings::Instance->studentSsoUrl = "https://pupils.example/sso/initiate/";
  Util::ContinueWithSsoPressed("VELMIX", /*confirmUser=*/true);
  const std::string state = AppDelegate::Instance->ssoAuthState;
  EXPECT_THAT(state, testing::MatchesRegex("[0-9A-F]+"));
  EXPECT_EQ(state.size(), 32);
  const std::string schoolProvider = "vx", platformOfTests = "unknown";
  EXPECT_EQ(Platform::lastOpenedUrl, "https://auth.example/sso/initiate/" + schoolProvider + "/maths/" +
                                         platformOfTests + "?state=" + state + "&confirm_user=True");

  Util::ContinueWithSsoPressed("Google", /*confirmUser=*/false);
  EXPECT_EQ(Platform::lastOpenedUrl, "https://pupils.example/sso/initiate/google/maths");
  EXPECT_EQ(AppDelegate::Instance->ssoAuthState, state) << "this page doesn't need a state";
  Util::ContinueWithSsoPressed("velmix", /*confirmUser=*/false);
  EXPECT_NE(AppDelegate::Instance->ssoAuthState, state);
}

TEST_F(LinksTest, UnknownSignOnProviderOpensNoPageAndIsNotRemembered) {
  Util::ContinueWithSsoPressed("VELMIX", /*confirmUser=*/true);
  EXPECT_EQ(StoredSettings::GetText("lastSSOProvider"), "Velmix Education");
  const std::string lastUrl = Platform::lastOpenedUrl;
  Util::ContinueWithSsoPressed("other", /*confirmUser=*/true);
  EXPECT_EQ(Platform::lastOpenedUrl, lastUrl);
  EXPECT_EQ(StoredSettings::GetText("lastSSOProvider"), "");
}

// --- Parents who come back from signing up on the web pages

class ParentSignUpTest : public FlowTest {
 protected:
  ParentSignUpTest() {
    backend.emplace();
    NetworkManager::Instance->internetIsAvailable = true;
    AppHooks::RegisterHomeStudent = [this](Parent parent, std::string name, std::optional<std::string>) {
      registeredChildren.push_back(name);
      return Task<RegistrationResponse>::Finished(RegistrationResponse{.error = registrationFails, .parent = parent});
    };
  }
  ~ParentSignUpTest() {
    AppHooks::RegisterHomeStudent = [](Parent, std::string, std::optional<std::string>) {
      return Task<RegistrationResponse>::Finished(RegistrationResponse{});
    };
  }

  void ComeBackWith(const std::string& query) {
    AppDelegate::Instance->ssoRequestType = "signup";
    app->MoveToForeground("app://parentssologin?" + query);
    app->Wait(5);
  }
  bool ErrorIsShown() const { return AppDelegate::Instance->okPopup->object->IsActive(); }
  bool QuestionIsShown() const { return AppDelegate::Instance->yesOrNoPopup->object->IsActive(); }

  std::vector<std::string> registeredChildren;
  bool registrationFails = false;
  std::optional<TestBackend> backend;
};

static const std::string newParent = "error=0&user_id=201&api_token=token-201&auth=signup";

TEST_F(ParentSignUpTest, RegistersTheChild) {
  StoredSettings::SetText("ChildFirstName", "Ann");
  ComeBackWith(newParent);
  EXPECT_EQ(registeredChildren, std::vector<std::string>{"Ann"});
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(SceneParameters::navigatingFrom, "SocialSignupLogin");
  EXPECT_EQ(StoredSettings::GetText("loginState"), "parent");
  EXPECT_EQ(StoredSettings::GetNumber("lastLoggedInUserID"), 201);
  EXPECT_TRUE(StudentDAO::Instance->GetParentFromId(201));
  EXPECT_FALSE(LoadingIndicator::Instance->IsShowing());

  // Once the child is registered, the app no longer expects a parent, so the same link mustn't register them again.
  EXPECT_EQ(AppDelegate::Instance->ssoRequestType, "");
  app->MoveToForeground("app://parentssologin?" + newParent);
  app->Wait(5);
  EXPECT_EQ(registeredChildren.size(), 1);
}

TEST_F(ParentSignUpTest, LinksAPupilToTheirParentAndKeepsTheSiblings) {
  std::vector<Student> siblings = {
      {.id = 105, .username = "tom", .first_name = "Tom", .api_token = "token-105", .family_id = 11}};
  StudentDAO::Instance->InsertParentWithStudents({}, siblings);
  SignIn({.id = 104, .username = "kim8", .first_name = "Kim", .api_token = "token-104", .class_id = 41});
  AppDelegate::Instance->AssignParentToStudent(Pat());
  app->Wait(4);

  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::parent->id, 201);
  EXPECT_EQ(UserManager::student->family_id, 11);
  auto parents = CurrentStateManager::GetJsonPropertyList<Json>("parentUserIds", "universal");
  ASSERT_EQ(parents.size(), 1);
  EXPECT_EQ(parents[0].Write(), R"({"FIRSTNAME":"Pat","LASTNAME":"Hill","USERID":201})");
  EXPECT_TRUE(StudentDAO::Instance->GetStudentFromId(105));
}

TEST_F(ParentSignUpTest, PupilWithoutAClassIsLinkedInsteadOfDuplicated) {
  SignIn({.id = 104, .username = "kim8", .first_name = "Kim", .api_token = "token-104"});
  ComeBackWith(newParent);
  EXPECT_TRUE(registeredChildren.empty());
  EXPECT_EQ(UserManager::student->id, 104);
  EXPECT_EQ(UserManager::student->family_id, 11);
}

TEST_F(ParentSignUpTest, EveryFailureShowsAMessage) {
  enum Message { Nothing, Error, Question };
  struct Case {
    std::string what, query, badAnswer;
    bool doesRegistrationFail;
    Message message;
  };
  const std::vector<Case> cases = {
      {"the web page failed", "error=1", "", false, Error},
      {"the token is missing", "error=0&user_id=201&auth=signup", "", false, Error},
      {"the account was created in another way", "error=0&user_id=201&auth=signup&linking=1", "", false, Question},
      {"the token is wrong", "error=0&user_id=201&api_token=wrong&auth=signup", "", false, Error},
      {"the backend's answer is broken", newParent, "no JSON", false, Error},
      {"the child can't be registered", newParent, "", true, Error},
      {"the parent already had an account", "error=0&user_id=202&api_token=token-202&auth=login", "", false, Question},
      {"the outcome is unknown", "error=0&user_id=201&api_token=token-201&auth=odd", "", false, Nothing}};
  for (const auto& [what, query, badAnswer, doesRegistrationFail, message] : cases) {
    SCOPED_TRACE(what);
    registrationFails = doesRegistrationFail;
    if (!badAnswer.empty())
      backend->server.AnswerNext("POST", "/api/authenticateparent", {.status = 200, .body = badAnswer});
    ComeBackWith(query);
    EXPECT_EQ(ErrorIsShown(), message == Error);
    EXPECT_EQ(QuestionIsShown(), message == Question);
    EXPECT_EQ(Scenes::Active(), "Login");
    EXPECT_FALSE(LoadingIndicator::Instance->IsShowing());
    EXPECT_FALSE(ProcessDeepLinkManager::IsLinkPending());  // or the link would be processed again each time
    AppDelegate::Instance->okPopup->ClosePopup();
    AppDelegate::Instance->yesOrNoPopup->ClosePopup();
  }
}

TEST_F(ParentSignUpTest, SecondAttemptRegistersTheChild) {
  registrationFails = true;
  ComeBackWith(newParent);
  AppDelegate::Instance->okPopup->ClosePopup();

  registrationFails = false;
  ComeBackWith("error=0&user_id=201&api_token=token-201&auth=login");  // the parent's account exists by now
  EXPECT_FALSE(QuestionIsShown());
  EXPECT_EQ(registeredChildren.size(), 2);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

// It's easy to press the button on the web page twice, and each time, it opens the app with a link.
TEST_F(ParentSignUpTest, SecondLinkDoesntInterruptTheRegistration) {
  SignIn({.username = "Guest", .first_name = "Ann", .api_token = " "}, "signup");
  AppDelegate::Instance->ssoRequestType = "signup";
  for (int press = 0; press < 2; ++press) {
    app->MoveToBackground();
    app->MoveToForeground("app://parentssologin?" + newParent);
  }
  app->Wait(5);
  EXPECT_EQ(registeredChildren.size(), 1);
  EXPECT_TRUE(UserManager::student) << "the child was registered without their work";
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

// A school pupil may be signed out automatically before the backend has answered.
TEST_F(ParentSignUpTest, NobodyIsRegisteredIfTheChildHasSignedOut) {
  SignIn({.id = 104, .username = "kim8", .first_name = "Kim", .api_token = "token-104", .class_id = 41});
  AppDelegate::Instance->ssoRequestType = "signup";
  app->MoveToForeground("app://parentssologin?" + newParent);
  AppDelegate::Instance->NullCurrentUser();
  app->Wait(5);
  EXPECT_TRUE(registeredChildren.empty());
}

TEST_F(ParentSignUpTest, ParentWithAnAccountIsPassedOnToTheLogin) {
  ComeBackWith("error=0&user_id=201&api_token=token-201&auth=login");
  app->Tap("yesButton");  // the parent wants to log in instead
  app->Wait(4);
  EXPECT_EQ(Scenes::Active(), "Login");
  // The login scene signs in the parent of this link.
  EXPECT_EQ(SceneParameters::navigatingFrom, "DeepLink");
  EXPECT_EQ(ProcessDeepLinkManager::GetParameter("api_token"), "token-201");
}

// --- Nothing personal in the log

class LogTest : public FlowTest {
 protected:
  LogTest() : FlowTest({.development = true}) {}
};

TEST_F(LogTest, ContainsNoNamesOrTokens) {
  Student sam = Sam();
  SignIn(sam);
  StudentDAO::Instance->InsertOrUpdateStudent(sam, true);
  app->MoveToForeground("app://switchapp?username=sam7&api_token=token-101&state=STATE9#token-101");
  app->Wait(4);
  GoTo("MainMenu");
  SignIn(Sam());
  Stage::Scene().GetInSubtree<MainMenuNavigation>()->SwitchApp("english");
  app->MoveToBackground();

  EXPECT_GT(app->log.size(), 5);
  for (const std::string& line : app->log) {
    for (const char* secret : {"sam7", "Sam", "token-101", "STATE9", "101"})
      EXPECT_FALSE(line.contains(secret)) << line;
  }
}
