// A signed-in child on their own device, on Tuesday 10 March 2026 at 15:00.
#pragma once

#include <gmock/gmock.h>

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "data/QuestionDAO.h"
#include "data/StudentDAO.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/CatalogueIndex.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Log.h"
#include "state/FeatureFlags.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateChecker.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "state/progress/WorkRecordManager.h"
#include "support/Finish.h"
#include "support/TemporaryFolder.h"

// A service call that only completes when the test provides the answer.
template <class T>
Task<T> WaitFor(Answer<T> answer) {
  co_return co_await answer;
}

class StateFixture : public testing::Test {
 protected:
  using State = CurrentStateManager;
  TemporaryFolder folder;

  StateFixture() {
    Deployment::Get().encryptionKey = "0123456789abcdef0123456789abcdef";
    Deployment::Get().encryptionIV = "fedcba9876543210";
    DataFolder::Use(folder.path);
    StoredSettings::Load();
    *BuildSettings::Instance = {};
    BuildSettings::Instance->logCurrentState = false;
    Clock::SetUtc(MakeDateTime(2026, 3, 10, 15));
    PackTuningDocuments({"MarkingParametersMaths"});  // 0, 1, 2 and 3 mistakes count as -1, 1, 2 and 3
    SceneParameters::LoadScene("");
    SceneParameters::mainMenuMessageType = SceneParameters::mainMenuMessage = "";
    SignIn({.id = 7, .username = "mia", .first_name = "Mia", .api_token = "token"});
  }

  ~StateFixture() {
    PackTuningDocuments({});
    FeatureFlags::SetStreakSaverEnabled(false);
    State::NullCurrentState();
    UserManager::NullParentAndStudent(true);
    Stage::Clear();
    DataFolder::Use({});
    StoredSettings::Load();
    Clock::Reset();
    *BuildSettings::Instance = {};
  }

  void SignIn(Student student) { Finish(UserManager::InitialiseParentAndStudent({}, student)); }
  void SetProduct(int id) { BuildSettings::Instance->productId = id; }
  void PassDays(int days) { Clock::Skip(std::chrono::days(days)); }
  // Merges the server's copy of a child's document into the device's copy, and returns true if that may have changed
  // it.
  static bool Merge(const Json& deviceCopy, const Json& serverCopy) {
    return CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(deviceCopy, serverCopy).second;
  }

  // Packages only these tuning documents, as they are shipped.
  void PackTuningDocuments(const std::vector<std::string>& names) {
    auto packaged = folder.path / "packaged";
    std::vector<CatalogueEntry> entries;
    for (auto& name : names) {
      EXPECT_TRUE(Files::Write(packaged / name, *Files::Read("content/tuning/" + name + ".json")));
      entries.push_back({.kind = "text", .key = name, .file = name, .name = name});
    }
    EXPECT_TRUE(Files::Write(packaged / CatalogueIndex::fileName, CatalogueIndex::Write(entries)));
    EXPECT_TRUE(Assets::Open(packaged));
  }

  // Creates the concepts 12, 13 and 14 for ages 6.5, 6.75 and 7, with 20 questions each, and a database for the
  // children.
  void OpenDatabases() {
    auto object = SceneObject::Create("Databases", &Stage::Scene());
    object->Add<StudentDAO>()->database = std::make_shared<Database>(folder.path / "users.db");
    StudentDAO::Instance->database->CreateTable<Student>();

    const auto content = std::make_shared<Database>(folder.path / "content.db");
    object->Add<QuestionDAO>()->database = content;
    content->CreateTable<Question>();
    content->CreateTable<Concept>();
    content->CreateTable<Country>();
    content->CreateTable<ConceptToCountry>();
    content->CreateTable<AddedExtra>();
    content->Insert(Country{.id = 1, .country_code = "eng"});
    for (int i = 0; i < 3; ++i) {
      Concept topic{.id = 12 + i, .kelvra_age = Decimal(6.5) + Decimal(i) / 4, .title = "Adding", .type_id = 1};
      content->Insert(topic);
      content->Insert(ConceptToCountry{.country_id = 1, .concept_id = topic.id});
      for (int number = 1; number <= 20; ++number) content->Insert(QuestionOf(topic.id, number));
    }
  }

  static Question QuestionOf(int topic, int number) {
    return {.id = topic * 1000 + number, .concept_id = topic, .question_number = number, .question = "1 + 1 ="};
  }
  // Returns one response per grade, for the questions from `firstNumber` on. A grade is the number of wrong tries.
  static std::vector<QuestionResponse> Answers(const std::vector<int>& grades, int topic = 12, int firstNumber = 1,
                                               int seconds = 25) {
    std::vector<QuestionResponse> responses;
    for (int grade : grades) {
      QuestionResponse response;
      response.question = QuestionOf(topic, firstNumber++);
      response.grade = grade;
      response.timeTaken = seconds;
      responses.push_back(response);
    }
    return responses;
  }

  // Records an exercise as a results screen does. By default, there's a star for each right answer.
  static void Record(const std::string& exercise, const std::vector<QuestionResponse>& responses,
                     std::optional<int> stars = {}, int topic = 12) {
    std::vector<Question> right;
    for (auto& response : responses) {
      if (response.grade == 0 && response.question) right.push_back(*response.question);
    }
    const int earnedStars = stars.value_or(int(right.size()));
    SceneParameters::exercise = ExerciseKind::Called(exercise);
    Finish(WorkRecordManager::RecordExerciseInWorkRecords(SceneParameters::exercise, earnedStars, responses, right,
                                                          topic));
  }
  // Records a new exercise, not another attempt at the last one.
  static void RecordNew(const std::string& exercise, const std::vector<QuestionResponse>& responses,
                        std::optional<int> stars = {}, int topic = 12) {
    SceneParameters::exerciseTimestamp = -1;
    Record(exercise, responses, stars, topic);
  }

  static std::vector<Json> Work() { return State::GetJsonPropertyList<Json>("workDuringWeek", productSection); }
  static int Number(const char* property, StateSection section = productSection) {
    return State::GetJsonProperty(property, section, 0);
  }
  static Json Parse(std::string text) {
    std::ranges::replace(text, '\'', '"');
    return Json::Parse(text);
  }
};
