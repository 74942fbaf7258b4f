#include "DatabasesAtStart.h"
#include "data/EncryptionManager.h"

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

TEST_F(DatabasesAtStart, WithoutAPackageTheContentIsEmpty) {
  BuildSettings::Instance->productId = Constants::SPELL;
  StartApp();
  EXPECT_EQ(Now(Questions().GetQuestionsCount()), 0);
  EXPECT_TRUE(Files::Exists(data / "questionsSpell.db"));
  EXPECT_EQ(StoredSettings::GetText("databaseVersion"), BuildSettings::Instance->appVersionSpell);
}

TEST_F(DatabasesAtStart, SameVersionKeepsTheContentAsItIs) {
  PackageVersion("7.8.0");
  StartApp();
  Questions().InsertAssignments({{.id = 9, .concept_id = 1, .user_id = 5}});
  CloseApp();
  StartApp();
  EXPECT_EQ(Questions().GetAssignmentsFromIds({9}).size(), 1u);
}

TEST_F(DatabasesAtStart, SecondManagerDestroysOnlyItself) {
  StartApp();
  InstantiateLasting({"data/DatabaseManager"});
  EXPECT_TRUE(DatabaseManager::Instance && StudentDAO::Instance && QuestionDAO::Instance);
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
