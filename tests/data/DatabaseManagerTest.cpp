#include <fmt/format.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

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
  // Stores a teacher's word list, which has a single word.
  void StoreWordList(int id = 700, const std::string& word = "receive") {
    Questions().InsertOrUpdateQuestionsAndConcepts(
        {{.id = id * 10, .concept_id = id, .question_number = 1, .question = word}},
        {{.id = id, .title = "Week 3", .type_id = Constants::Custom}});
  }
  // Leaves the file as if the app had been killed while it was changing all questions.
  static void InterruptChange(const std::filesystem::path& file) {
    const pid_t writer = fork();
    if (writer == 0) {
      Database content(file);
      content.Execute("PRAGMA cache_size = 1");  // so that SQLite writes to the file before the change is complete
      content.Execute("BEGIN");
      content.Execute("UPDATE Question SET question = 'unfinished'");
      _exit(0);  // without closing the database
    }
    waitpid(writer, nullptr, 0);
    ASSERT_TRUE(Files::Read(file)->contains("unfinished"));
    ASSERT_TRUE(Files::Exists(file.string() + "-journal"));
  }
  // Saves a child as after an exercise. Fails the test if that isn't possible.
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

  CloseApp();
  PackageVersion("7.9.0");
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.9.0");
  EXPECT_TRUE(Students().GetStudentFromId(5));
}

TEST_F(DatabasesAtStart, SameVersionKeepsTheContentAsItIs) {
  PackageVersion("7.8.0");
  StartApp();
  Questions().InsertAssignments({{.id = 9, .concept_id = 1, .user_id = 5}});
  CloseApp();
  StartApp();
  EXPECT_EQ(Questions().GetAssignmentsFromIds({9}).size(), 1u);
}

// If the app is killed, SQLite leaves a journal of the last changes, and applies it when the database is opened again.
TEST_F(DatabasesAtStart, JournalOfTheOldContentIsNotAppliedToTheNew) {
  for (const bool isOldContentDeleted : {false, true}) {
    PackageVersion("7.8.0");
    StartApp();
    CloseApp();
    const std::filesystem::path contentFile = data / "questionsMaths.db";
    const std::filesystem::path journalFile = data / "questionsMaths.db-wal";
    std::string journal;
    {
      Database old(contentFile);
      old.QueryFirst<std::string>("PRAGMA journal_mode = WAL");
      old.Execute("UPDATE Question SET question = 'changed in 7.8.0'");
      journal = Files::Read(journalFile).value();
    }

    PackageVersion("7.9.0");
    ASSERT_TRUE(Files::Write(journalFile, journal));
    if (isOldContentDeleted) std::filesystem::remove(contentFile);
    StartApp();
    EXPECT_EQ(ContentVersion(), "7.9.0") << isOldContentDeleted;
    CloseApp();
  }
}

TEST_F(DatabasesAtStart, ContentUpdatesAreDownloadedAgainAfterANewVersion) {
  PackageVersion("7.8.0");
  StartApp();
  StoredSettings::SetText("lastQuestionDatabaseCheck", "2026-03-10 09:00:00");
  CloseApp();
  PackageVersion("7.9.0");
  StartApp();
  EXPECT_FALSE(StoredSettings::Has("lastQuestionDatabaseCheck"));
}

TEST_F(DatabasesAtStart, SecondManagerDestroysOnlyItself) {
  StartApp();
  InstantiateLasting({"data/DatabaseManager"});
  EXPECT_TRUE(DatabaseManager::Instance && StudentDAO::Instance && QuestionDAO::Instance);
}

