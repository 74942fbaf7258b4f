// Tests what a new version of the app replaces, and what it keeps.
#include <sys/wait.h>
#include <unistd.h>

#include "../engine/values/CollectedLog.h"
#include "DatabasesAtStart.h"

class NewContent : public DatabasesAtStart {
 protected:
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
};

TEST_F(NewContent, NewVersionReplacesTheContentButNotTheChildren) {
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

TEST_F(NewContent, UpdateKeepsTheAssignmentsForOfflineUse) {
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

TEST_F(NewContent, ContentUpdatesAreDownloadedAgainAfterANewVersion) {
  PackageVersion("7.8.0");
  StartApp();
  StoredSettings::SetText("lastQuestionDatabaseCheck", "2026-03-10 09:00:00");
  CloseApp();
  PackageVersion("7.9.0");
  StartApp();
  EXPECT_FALSE(StoredSettings::Has("lastQuestionDatabaseCheck"));
}

// Developers change questions without giving the app a new version. When it's built, prepare.sh leaves a file that
// tells the app to install them.
TEST_F(NewContent, NewQuestionsWithoutANewVersionKeepTheAssignments) {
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

TEST_F(NewContent, BrokenPackageKeepsTheOldContentAndIsRetried) {
  PackageVersion("7.8.0");
  StartApp();
  CloseApp();

  PackageVersion("7.9.0");
  const auto package = packaged / "questionsMaths.db";
  const std::uintmax_t half = std::filesystem::file_size(package) / 2;
  const std::uintmax_t nothing = 0;  // as after a power cut
  for (const std::uintmax_t size : {half, nothing}) {
    SCOPED_TRACE(size);
    std::filesystem::resize_file(package, size);
    CollectedLog log;
    StartApp();
    EXPECT_EQ(log.errors.size(), 1u);
    EXPECT_EQ(ContentVersion(), "7.8.0");
    SaveChild(5, "annlee");  // in the meantime, children can go on working
    CloseApp();
  }

  PackageVersion("7.9.0");
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.9.0");
}

// For example, the file may be on a network drive that fails for a moment, or belong to another user. Root can read
// every file, so a link to a folder stands in for it.
TEST_F(NewContent, ContentThatCannotBeReadIsNotReplaced) {
  PackageVersion("7.8.0");
  const auto content = data / "questionsMaths.db";
  std::filesystem::create_directory_symlink(packaged, content);
  CollectedLog log;
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.8.0");  // the packaged questions
  EXPECT_TRUE(std::filesystem::is_symlink(content));
}

TEST_F(NewContent, WordListsAreKeptUntilThereIsSpaceForThemInTheNewContent) {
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

// --- After the app was killed

TEST_F(NewContent, UpdateKeepsAssignmentsAndWordListsIfTheAppWasKilledWhileWriting) {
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

TEST_F(NewContent, UpdateWaitsUntilAnInterruptedChangeCanBeUndone) {
  PackageVersion("7.8.0");
  StartApp();
  const std::string longText(100'000, 'y');
  StoreWordList(700, longText);
  CloseApp();
  InterruptChange(data / "questionsMaths.db");

  PackageVersion("7.9.0");
  {
    CollectedLog log;
    const rlim_t packageSize = std::filesystem::file_size(packaged / "questionsMaths.db");
    constexpr rlim_t spaceForTables = 50'000;
    FullDisk disk(packageSize + spaceForTables);  // the new content fits, but not the old one with its word list
    StartApp();
  }
  EXPECT_EQ(ContentVersion(), "7.9.0") << "in the meantime, children can use the packaged questions";
  EXPECT_EQ(DatabaseManager::Instance->startupProblem, DatabaseManager::StartupProblem::CannotStore);

  CloseApp();
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.9.0");
  EXPECT_EQ(Now(Questions().GetQuestionsFromConceptId(700)).size(), 1u);
}

// If the app is killed, SQLite leaves a journal of the last changes, and applies it when the database is opened again.
TEST_F(NewContent, JournalOfTheOldContentIsNotAppliedToTheNew) {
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

TEST_F(NewContent, JournalOfAnInterruptedUpdateIsNotAppliedToTheNextOne) {
  PackageVersion("7.8.0");
  const std::filesystem::path unfinishedUpdate = data / "questionsMaths.db.packaged";
  std::filesystem::create_directories(data);
  std::filesystem::copy(packaged / "questionsMaths.db", unfinishedUpdate);
  InterruptChange(unfinishedUpdate);

  PackageVersion("7.9.0");
  StartApp();
  EXPECT_EQ(ContentVersion(), "7.9.0");
}
