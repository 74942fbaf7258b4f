#include <gtest/gtest.h>

#include <fstream>

#include "../../support/Killed.h"
#include "../../support/TemporaryFolder.h"
#include "engine/storage/Rows.h"

namespace {

struct RowsTestPupil {
  int32_t id = 0;
  std::string name;
  std::optional<std::string> nickname;
  std::optional<int32_t> family_id;
  int64_t stars = 0;
  double height = 0;
  std::optional<Decimal> age;
  bool isGuest = false;
  std::string class_name;
  std::vector<std::string> friends;
  RECORD(id, name, nickname, family_id, stars, height, age, isGuest, class_name, friends)
  TABLE("Pupil", PrimaryKey(&RowsTestPupil::id), NotNull(&RowsTestPupil::name), Indexed(&RowsTestPupil::family_id),
        NotStored(&RowsTestPupil::class_name))
};

struct RowsTestLink {
  int32_t id = 0;
  int32_t country_id = 0;
  RECORD(id, country_id)
  TABLE("Link", AutoIncrementKey(&RowsTestLink::id), NotNull(&RowsTestLink::country_id),
        Indexed(&RowsTestLink::country_id))
};

struct RowsTestQuestion {
  int64_t id = 0;
  int32_t concept_id = 0;
  int32_t question_number = 0;
  std::string question;
  RECORD(id, concept_id, question_number, question)
  TABLE("Question", PrimaryKey(&RowsTestQuestion::id), Indexed(&RowsTestQuestion::concept_id))
};

struct RowsTestStep {  // one step of a plan
  std::string detail;
  RECORD(detail)
};

class Rows : public testing::Test {
 protected:
  TemporaryFolder folder;
  Database database{folder.path / "test.db"};
};

}  // namespace