TEST_F(DatabasesAtStart, UpdateKeepsTheAssignmentsForOfflineUse) {
  PackageVersion("7.8.0");
  StartApp();
  Questions().InsertAssignments(
      {{.id = 8, .concept_id = 700, .user_id = 5}, {.id = 9, .concept_id = 1, .user_id = 5, .completed = 1}});
  StoreWordList();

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

TEST_F(DatabasesAtStart, UpdateKeepsAssignmentsAndWordListsIfTheAppWasKilledWhileWriting) {
  for (const bool isDiskFullAtFirst : {false, true}) {
    SCOPED_TRACE(isDiskFullAtFirst);
    PackageVersion("7.8.0");
    StartApp();
    Questions().InsertAssignments({{.id = 9, .concept_id = 700, .user_id = 5}});
    StoreWordList();
    CloseApp();
    InterruptChange(data / "questionsMaths.db");

    PackageVersion("7.9.0");
    if (isDiskFullAtFirst) {
      CollectedLog log;
      FullDisk disk(0);
      StartApp();
      CloseApp();
    }
    StartApp();
    EXPECT_EQ(ContentVersion(), "7.9.0");
    EXPECT_EQ(Questions().GetAssignmentsFromIds({9}).size(), 1u);
    const auto words = Now(Questions().GetQuestionsFromConceptId(700));
    ASSERT_EQ(words.size(), 1u);
    EXPECT_EQ(words[0].question, "receive");
    CloseApp();
    std::filesystem::remove(data / "questionsMaths.db");
  }
}

TEST_F(DatabasesAtStart, JournalOfAnInterruptedUpdateIsNotAppliedToTheNextOne) {
  PackageVersion("7.8.0");
  const std::filesystem::path unfinishedUpdate = data / "questionsMaths.db.packaged";
  std::filesystem::create_directories(data);
  std::filesystem::copy(packaged / "questionsMaths.db", unfinishedUpdate);
  InterruptChange(unfinishedUpdate);

  PackageVersion("7.9.0");
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.9.0");
}

TEST_F(DatabasesAtStart, WordListsAreKeptUntilThereIsSpaceForThemInTheNewContent) {
  PackageVersion("7.8.0");
  StartApp();
  StoreWordList();
  CloseApp();

  PackageVersion("7.9.0");
  {
    CollectedLog log;
    FullDisk disk(std::filesystem::file_size(packaged / "questionsMaths.db"));  // only the package itself fits
    StartApp();
    EXPECT_EQ(log.errors.size(), 1u);
  }
  EXPECT_EQ(ContentVersion(), "7.8.0");

  CloseApp();
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.9.0");
  EXPECT_EQ(Now(Questions().GetQuestionsFromConceptId(700)).size(), 1u);
}

// Developers change questions without giving the app a new version. When it's built, prepare.sh leaves a file that
// tells the app to install them.
TEST_F(DatabasesAtStart, NewQuestionsWithoutANewVersionKeepTheAssignments) {
  const std::filesystem::path fileFromBuild = data / "questionsMaths.db.outdated";
  PackageVersion("7.8.0");
  StartApp();
  Questions().InsertAssignments({{.id = 9, .concept_id = 1, .user_id = 5, .completed = 1}});

  CloseApp();
  PackageVersion("new questions");
  BuildSettings::Instance->appVersionMaths = "7.8.0";  // as before
  ASSERT_TRUE(Files::Write(fileFromBuild, ""));
  StartApp();
  EXPECT_EQ(ContentVersion(), "new questions");
  EXPECT_EQ(Questions().GetAssignmentsFromIds({9}).size(), 1u);
  EXPECT_FALSE(Files::Exists(fileFromBuild)) << "the next start has nothing to do";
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
  SaveChild(5, "annlee");  // in the meantime, children can go on working
  CloseApp();

  PackageVersion("7.9.0");
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.9.0");
}

TEST_F(DatabasesAtStart, DamagedContentIsReplaced) {
  PackageVersion("7.8.0");
  StartApp();
  CloseApp();
  constexpr size_t afterFirstPage = 5000;  // SQLite itself only notices damage to the first page
  Damage("questionsMaths.db", afterFirstPage);
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.8.0");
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

TEST_F(DatabasesAtStart, ChildrenBeforeADamagedEndAreKept) {
  StartApp();
  const std::string work(20'000, 'y');
  for (int id = 1; id <= 3; id++) SaveChild(id, "child" + std::to_string(id), R"({"universal":{"x":")" + work + "\"}}");
  CloseApp();

  constexpr size_t partOfLastChild = 6000;
  Damage("studentRecords.db", std::filesystem::file_size(data / "studentRecords.db") - partOfLastChild);
  StartApp();
  EXPECT_EQ(Students().GetStudentFromId(1)->username, "child1");
  EXPECT_TRUE(Students().GetStudentFromId(2));
  SaveChild(3, "child3");
}

TEST_F(DatabasesAtStart, UnreadableChildrenAreReportedAndTheirFileIsKept) {
  StartApp();
  SaveChild(1, "child1");
  CloseApp();
  Damage("studentRecords.db", 0);
  StartApp();
  EXPECT_EQ(Students().GetStudentsCount(), 0);
  EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::UserDatabaseWasDamaged);
  EXPECT_TRUE(Files::Exists(data / "studentRecords.db.damaged"));
  SaveChild(1, "child1");  // there's a new file for them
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
  constexpr rlim_t noSpace = 0;
  constexpr rlim_t spaceForSomeChildren = 9 * pageSize;  // after the tables and their indexes, which also need pages
  for (rlim_t room : {noSpace, spaceForSomeChildren}) {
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
  const std::string documentWith90Stars = R"({"maths":{"totalStarsEarned":90,"pet":"Zoë+50%"},)"
                                          R"("universal":{"name":"Old","password":"owl","totalStarsEarned":90}})";

  OldAppFile() { std::filesystem::create_directories(data); }

  // Encodes a document as the old app did, which was as in a web address, but without encoding "+" and "%".
  static std::string Encoded(const std::string& document) {
    std::string encoded;
    for (const unsigned char character : document) {
      const bool staysAsItIs = isalnum(character) || character == '+' || character == '%';
      encoded += staysAsItIs ? std::string(1, char(character)) : fmt::format("%{:02X}", character);
    }
    return encoded;
  }
  // Writes the file with this encoded document for child 5.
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

// The old document has more stars, so its progress wins. But the names and the class are those of the new one.
TEST_F(OldAppFile, DocumentIsTakenOverAtTheFirstSave) {
  Write("parent", Encoded(documentWith90Stars));
  StartApp();
  SaveChild(5, "annlee", R"({"maths":{"totalStarsEarned":2,"className":"Owls"},"universal":{"name":"Ann"}})");
  const Json document = Students().GetCurrentStateFromDatabaseForStudentWithId(5);
  EXPECT_EQ(document["maths"].Get("totalStarsEarned", 0), 90);
  EXPECT_EQ(document["maths"].Get("pet", ""), "Zoë+50%");
  EXPECT_EQ(document["maths"].Get("className", ""), "Owls");
  EXPECT_EQ(document["universal"].Get("name", ""), "Ann");
}

TEST_F(OldAppFile, DocumentIsUsedWithoutItsPasswordIfTheBackendHasNone) {
  Write("parent", Encoded(documentWith90Stars));
  StartApp();
  SaveChild(5, "annlee", "null");
  const Json document = Students().GetCurrentStateFromDatabaseForStudentWithId(5);
  EXPECT_EQ(document["maths"].Get("totalStarsEarned", 0), 90);
  EXPECT_FALSE(document["universal"].Has("password"));
}

TEST_F(OldAppFile, EachChildAndSubjectHasItsOwnDocument) {
  Write("parent", Encoded(documentWith90Stars));
  StartApp();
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
