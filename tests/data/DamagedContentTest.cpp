#include "../engine/values/CollectedLog.h"
#include "DatabasesAtStart.h"

TEST_F(DatabasesAtStart, DamagedContentIsReplaced) {
  PackageVersion("7.8.0");
  StartApp();
  CloseApp();
  constexpr size_t afterFirstPage = 5000;  // SQLite itself only notices damage to the first page
  Damage("questionsMaths.db", afterFirstPage);
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.8.0");
}

TEST_F(DatabasesAtStart, ContentWithoutQuestionsIsInstalledAgain) {
  PackageVersion("7.8.0");
  StartApp();
  CloseApp();
  std::filesystem::resize_file(data / "questionsMaths.db", 0);
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.8.0");
  EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::None);
}

// A child may receive a word list while there's no space for the packaged questions.
TEST_F(DatabasesAtStart, ContentWithNothingButAWordListIsInstalledAgain) {
  PackageVersion("7.8.0");
  StartApp();
  Questions().TruncateQuestionsAndConcepts();
  StoreWordList();
  CloseApp();
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.8.0");
  EXPECT_EQ(Now(Questions().GetQuestionsFromConceptId(700)).size(), 1u);
}

TEST_F(DatabasesAtStart, DamageToOneWordListDoesNotLoseTheOthers) {
  PackageVersion("7.8.0");
  StartApp();
  constexpr size_t pageSize = 4096;
  const std::string restOfPage(3000, 'y');  // each list fills a page
  for (int id : {700, 701, 702}) StoreWordList(id, std::to_string(id) + restOfPage);
  CloseApp();

  const size_t secondList = Files::Read(data / "questionsMaths.db")->find("701" + restOfPage);
  Damage("questionsMaths.db", secondList / pageSize * pageSize, pageSize);
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.8.0");
  for (int id : {700, 702}) EXPECT_EQ(Now(Questions().GetQuestionsFromConceptId(id)).size(), 1u) << id;
}

TEST_F(DatabasesAtStart, DamagedIndexOfWordsDoesNotLoseTheirLists) {
  PackageVersion("7.8.0");
  StartApp();
  StoreWordList();
  CloseApp();

  DamageFirstPageOf("Question_concept_id");
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.8.0");
  EXPECT_EQ(Now(Questions().GetQuestionsFromConceptId(700)).size(), 1u);
}

// SQLite doesn't call these files damaged, but they would never open again.
TEST_F(DatabasesAtStart, ContentThatWillNeverOpenIsReplaced) {
  for (const bool isJournalBlocked : {false, true}) {
    SCOPED_TRACE(isJournalBlocked);
    PackageVersion("7.8.0");
    StartApp();
    CloseApp();
    constexpr size_t schemaFormat = 44;  // in the file's header
    if (isJournalBlocked) std::filesystem::create_directories(data / "questionsMaths.db-journal");
    else Damage("questionsMaths.db", schemaFormat, 4);

    StartApp();
    EXPECT_EQ(ContentVersion(), "7.8.0");
    EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::None);
    CloseApp();
  }
}

TEST_F(DatabasesAtStart, PackagedQuestionsAreUsedWhileThereIsNoSpaceToInstallThem) {
  struct Case {
    const char* state;
    std::function<void()> prepare;
  };
  const std::vector<Case> cases{
      {"first launch", [] {}},
      {"damaged questions",
       [this] {
         StartApp();
         CloseApp();
         DamageFirstPageOf("Question");
       }},
      {"nothing but a word list",
       [this] {
         StartApp();
         Questions().TruncateQuestionsAndConcepts();
         StoreWordList();
         CloseApp();
       }},
  };
  PackageVersion("7.8.0");
  for (const Case& each : cases) {
    SCOPED_TRACE(each.state);
    each.prepare();
    {
      CollectedLog log;
      FullDisk disk(0);
      StartApp();
    }
    EXPECT_EQ(ContentVersion(), "7.8.0");
    EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::CannotStore);

    CloseApp();
    StartApp();
    EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::None);
    CloseApp();
  }
}

