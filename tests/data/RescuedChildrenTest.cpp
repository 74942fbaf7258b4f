// Tests that children keep their work if their database is damaged, or if the disk is full.
#include "../engine/values/CollectedLog.h"
#include "DatabasesAtStart.h"
#include "data/EncryptionManager.h"

class RescuedChildren : public DatabasesAtStart {};

TEST_F(RescuedChildren, UnreadableChildrenAreReportedAndTheirFileIsKept) {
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

TEST_F(RescuedChildren, ChildrenBeforeADamagedEndAreKept) {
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

TEST_F(RescuedChildren, FullDiskIsReportedEvenIfTheChildrenCanBeRead) {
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

TEST_F(RescuedChildren, ChildrenInADamagedDatabaseAreRescuedOnceThereIsSpace) {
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
