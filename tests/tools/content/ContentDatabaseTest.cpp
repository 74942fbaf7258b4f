#include <gtest/gtest.h>

#include <set>

#include "../../support/TemporaryFolder.h"
#include "engine/storage/Files.h"
#include "engine/storage/Rows.h"
#include "engine/values/Pattern.h"
#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/curriculum/TuningDocuments.h"

// Concept 7 is the 7 times table.
class TimesTablesDatabaseTest : public testing::Test {
 protected:
  TemporaryFolder folder;
  Database database{WriteTo(folder.path / "questionsTables.db"), Database::Mode::ReadOnly};

  int Count(const std::string& rows) { return *database.QueryFirst<int32_t>("SELECT COUNT(*) FROM " + rows); }

 private:
  static std::filesystem::path WriteTo(const std::filesystem::path& file) {
    WriteContentDatabase(file, MakeContentRows(ReadCurriculum("content/questions", CurriculumProduct::Tables)));
    return file;
  }
};

TEST_F(TimesTablesDatabaseTest, QuestionsAreNumberedByConcept) {
  constexpr int64_t question42OfConcept7 = 7042;
  auto question = database.Find<Question>(question42OfConcept7);
  ASSERT_TRUE(question);
  EXPECT_EQ(question->question, "56 ÷ 7 =");
  EXPECT_EQ(question->question_type, "eqn");
  EXPECT_EQ(question->a, "8");
}

TEST_F(TimesTablesDatabaseTest, EmptyFieldsOfQuestionsAreNotNull) {
  EXPECT_EQ(Count("Question WHERE hint IS NULL OR b IS NULL"), 0);
}

TEST_F(TimesTablesDatabaseTest, CountriesKeepTheIdsThatDevicesHaveStored) {
  EXPECT_EQ(database.Find<Country>(21)->country_code, "wal");
}

TEST_F(TimesTablesDatabaseTest, ConceptsBelongToTheirCountriesAndCurriculumCodes) {
  // Tables 1 to 12 belong to England and Brazil. Tables 401 to 412 only belong to Brazil, and have no code.
  EXPECT_EQ(Count("ConceptToCountry WHERE country_id = 1 AND concept_id <= 12"), 12);
  EXPECT_EQ(Count("ConceptToCountry WHERE country_id = 3"), 24);
  EXPECT_EQ(Count("ConceptToCountry"), 36);
  EXPECT_EQ(Count("AREToConcept"), 12);
  EXPECT_EQ(Count("AREToCountry"), 12);

  EXPECT_EQ(database.Find<ARE>(11)->code, "Y4.1") << "the 11 times table is the first in year 4";
}

TEST(ContentDatabaseTest, TheSameSourcesGiveTheSameFile) {
  TemporaryFolder folder;
  auto writeDatabase = [&] {
    const auto file = folder.path / "questionsMaths.db";
    WriteContentDatabase(file, MakeContentRows(ReadCurriculum("content/questions", CurriculumProduct::Maths)));
    return Files::Read(file).value();
  };
  const std::string first = writeDatabase();
  const std::string second = writeDatabase();
  EXPECT_TRUE(first == second);
}

// Visitors try these questions before they have an account.
TEST(ContentDatabaseTest, SampleQuestionsExist) {
  for (auto product :
       {CurriculumProduct::Maths, CurriculumProduct::English, CurriculumProduct::Tables, CurriculumProduct::Spelling}) {
    const auto concepts = ReadCurriculum("content/questions", product);
    std::set<std::string> questionIds;
    for (const auto& row : MakeContentRows(concepts).questions) questionIds.insert(std::to_string(row.id));

    std::string sampleDocuments;
    for (const auto& [name, text] : MakeTuningDocuments("content/questions", product, concepts))
      if (name.starts_with("SampleQuestions")) sampleDocuments += text;
    const auto sampleIds = Pattern("\\b\\d{4,}\\b").FindAll(sampleDocuments);
    constexpr size_t questionsOfAYear = 6;
    EXPECT_GE(sampleIds.size(), questionsOfAYear);
    for (const auto& id : sampleIds) EXPECT_TRUE(questionIds.contains(id.text)) << id.text;
  }
}

TEST(CurriculumTest, ErrorsSayWhatTheAuthorMustCorrect) {
  const std::pair<const char*, const char*> cases[] = {
      {"chioce: What? | a | b", "called \"chioce\""},
      {"just some words", "maths.txt:2: cannot read this line"},
      {"number: 2 + 2 =", "the answer is missing"},
      {"number: {a} + 1 = | {b}\n  where a = 1..3", "nothing called \"b\""},
      {"x9 number: {a} + 1 = | {a+1}\n  where a = 1..3", "only makes 3 questions"},
      {"number: {a} + 1 = | {a+1}\n  where a = 1..5/2", "not a whole number"},
      {"choice: Which is {words(-a)}? | {a} | {a+1}\n  where a = 1..3", "can't be written in words"},
      {"number: 100 × 1,000 = | 100000", "can't be typed"},  // children can type up to five characters
      {"choice: 1 + 1 = | 2 | {1+1}", "too few different answers"},
      {"true: Which?\n  say: It starts with /qz/.", "no sound /qz/"},
      {"true: It starts with /s/.\n  hint: Say /s/.", "a sound can only be marked in"}};
  const std::string heading = "concept 1001, age 4.0: Counting\n";
  for (const auto& [text, problem] : cases) {
    TemporaryFolder folder;
    ASSERT_TRUE(Files::Write(folder.path / "maths.txt", heading + text));
    try {
      ReadCurriculum(folder.path, CurriculumProduct::Maths);
      ADD_FAILURE() << "this should be rejected: " << text;
    } catch (const std::exception& error) {
      EXPECT_TRUE(std::string(error.what()).contains(problem)) << error.what();
    }
  }
}
