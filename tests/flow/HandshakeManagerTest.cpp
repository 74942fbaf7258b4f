#include "FlowTest.h"
#include "core/Deployment.h"
#include "data/QuestionDAO.h"
#include "engine/scenes/HostPage.h"
#include "flow/session/HandshakeManager.h"
#include "support/Finish.h"
#include "support/backend/TestBackend.h"

class HandshakeManagerTest : public FlowTest {
 protected:
  HandshakeManagerTest() {
    SceneParameters::loader = [this](const std::string& name) {
      scene = name;
      SceneParameters::sceneLoading = false;
    };
    if (!HandshakeManager::Instance) InstantiateLasting({"flow/HandshakeManager"});
    bridge = HandshakeManager::Instance;
    Deployment::Get().embeddingPages = {school};
    HostPage::Use(&page);
  }
  ~HandshakeManagerTest() {
    HostPage::Use(nullptr);
    Deployment::Get().embeddingPages.clear();
  }

  void SendFromPage(const std::string& text, const std::string& origin = school) {
    page.sent.push_back({origin, text});
    app->Frame();
  }
  // Returns true if the app has gone on to its own login since the last call.
  bool TakeLoginAttempt() { return std::exchange(bridge->loginAttempted, false); }

  static constexpr char school[] = "https://school.example";
  HostPage::FakePage page = {.origin = school};
  Ref<HandshakeManager> bridge;
  std::string scene;
};

TEST_F(HandshakeManagerTest, OnlyWaitsForAllowedPages) {
  // The app isn't embedded in a page.
  HostPage::Use(nullptr);
  bridge->AttemptHandshake();
  EXPECT_TRUE(TakeLoginAttempt());

  // The page isn't allowed.
  HostPage::Use(&page);
  Deployment::Get().embeddingPages.clear();
  bridge->AttemptHandshake();
  EXPECT_TRUE(TakeLoginAttempt());
  EXPECT_TRUE(page.received.empty());

  // The page is allowed, but doesn't answer within five seconds.
  Deployment::Get().embeddingPages = {school};
  bridge->AttemptHandshake();
  EXPECT_THAT(page.received, testing::ElementsAre(R"({"call":"Ready","data":{"productId":1}})"));
  app->Wait(4.9);
  EXPECT_FALSE(bridge->loginAttempted);
  app->Wait(0.2);
  EXPECT_TRUE(TakeLoginAttempt());

  // The page answers.
  bridge->AttemptHandshake();
  SendFromPage(R"({"call":"ClassCode"})");
  EXPECT_EQ(ProcessDeepLinkManager::route, "classcode");
  EXPECT_EQ(scene, "Login");
  bridge->loginAttempted = false;
  app->Wait(6);
  EXPECT_FALSE(bridge->loginAttempted);
}

TEST_F(HandshakeManagerTest, IgnoresOtherPagesAndInvalidMessages) {
  for (const char* origin : {"https://stranger.example", "https://school.example.stranger.example", "null", ""}) {
    SendFromPage(R"({"call":"ClassCode"})", origin);
    EXPECT_FALSE(bridge->receivedFunctionCallFromWeb) << origin;
  }

  SignIn(Sam());
  for (const char* text : {"", "[]", "7", R"({"call":"Destroy"})", R"({"call":"WebLogin","data":{"userType":"x"}})",
                           R"({"call":"SwitchUser","data":[1]})"}) {
    SendFromPage(text);
    EXPECT_FALSE(bridge->receivedFunctionCallFromWeb) << text;
    EXPECT_TRUE(UserManager::student) << text;
    EXPECT_FALSE(LoadingIndicator::Instance->container->ActiveSelf()) << text;
  }
  app->ExpectError("userType is not a whole number");
  app->ExpectError("not an object");
}

TEST_F(HandshakeManagerTest, OtherPagesGetNoTokens) {
  page.origin = "https://stranger.example";
  bridge->SwitchAppWrapper("sam7", "token-101", "", "student", "english");
  EXPECT_TRUE(page.received.empty());
}