TEST_F(Rows, EveryTypeOfMemberCanBeStoredAndRead) {
  database.CreateTable<RowsTestPupil>();
  RowsTestPupil full{.id = 7,
                     .name = "Zoë\n'; --",
                     .nickname = "",
                     .family_id = 12,
                     .stars = 5'000'000'000,
                     .height = 1.25,
                     .age = Decimal::Parse("6.2"),
                     .isGuest = true,
                     .class_name = "2b",
                     .friends = {"Tom"}};
  RowsTestPupil empty{.id = 8};
  database.Insert(full);
  database.Insert(empty);

  RowsTestPupil first = database.Find<RowsTestPupil>(7).value();
  EXPECT_EQ(first.name, full.name);
  EXPECT_EQ(first.nickname, "") << "an empty text isn't null";
  EXPECT_EQ(first.family_id, 12);
  EXPECT_EQ(first.stars, 5'000'000'000);
  EXPECT_EQ(first.height, 1.25);
  EXPECT_EQ(first.age, Decimal::Parse("6.2"));
  EXPECT_TRUE(first.isGuest);
  EXPECT_EQ(first.class_name, "") << "not stored";
  EXPECT_TRUE(first.friends.empty()) << "lists aren't stored";

  RowsTestPupil second = database.Find<RowsTestPupil>(8).value();
  EXPECT_EQ(second.nickname, std::nullopt);
  EXPECT_EQ(second.family_id, std::nullopt);
  EXPECT_EQ(second.age, std::nullopt);
  EXPECT_EQ(database.QueryFirst<int>("SELECT COUNT(*) FROM Pupil WHERE family_id IS NULL AND stars = 0"), 1);
  EXPECT_EQ(database.Find<RowsTestPupil>(9).has_value(), false);
}

TEST_F(Rows, CanBeInsertedReplacedUpdatedAndDeleted) {
  database.CreateTable<RowsTestPupil>();
  RowsTestPupil pupil{.id = 1, .name = "Ann", .family_id = 3};
  database.Insert(pupil);
  EXPECT_THROW(database.Insert(pupil), DatabaseError);

  pupil.name = "Anna";
  EXPECT_TRUE(database.Update(pupil));
  EXPECT_FALSE(database.Update(RowsTestPupil{.id = 2}));
  EXPECT_EQ(database.Find<RowsTestPupil>(1)->name, "Anna");

  database.InsertOrReplace(RowsTestPupil{.id = 1, .name = "Bea"});
  EXPECT_EQ(database.Find<RowsTestPupil>(1)->name, "Bea");
  EXPECT_EQ(database.Find<RowsTestPupil>(1)->family_id, std::nullopt) << "the whole row is replaced";

  EXPECT_TRUE(database.Delete<RowsTestPupil>(1));
  EXPECT_FALSE(database.Delete<RowsTestPupil>(1));
  EXPECT_TRUE(database.Rows<RowsTestPupil>().empty());
}

TEST_F(Rows, AutomaticKeysAreNeverReused) {
  database.CreateTable<RowsTestLink>();
  std::vector<RowsTestLink> links{{57, 1}, {57, 5}};
  database.InsertAll(links);
  EXPECT_EQ(links[0].id, 1);
  EXPECT_EQ(links[1].id, 2);
  database.DeleteAll<RowsTestLink>();
  database.InsertAll(links);
  EXPECT_EQ(links[0].id, 3) << "a key is never used twice";
}

TEST_F(Rows, ListIsStoredCompletelyOrNotAtAll) {
  database.CreateTable<RowsTestPupil>();
  database.Insert(RowsTestPupil{.id = 3});
  std::vector<RowsTestPupil> pupils{{.id = 1}, {.id = 2}, {.id = 3}, {.id = 4}};  // 3 is already there
  {
    Transaction outer(database);
    database.Insert(RowsTestPupil{.id = 9});
    EXPECT_THROW(database.InsertAll(pupils), DatabaseError);
    outer.Commit();
  }
  {
    Transaction forgotten(database);
    database.DeleteAll<RowsTestPupil>();
  }
  EXPECT_EQ(database.Query<int32_t>("SELECT id FROM Pupil ORDER BY id"), (std::vector<int32_t>{3, 9}));
}

TEST_F(Rows, RowsStoredAfterALockConflictAreKept) {
  database.CreateTable<RowsTestPupil>();
  database.Query<int32_t>("PRAGMA busy_timeout = 1");
  Database other(folder.path / "test.db");
  {
    Transaction reading(other);
    other.Rows<RowsTestPupil>();
    Transaction refused(database);
    database.Insert(RowsTestPupil{.id = 1});
    EXPECT_THROW(refused.Commit(), DatabaseError);
  }
  Transaction together(database);
  database.Insert(RowsTestPupil{.id = 2});
  together.Commit();
  EXPECT_EQ(other.Query<int32_t>("SELECT id FROM Pupil"), std::vector<int32_t>{2});
}

TEST_F(Rows, OlderTableGetsNewColumnsAndKeepsItsRows) {
  database.Execute("CREATE TABLE Pupil (ID integer primary key, nickname varchar, old varchar)");
  database.Execute("INSERT INTO Pupil VALUES (?, ?, 'x')", 1, "Mo");
  EXPECT_EQ(database.Rows<RowsTestPupil>().at(0).nickname, "Mo") << "rows can be read even if a column is missing";

  database.CreateTable<RowsTestPupil>();
  database.CreateTable<RowsTestPupil>();  // as at the next start, when nothing is missing any more
  RowsTestPupil pupil = database.Rows<RowsTestPupil>().at(0);
  EXPECT_EQ(pupil.nickname, "Mo");
  EXPECT_EQ(pupil.name, "");
  EXPECT_EQ(pupil.family_id, std::nullopt);
  pupil.family_id = 4;
  EXPECT_TRUE(database.Update(pupil));
  EXPECT_EQ(database.FirstRow<RowsTestPupil>("WHERE family_id = ?", 4)->id, 1);
  EXPECT_EQ(database.Columns("Pupil").size(), 9u) << "eight for the members that are stored, and the old one";
}

TEST_F(Rows, MissingTableHasNoColumns) { EXPECT_TRUE(database.Columns("Nothing").empty()); }

TEST_F(Rows, ColumnsOfRequiredMembersRejectNull) {
  database.CreateTable<RowsTestPupil>();
  EXPECT_THROW(database.Execute("INSERT INTO Pupil (id, name) VALUES (1, ?)", std::optional<std::string>()),
               DatabaseError);
  database.CreateTable<RowsTestQuestion>();
  EXPECT_THROW(database.Execute("INSERT INTO Question (id) VALUES (?)", std::optional<int64_t>()), DatabaseError);
}

TEST_F(Rows, SqlCanReadPartialRecordsAndSingleValues) {
  database.CreateTable<RowsTestQuestion>();
  for (int number : {1, 2, 3}) database.Insert(RowsTestQuestion{10 + number, 5, number, "q"});
  auto highest = database.Query<RowsTestQuestion>(
      "SELECT concept_id, MAX(question_number) AS question_number FROM Question GROUP BY concept_id");
  ASSERT_EQ(highest.size(), 1u);
  EXPECT_EQ(highest[0].concept_id, 5);
  EXPECT_EQ(highest[0].question_number, 3);
  EXPECT_EQ(highest[0].question, "") << "it wasn't asked for";
}

TEST_F(Rows, ParametersAreNeverRunAsSql) {
  database.CreateTable<RowsTestQuestion>();
  for (int number : {1, 2, 3}) database.Insert(RowsTestQuestion{10 + number, 5, number, "q"});
  std::string hostile = "q' OR 1=1; DROP TABLE Question; --";
  EXPECT_TRUE(database.Rows<RowsTestQuestion>("WHERE question = ?", hostile).empty());
  EXPECT_EQ(database.QueryFirst<int64_t>("SELECT COUNT(*) FROM Question"), 3);
}

TEST_F(Rows, EveryFailureIsADatabaseError) {
  std::ofstream(folder.path / "damaged.db") << std::string(5000, 'x');
  EXPECT_THROW(Database(folder.path / "damaged.db"), DatabaseError);
  EXPECT_THROW(Database(folder.path / "missing/test.db"), DatabaseError);
  EXPECT_THROW(Database(folder.path / "missing.db", Database::Mode::ReadOnly), DatabaseError);

  Database readOnly(folder.path / "test.db", Database::Mode::ReadOnly);
  EXPECT_THROW(readOnly.Execute("CREATE TABLE x (y)"), DatabaseError);
  EXPECT_THROW(database.QueryFirst<int>("SELECT 1", "one value too many"), DatabaseError);
  EXPECT_THROW(database.QueryFirst<Decimal>("SELECT 1e300"), DatabaseError) << "too large for a Decimal";
}

TEST_F(Rows, DatabaseErrorsIncludeTheStatement) {
  try {
    database.Query<int>("SELECT id FROM Nothing");
    FAIL();
  } catch (const DatabaseError& error) {
    EXPECT_TRUE(std::string(error.what()).contains("SELECT id FROM Nothing")) << error.what();
  }
}

TEST_F(Rows, IndexedColumnsAreSearchedWithTheirIndex) {
  database.CreateTable<RowsTestQuestion>();
  const auto plan = database.Query<RowsTestStep>("EXPLAIN QUERY PLAN SELECT * FROM Question WHERE concept_id = ?", 700);
  ASSERT_EQ(plan.size(), 1u);
  EXPECT_TRUE(plan[0].detail.contains("USING INDEX")) << plan[0].detail;
}

TEST_F(Rows, KillingAWriterLeavesOnlyOldOrOnlyNewRows) {
  database.CreateTable<RowsTestQuestion>();
  std::vector<RowsTestQuestion> questions;
  for (int i = 0; i < 300; i++) questions.push_back({.id = i, .question = std::string(500, 'x')});
  database.InsertAll(questions);

  for (int attempt = 0; attempt < 15; attempt++) {
    RunAndKill(5'000 + attempt * 1'300, [&] {
      Database other(folder.path / "test.db");
      for (int round = 1;; round++) {
        Transaction together(other);
        other.DeleteAll<RowsTestQuestion>();
        for (auto& question : questions) question.concept_id = round;
        other.InsertAll(questions);
        together.Commit();
      }
    });
    Database after(folder.path / "test.db");
    EXPECT_EQ(after.QueryFirst<int>("SELECT COUNT(*) FROM Question"), 300);
    EXPECT_EQ(after.QueryFirst<int>("SELECT COUNT(DISTINCT concept_id) FROM Question"), 1);
    EXPECT_EQ(after.QueryFirst<std::string>("PRAGMA integrity_check"), "ok");
  }
}