TEST_F(DatabasesAtStart, NothingWaitsForContentThatCannotBeOpened) {
  std::filesystem::create_directories(data / "questionsMaths.db");
  CollectedLog log;
  StartApp();
  EXPECT_TRUE(Questions().GetMaximumAndMinimumKelvraAges().IsDone());
}

namespace {

class DamagedContent : public DataFixture {
 protected:
  const std::string name = "questionsMaths.db";
  const std::string restOfPage = std::string(3000, 'y');  // each row fills a page

  DamagedContent() {
    std::filesystem::create_directories(packaged);
    Database content(packaged / name);
    content.CreateTable<Question>();
    for (int id : {1, 2, 3})
      content.Insert(Question{.id = id, .question = "question " + std::to_string(id) + restOfPage});
    Package({{.kind = "data", .key = name, .file = name, .name = name}});
  }
  // Overwrites the page of the row that contains this text.
  void DamagePageOf(const std::string& text) {
    constexpr size_t pageSize = 4096;
    std::string content = Files::Read(data / name).value();
    const size_t position = content.find(text + restOfPage);
    ASSERT_NE(position, content.npos);
    content.replace(position / pageSize * pageSize, pageSize, pageSize, 'x');
    ASSERT_TRUE(Files::Write(data / name, content));
  }
};

}  // namespace

TEST_F(DamagedContent, ReplacingItOnlyLosesTheAssignmentsAndWordListsInDamagedPages) {
  StartApp();
  for (int id : {1, 2, 3}) {
    const std::string text = std::to_string(id) + restOfPage;
    Questions().InsertAssignments({{.id = id, .concept_id = id, .updated_at = "assignment " + text}});
    Questions().InsertOrUpdateQuestionsAndConcepts(
        {{.id = 100 + id, .concept_id = id, .question_number = 1, .question = "receive"}},
        {{.id = id, .type_id = Constants::Custom, .description = "list " + text}});
  }
  CloseApp();
  DamagePageOf("assignment 2");
  DamagePageOf("list 2");

  StartApp();
  EXPECT_TRUE(Now(Questions().GetQuestionFromId(2))) << "the packaged content must be installed again";
  for (int id : {1, 3}) {
    EXPECT_EQ(Questions().GetAssignmentsFromIds({id}).size(), 1u) << id;
    EXPECT_TRUE(Now(Questions().GetConceptFromId(id))) << id;
    EXPECT_EQ(Now(Questions().GetQuestionsFromConceptId(id)).size(), 1u) << id;
  }
}

TEST_F(DamagedContent, IsUsedUntilItCanBeReplaced) {
  StartApp();
  CloseApp();
  DamagePageOf("question 2");
  const std::filesystem::path package = packaged / name;
  std::filesystem::rename(package, package.string() + ".unreadable");
  {
    CollectedLog log;
    StartApp();
  }
  EXPECT_TRUE(Now(Questions().GetQuestionFromId(1)));
  EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::CannotStore);

  CloseApp();
  std::filesystem::rename(package.string() + ".unreadable", package);
  StartApp();
  EXPECT_TRUE(Now(Questions().GetQuestionFromId(2)));
}

TEST_F(DamagedContent, KeepsItsAssignmentsInUseWhileTheDiskIsFull) {
  StartApp();
  Questions().InsertAssignments({{.id = 9, .concept_id = 1, .user_id = 5}});
  CloseApp();
  DamagePageOf("question 2");
  {
    CollectedLog log;
    FullDisk disk(0);
    StartApp();
  }
  EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::CannotStore);
  EXPECT_TRUE(Now(Questions().GetQuestionFromId(1)));
  EXPECT_EQ(Questions().GetAssignmentsFromIds({9}).size(), 1u);
}
