#include <signal.h>
#include <sys/resource.h>

#include <fstream>

#include "../engine/values/CollectedLog.h"
#include "DataFixture.h"
#include "data/DatabaseManager.h"
#include "data/EncryptionManager.h"
#include "engine/storage/Rows.h"

namespace {

class DatabasesAtStart : public DataFixture {
 protected:
  // Packages questions whose text begins with this version.
  void PackageVersion(const std::string& version) {
    const std::string name = "questionsMaths.db";
    std::filesystem::create_directories(packaged);
    std::filesystem::remove(packaged / name);
    Database content(packaged / name);
    content.CreateTable<Question>();
    std::vector<Question> questions;
    for (int i = 1; i <= 300; i++) questions.push_back({.id = i, .question = version + std::string(50, '.')});
    content.InsertAll(questions);
    BuildSettings::Instance->appVersionMaths = version;
    Package({{.kind = "data", .key = name, .file = name, .name = name}});
  }
  std::string ContentVersion() {
    const auto question = Now(Questions().GetQuestionFromId(1));
    if (!question) return "";
    const std::string text = question->question;
    return text.substr(0, text.find(".."));
  }
  void SaveChild(int id, const std::string& name, const std::string& json = R"({"universal":{}})") {
    Student student{.id = id, .username = name, .api_token = "token", .json = json};
    Students().InsertOrUpdateStudent(student, false);
    ASSERT_TRUE(Students().progressSavedOnDevice);
  }
  // Overwrites part of the file, by default up to its end.
  void Damage(const std::string& name, size_t start, size_t maxLength = std::string::npos) {
    const size_t lengthToEnd = std::filesystem::file_size(data / name) - start;
    std::fstream file(data / name, std::ios::in | std::ios::out | std::ios::binary);
    file.seekp(start);
    file << std::string(std::min(maxLength, lengthToEnd), 'x');
  }
};

// While this object exists, no file can grow beyond `room` bytes.
class FullDisk {
 public:
  explicit FullDisk(rlim_t room) : signalBefore(signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{room, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  FullDisk(const FullDisk&) = delete;
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, signalBefore);
  }

 private:
  rlimit before;
  void (*signalBefore)(int);
};

}  // namespace

TEST_F(DatabasesAtStart, NewVersionReplacesTheContentButNotTheChildren) {
  PackageVersion("7.8.0");
  StartApp();
  ASSERT_EQ(ContentVersion(), "7.8.0") << "the database must be ready as soon as the manager is created";
  SaveChild(5, "annlee");
  Questions().InsertAssignments({{.id = 9, .concept_id = 1, .user_id = 5}});
  InstantiateLasting({"data/DatabaseManager"});
  EXPECT_TRUE(DatabaseManager::Instance && StudentDAO::Instance && QuestionDAO::Instance)
      << "a second manager destroys itself";

  CloseApp();
  StartApp();
  EXPECT_EQ(Questions().GetAssignmentsFromIds({9}).size(), 1u) << "the same version changes nothing";

  CloseApp();
  PackageVersion("7.9.0");
  ASSERT_TRUE(Files::Write(data / "questionsMaths.db-wal", "left by the old database"));
  StoredSettings::SetText("lastQuestionDatabaseCheck", "2026-03-10 09:00:00");
  StartApp();
  EXPECT_FALSE(StoredSettings::Has("lastQuestionDatabaseCheck")) << "downloaded changes must be requested again";
  EXPECT_EQ(ContentVersion(), "7.9.0");
  EXPECT_TRUE(Students().GetStudentFromId(5));
}

TEST_F(DatabasesAtStart, UpdateKeepsTheAssignmentsForOfflineUse) {
  PackageVersion("7.8.0");
  StartApp();
  Questions().InsertAssignments(
      {{.id = 8, .concept_id = 700, .user_id = 5}, {.id = 9, .concept_id = 1, .user_id = 5, .completed = 1}});
  Questions().InsertOrUpdateQuestionsAndConcepts(
      {{.id = 7001, .concept_id = 700, .question_number = 1, .question = "receive"}},
      {{.id = 700, .title = "Week 3", .type_id = Constants::Custom}});

  CloseApp();
  PackageVersion("7.9.0");
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.9.0");
  const auto kept = Questions().GetAssignmentsFromIds({8, 9});
  ASSERT_EQ(kept.size(), 2u);
  for (const AddedExtra& assignment : kept) EXPECT_EQ(assignment.completed, assignment.id == 9) << assignment.id;
  const auto lists = Now(Questions().GetAssignments(5, Constants::Custom));
  ASSERT_EQ(lists.size(), 1u) << "a teacher's own list isn't in the packaged content";
  EXPECT_EQ(lists[0].concept_->questions.size(), 1u);
}

