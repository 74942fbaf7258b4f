#include "../network/NetworkTest.h"
#include "data/QuestionDAO.h"
#include "flow/overlays/LoadingIndicator.h"
#include "settings/UpdateDatabase.h"

class UpdateDatabaseTest : public NetworkTest {
 protected:
  static constexpr char oneOfEachKind[] = R"({"error":false,"message":"","data":{
    "concepts":[{"id":7,"title":"Adding","type_id":1,"explanation":"long","audio":"clip"}],
    "questions":[{"id":7001,"concept_id":7,"question_number":1,"question":"1 + 1 ="}],
    "ares":[{"id":3,"code":"A1","updated_at":"2026-01-01 10:00:00"}]}})";
  std::shared_ptr<Database> content;
  Ref<UpdateDatabase> update;

  UpdateDatabaseTest() {
    InstantiateLasting({"flow/LoadingIndicator"});
    content = std::make_shared<Database>(folder.path / "content.db");
    auto object = SceneObject::Create("content", &Stage::Scene());
    object->Add<QuestionDAO>()->database = content;
    content->CreateTable<Question>();
    content->CreateTable<Concept>();
    content->CreateTable<ConceptToCountry>();
    content->CreateTable<Country>();
    content->CreateTable<ARE>();
    content->CreateTable<AREToConcept>();
    content->CreateTable<AREToCountry>();
    content->Insert(Country{.id = 1, .country_code = "eng"});
    update = object->Add<UpdateDatabase>();
    update->okPopup = Instantiate<OkPopup>({"ui/OkPopup"}, &Stage::Scene());
    update->okPopup->object->SetActive(false);
  }
  ~UpdateDatabaseTest() { content.reset(); }

  void UpdateWithReply(const std::string& body) {
    backend->server.AnswerNext("POST", "/api/checkdatabase", {.body = body});
    Update();
  }
  void Update() {
    Finish(update->UpdateQuestionsAndConcepts(/*showPopupOnComplete=*/true));
    app->Wait(5);
    EXPECT_FALSE(LoadingIndicator::Instance->IsShowing());
  }
  bool SaysSuccess() { return update->okPopup->object->IsActive(); }
  static std::string LastCheck() { return StoredSettings::GetText("lastQuestionDatabaseCheck"); }
  template <class Row>
  size_t Count() {
    return content->Rows<Row>().size();
  }
};

TEST_F(UpdateDatabaseTest, StoresChangedContent) {
  UpdateWithReply(oneOfEachKind);
  EXPECT_EQ(Count<Question>(), 1u);
  EXPECT_EQ(Count<ARE>(), 1u);
  EXPECT_EQ(content->Rows<Concept>().at(0).explanation, "") << "the app doesn't use this long text";
  EXPECT_EQ(LastCheck(), "2026-01-05 09:00:00") << "now, by the device's clock";
  EXPECT_TRUE(SaysSuccess());
}

TEST_F(UpdateDatabaseTest, FailedUpdateStoresNothingAndCanBeRetried) {
  UpdateWithReply(R"({"error":true,"message":"busy","data":null})");
  UpdateWithReply(R"({"error":false,"message":"","data":null})");
  UpdateWithReply("<html>Welcome to our hotel</html>");
  content->Execute("DROP TABLE ARE");  // so that the second half can't be written
  UpdateWithReply(oneOfEachKind);
  EXPECT_EQ(Count<Question>(), 0u);
  EXPECT_EQ(LastCheck(), "") << "or the next request would skip these changes";
  EXPECT_FALSE(SaysSuccess());
}

TEST_F(UpdateDatabaseTest, RequestsNothingForAGuest) {
  UserManager::student->api_token = " ";  // a guest
  Update();
  EXPECT_TRUE(backend->ReceivedBodies("checkdatabase").empty());
}
