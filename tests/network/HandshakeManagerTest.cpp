#include <gmock/gmock.h>

#include "NetworkTest.h"
#include "data/QuestionDAO.h"
#include "engine/objects/Stage.h"
#include "flow/session/HandshakeManager.h"
#include "network/NetworkConnections.h"
#include "state/SceneParameters.h"

class HandshakeManagerTest : public NetworkTest {
 protected:
  HandshakeManagerTest() {
    HigherServices::DetermineLoginState = [this](bool useLink) {
      decisions.push_back(useLink);
      return Task<void>();
    };
    HigherServices::ProcessLink = [this](const std::string& address) { link = address; };
    SceneParameters::loader = [this](const std::string& name) {
      scene = name;
      SceneParameters::sceneLoading = false;
    };
    bridge = InstantiateLasting({"flow/HandshakeManager"})->Get<HandshakeManager>();
  }
  ~HandshakeManagerTest() {
    HigherServices::DetermineLoginState = [](bool) { return Task<void>(); };
    HigherServices::ProcessLink = [](const std::string&) {};
    SceneParameters::loader = {};
  }

  Ref<HandshakeManager> bridge;
  std::vector<bool> decisions;
  std::string link, scene;
};

TEST_F(HandshakeManagerTest, WithoutAPageTheUsualSignInFollowsAfterFiveSeconds) {
  bridge->AttemptHandshake();
  app->Wait(4.9);
  EXPECT_TRUE(decisions.empty());
  app->Wait(0.2);
  EXPECT_EQ(decisions, std::vector{false});

  bridge->AttemptHandshake();
  bridge->ClassCode();
  app->Wait(6);
  EXPECT_EQ(decisions, (std::vector{false, true}));
  EXPECT_EQ(link, "classcode");
}

TEST_F(HandshakeManagerTest, SignsInThroughTheBackendOrALink) {
  // The local services know no login tokens.
  backend->server.AnswerNext("POST", "/api/authenticatestudent", {.body = R"({"data":{"authenticated":true,
      "student":{"id":101,"username":"sam7","first_name":"Sam","api_token":"token-101"}}})"});
  Finish(bridge->WebLogin(R"({"username":"sam7","loginToken":"login-101","userType":4})"));
  EXPECT_EQ(scene, "MainMenu");
  EXPECT_EQ(backend->Received("authenticatestudent").at(0).Get("login_token", ""), "login-101");
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(StoredSettings::GetNumber("lastLoggedInUserID"), 101);

  Finish(bridge->WebLogin(R"({"username":"201","apiToken":"a&b=c","userType":5})"));
  EXPECT_EQ(link, "parentssologin?user_id=201&api_token=a%26b%3Dc&auth=login");

  scene = "";
  StoredSettings::DeleteAll();
  Finish(bridge->WebLogin(R"({"username":"sam7","apiToken":"token-9","userType":4})"));
  EXPECT_EQ(scene, "");
  EXPECT_EQ(decisions, (std::vector{true, false}));
  EXPECT_FALSE(StoredSettings::Has("loginState"));
}

TEST_F(HandshakeManagerTest, PlaysWhatThePageHandsOverButTakesNoUnknownProduct) {
  auto database = std::make_shared<Database>(folder.path / "questions.db");
  auto content = SceneObject::Create("Content", &Stage::Scene())->Add<QuestionDAO>();
  content->database = database;
  database->CreateTable<Question>();
  for (int number = 1; number <= 23; ++number) {
    database->Insert(
        Question{.id = 5001000 + number, .concept_id = 5001, .question_number = number, .question = "cat"});
  }
  BuildSettings::Instance->productId = 4;
  Finish(bridge->ReceiveConceptData(R"({"conceptId":5001,"productId":7})"));
  EXPECT_EQ(BuildSettings::Instance->productId, 4);
  EXPECT_EQ(bridge->questionList.size(), 5u);  // a quarter

  Finish(bridge->ReceiveQuestionData(R"({"questionIDs":[5001002,5001004],"autoLoadNextScene":true,"productId":-1})"));
  EXPECT_EQ(scene, "Questions");
  EXPECT_EQ(SceneParameters::questions.size(), 2u);
}