TEST_F(DatabasesAtStart, NewQuestionsWithoutANewVersionKeepTheAssignments) {
  PackageVersion("7.8.0");
  StartApp();
  Questions().InsertAssignments({{.id = 9, .concept_id = 1, .user_id = 5, .completed = 1}});

  CloseApp();
  PackageVersion("mended");
  BuildSettings::Instance->appVersionMaths = "7.8.0";
  ASSERT_TRUE(Files::Write(data / "questionsMaths.db.outdated", ""));
  StartApp();
  EXPECT_EQ(ContentVersion(), "mended");
  EXPECT_EQ(Questions().GetAssignmentsFromIds({9}).size(), 1u);
  EXPECT_FALSE(Files::Exists(data / "questionsMaths.db.outdated")) << "the next start has nothing to do";
}

TEST_F(DatabasesAtStart, BrokenPackageKeepsTheOldContentAndIsRetried) {
  PackageVersion("7.8.0");
  StartApp();
  CloseApp();

  PackageVersion("7.9.0");
  const auto package = packaged / "questionsMaths.db";
  std::filesystem::resize_file(package, std::filesystem::file_size(package) / 2);
  {
    CollectedLog log;
    StartApp();
    EXPECT_EQ(log.errors.size(), 1u);
  }
  EXPECT_EQ(ContentVersion(), "7.8.0");
  SaveChild(5, "annlee");
  CloseApp();

  PackageVersion("7.9.0");
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.9.0");
}

TEST_F(DatabasesAtStart, DamagedDatabasesAreReplaced) {
  PackageVersion("7.8.0");
  StartApp();
  // Makes each child fill several pages, so that damage at the end only hits the last one.
  std::string large = R"({"universal":{"x":")" + std::string(20'000, 'y') + "\"}}";
  for (int id = 1; id <= 3; id++) SaveChild(id, "child" + std::to_string(id), large);
  CloseApp();

  Damage("questionsMaths.db", 5000);
  Damage("studentRecords.db", std::filesystem::file_size(data / "studentRecords.db") - 6000);
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.8.0");
  EXPECT_EQ(Students().GetStudentFromId(1)->username, "child1");
  EXPECT_TRUE(Students().GetStudentFromId(2));
  SaveChild(3, "child3");
  CloseApp();

  Damage("studentRecords.db", 0);
  StartApp();
  EXPECT_EQ(Students().GetStudentsCount(), 0);
  EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::UserDatabaseWasDamaged);
  SaveChild(1, "child1");
  EXPECT_TRUE(Files::Exists(data / "studentRecords.db.damaged"));
}

TEST_F(DatabasesAtStart, ChildrenInADamagedDatabaseAreRescuedOnceThereIsSpace) {
  StartApp();
  constexpr size_t pageSize = 4096;
  const std::string work(3000, 'y');  // one child fills a page
  for (int id = 1; id <= 7; id++) SaveChild(id, "child" + std::to_string(id), R"({"universal":{"x":")" + work + "\"}}");
  CloseApp();

  const size_t thirdChild = Files::Read(data / "studentRecords.db")->find(EncryptionManager::Encrypt("child3"));
  const size_t startOfPage = thirdChild / pageSize * pageSize;
  Damage("studentRecords.db", startOfPage, pageSize);
  for (rlim_t room : {0 * pageSize, 9 * pageSize}) {  // there's no space at all, then space for some of the children
    CollectedLog log;
    {
      FullDisk disk(room);
      StartApp();
    }
    EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::CannotStore) << room;
    CloseApp();
  }

  ASSERT_TRUE(Files::Write(data / "studentRecords.db-wal", "left by the damaged one"));
  StartApp();
  EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::UserDatabaseWasDamaged);
  for (int id : {1, 2, 4, 5, 6, 7}) {
    const auto child = Students().GetStudentFromId(id);
    ASSERT_TRUE(child) << id;
    EXPECT_TRUE(child->json.contains(work)) << id;
  }

  CloseApp();
  StartApp();
  EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::None);
  EXPECT_EQ(Students().GetStudentsCount(), 6);
}