// The user type is 4 for a child, who signs in through the backend, and 5 for a parent.
TEST_F(HandshakeManagerTest, SignsInThroughTheBackendOrByLink) {
  TestBackend backend;
  Platform::OverrideReachability(Platform::Reachability::Lan);
  Finish(NetworkManager::Instance->CheckInternetConnection(true));
  // The local services don't support login tokens.
  backend.server.AnswerNext("POST", "/api/authenticatestudent", {.body = R"({"data":{"authenticated":true,
      "student":{"id":101,"username":"sam7","first_name":"Sam","api_token":"token-101"}}})"});
  Finish(bridge->WebLogin(R"({"username":"sam7","loginToken":"login-101","userType":4})"));
  EXPECT_EQ(scene, "MainMenu");
  EXPECT_EQ(backend.ReceivedBodies("authenticatestudent").at(0).Get("login_token", ""), "login-101");
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(StoredSettings::GetNumber("lastLoggedInUserID"), 101);

  AppDelegate::Instance->NullCurrentUser();
  StoredSettings::DeleteAll();
  scene = "";
  Finish(bridge->WebLogin(R"({"username":"sam7","apiToken":"token-9","userType":4})"));
  EXPECT_NE(scene, "MainMenu") << "the token is wrong";
  EXPECT_FALSE(UserManager::student);
  app->Wait(4);
  EXPECT_TRUE(LoadingIndicator::IsHidden()) << "nobody can use the login form";

  Finish(bridge->WebLogin(R"({"username":"201","apiToken":"a&b=c","userType":5})"));
  EXPECT_EQ(ProcessDeepLinkManager::route, "parentssologin");
  EXPECT_EQ(ProcessDeepLinkManager::GetParameter("user_id"), "201");
  EXPECT_EQ(ProcessDeepLinkManager::GetParameter("api_token"), "a&b=c");
}

// A teacher taps the wrong child on the school's page, and then the right one.
TEST_F(HandshakeManagerTest, LateReplyDoesntReplaceTheChildWhoWasChosenLast) {
  TestBackend backend;
  Platform::OverrideReachability(Platform::Reachability::Lan);
  Finish(NetworkManager::Instance->CheckInternetConnection(true));
  const std::string sam = R"({"data":{"authenticated":true,"student":{"id":101,"username":"sam7"}}})";
  backend.server.AnswerNext("POST", "/api/authenticatestudent", {.body = sam, .delay = 0.3});
  const std::string samsData = R"({"username":"sam7","apiToken":"token-101","userType":4})";
  const std::string kimsData = R"({"username":"kim8","apiToken":"token-104","userType":4})";
  const Task<void> samsLogin = bridge->WebLogin(samsData);
  Finish(bridge->WebLogin(kimsData));
  Finish(samsLogin);
  EXPECT_EQ(UserManager::student->username, "kim8");

  // Each switch first saves Kim's work, and the first save takes longer.
  backend.server.AnswerNext("POST", "/api/updatestudent", {.body = R"({"error":false})", .delay = 0.3});
  const Task<void> switchToSam = bridge->SwitchUser(samsData);
  Finish(bridge->SwitchUser(kimsData));
  Finish(switchToSam);
  EXPECT_EQ(UserManager::student->username, "kim8");
}

// Some flavours of the app switch to the product that the page names, so a wrong number must have no effect.
TEST_F(HandshakeManagerTest, PlaysThePagesQuestionsEvenIfItNamesAnUnknownProduct) {
  auto database = std::make_shared<Database>(folder.path / "questions.db");
  QuestionDAO::Instance->database = database;
  database->CreateTable<Question>();
  for (int number = 1; number <= 23; ++number) {
    database->Insert(
        Question{.id = 5001000 + number, .concept_id = 5001, .question_number = number, .question = "cat"});
  }

  BuildSettings::Instance->productId = Constants::SPELL;
  SendFromPage(R"({"call":"ReceiveConceptData","data":{"conceptId":5001,"productId":7}})");
  EXPECT_EQ(BuildSettings::Instance->productId, Constants::SPELL);
  EXPECT_EQ(bridge->questionList.size(), 5u);  // a quarter of the concept's questions

  Finish(bridge->ReceiveQuestionData(R"({"questionIDs":[5001002,5001004],"autoLoadNextScene":true,"productId":-1})"));
  EXPECT_EQ(BuildSettings::Instance->productId, Constants::SPELL);
  EXPECT_EQ(scene, "Questions");
  EXPECT_EQ(SceneParameters::questions.size(), 2u);
}