TEST_F(DatabasesAtStart, FullDiskIsReportedEvenIfTheChildrenCanBeRead) {
  StartApp();
  SaveChild(5, "annlee");
  CloseApp();
  CollectedLog log;
  {
    FullDisk disk(0);
    StartApp();
  }
  EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::CannotStore);
  EXPECT_TRUE(Students().GetStudentFromId(5));
  SaveChild(5, "annlee");  // there's space again
}

TEST_F(DatabasesAtStart, NothingWaitsForContentThatCannotBeOpened) {
  std::filesystem::create_directories(data / "questionsMaths.db");
  CollectedLog log;
  StartApp();
  EXPECT_TRUE(Questions().GetMaximumAndMinimumKelvraAges().IsDone());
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

TEST_F(DatabasesAtStart, OlderUserDatabaseGetsItsMissingColumns) {
  std::filesystem::create_directories(data);
  {
    Database old(data / "studentRecords.db");
    old.Execute("CREATE TABLE Student (id integer primary key not null, username varchar not null, api_token varchar)");
    old.Execute("INSERT INTO Student VALUES (5, ?, 'plain')", EncryptionManager::Encrypt("annlee"));
  }
  StartApp();
  auto student = Students().GetStudentFromUsername("AnnLee");
  ASSERT_TRUE(student);
  EXPECT_EQ(student->api_token, "plain");
  EXPECT_EQ(student->first_name, std::nullopt);
  SaveChild(5, "annlee");
}

TEST_F(DatabasesAtStart, WithoutAPackageTheContentIsEmpty) {
  BuildSettings::Instance->productId = Constants::SPELL;
  StartApp();
  EXPECT_EQ(Now(Questions().GetQuestionsCount()), 0);
  EXPECT_TRUE(Files::Exists(data / "questionsSpell.db"));
  EXPECT_EQ(StoredSettings::GetText("databaseVersion"), BuildSettings::Instance->appVersionSpell);
}

TEST_F(DatabasesAtStart, FirstLaunchOnAndroidDeletesRestoredFiles) {
  StartApp();
  SaveChild(5, "annlee");
  CloseApp();
  Platform::ThisDevice().kind = Platform::Kind::Android;
  StartApp();
  EXPECT_EQ(Students().GetStudentsCount(), 1);

  CloseApp();
  StoredSettings::DeleteAll();  // as after a new installation
  StartApp();
  EXPECT_EQ(Students().GetStudentsCount(), 0);
}

TEST_F(DatabasesAtStart, TheShippedContentIsFound) {
  ASSERT_TRUE(Assets::Open("build/content"));
  Layouts::SetSourceFolder("src");
  struct Case {
    int product, concepts, questions;
    const char *youngest, *oldest;
  };
  for (auto [product, concepts, questions, youngest, oldest] :
       {Case{Constants::MATHS, 46, 920, "4.0", "13.0"}, Case{Constants::ENGLISH, 46, 920, "4.0", "13.0"},
        Case{Constants::TABLES, 12, 1440, "7.0", "8.1"}, Case{Constants::SPELL, 46, 920, "4.0", "13.0"}}) {
    BuildSettings::Instance->productId = product;
    StartApp();
    EXPECT_GE(Now(Questions().GetConceptsWithARECodes({"title"})).size(), size_t(concepts)) << product;
    EXPECT_GE(Now(Questions().GetQuestionsCount()), questions) << product;
    auto ages = Now(Questions().GetMaximumAndMinimumKelvraAges());
    EXPECT_EQ(ages->min, *Decimal::Parse(youngest)) << product;
    EXPECT_EQ(ages->max, *Decimal::Parse(oldest)) << product;
    CloseApp();
  }
}

// --- The file of the app's previous generation

namespace {

class OldAppFile : public DatabasesAtStart {
 protected:
  OldAppFile() { std::filesystem::create_directories(data); }

  // Writes the file with this document for child 5, encoded as in a web address.
  void Write(const std::string& lastLogin, const std::string& document) {
    std::filesystem::remove(data / "localData.vqz");
    Database file(data / "localData.vqz");
    file.Execute("CREATE TABLE userDefaults (id integer primary key, key varchar, value varchar)");
    file.Execute("INSERT INTO userDefaults VALUES (1, 'lastLoginUserType', ?)", lastLogin);
    const std::string emptyDocument = "%7B%7D";
    AddDocument(file, "studentRecords", emptyDocument);  // for English and spelling
    AddDocument(file, "studentRecords508", document);    // for maths and times tables
  }

 private:
  static void AddDocument(Database& file, const std::string& table, const std::string& document) {
    file.Execute("CREATE TABLE " + table + " (id integer primary key, userid integer, studentJSONData varchar)");
    file.Execute("INSERT INTO " + table + " VALUES (1, 5, ?)", document);
  }
};

}  // namespace

TEST_F(OldAppFile, LastSignInIsOnlyReadAtTheFirstLaunch) {
  for (auto& [stored, expected] : std::vector<std::pair<std::string, std::string>>{
           {"teacher", "unset"}, {"parent", "parent"}, {"student", "student"}}) {
    StoredSettings::DeleteAll();
    StoredSettings::SetText("lastLoginType", "unset");
    Write(stored, "");
    StartApp();
    EXPECT_EQ(StoredSettings::GetText("lastLoginType"), expected);
    CloseApp();
  }
  Write("parent", "");
  StartApp();
  EXPECT_EQ(StoredSettings::GetText("lastLoginType"), "student") << "only the first launch reads it";
}

TEST_F(OldAppFile, DocumentIsTakenOverAtTheFirstSave) {
  Write("parent",
        "%7B%22maths%22%3A%7B%22totalStarsEarned%22%3A90%2C%22pet%22%3A%22Zo%C3%AB+50%%22%7D%2C"
        "%22universal%22%3A%7B%22name%22%3A%22Old%22%2C%22password%22%3A%22owl%22%2C%22totalStarsEarned%22%3A90%7D%7D");
  StartApp();
  SaveChild(5, "annlee", R"({"maths":{"totalStarsEarned":2,"className":"Owls"},"universal":{"name":"Ann"}})");
  Json document = Students().GetCurrentStateFromDatabaseForStudentWithId(5);
  EXPECT_EQ(document["maths"].Get("totalStarsEarned", 0), 90);
  EXPECT_EQ(document["maths"].Get("pet", ""), "Zoë+50%");
  EXPECT_EQ(document["maths"].Get("className", ""), "Owls");
  EXPECT_EQ(document["universal"].Get("name", ""), "Ann");

  // The backend may have no document for the child.
  Students().DeleteStudentFromId(5);
  SaveChild(5, "annlee", "null");
  document = Students().GetCurrentStateFromDatabaseForStudentWithId(5);
  EXPECT_EQ(document["maths"].Get("totalStarsEarned", 0), 90);
  EXPECT_FALSE(document["universal"].Has("password"));

  BuildSettings::Instance->productId = Constants::ENGLISH;
  EXPECT_EQ(Students().GetCurrentStateFromOldAppDatabase(5), Json::Object()) << "English has another document";
  EXPECT_TRUE(Students().GetCurrentStateFromOldAppDatabase(6).IsNull()) << "the file only has child 5";
}

TEST_F(OldAppFile, DamagedFileIsIgnored) {
  for (std::string document : {"%7B", "[1]", ""}) {
    Write("parent", document);
    StartApp();
    SaveChild(5, "annlee", R"({"maths":{"totalStarsEarned":2}})");
    EXPECT_EQ(Students().GetCurrentStateFromDatabaseForStudentWithId(5)["maths"].Get("totalStarsEarned", 0), 2);
    Students().DeleteStudentFromId(5);
    CloseApp();
  }
  StoredSettings::DeleteAll();
  ASSERT_TRUE(Files::Write(data / "localData.vqz", "no database"));
  StartApp();
  SaveChild(5, "annlee");
}
