#include "SchedulingFixture.h"
#include "engine/values/JsonRecords.h"
#include "state/StateConnections.h"

namespace {

struct Assessment : SchedulingFixture {
  static void Execute(const std::string& sql) { QuestionDAO::Instance->database->Execute(sql); }
  // Returns the concept of the next question, or 0 if there's none.
  static int Find(Decimal age, const std::shared_ptr<AssessmentData>& record) {
    auto question = Finish(AssessmentManager::GetNextAvailableQuestion(age, record));
    return question ? question->concept_id : 0;
  }
  static std::shared_ptr<AssessmentData> Searching(int direction) {
    auto record = std::make_shared<AssessmentData>();
    record->searchDirection = direction;
    return record;
  }
  static AssessmentResponse Answer(int conceptId, double age, bool correct, int seconds) {
    return {.correct = correct, .kelvraAge = Decimal(age), .timeTaken = seconds, .conceptId = conceptId};
  }
  void UseBuiltInTuning() {
    ASSERT_TRUE(Files::Write(packaged / CatalogueIndex::fileName, ""));
    ASSERT_TRUE(Assets::Open(packaged));
  }
};

}  // namespace

TEST_F(Assessment, FindsTheNearestConceptThatHasAQuestion) {
  SignIn("maths");                                    // concept 1001 is for age 4.0, 1002 for 4.2, and so on up to 13
  EXPECT_EQ(Find(Decimal(4.1), Searching(1)), 1001);  // halfway between 1001 and 1002
  EXPECT_EQ(Find(Decimal(99), Searching(1)), 1046);

  Execute("DELETE FROM Question WHERE question_number = 10 AND concept_id IN (1001, 1010, 1046)");
  auto record = Searching(1);
  EXPECT_EQ(Find(Decimal(5.8), record), 1011);
  EXPECT_EQ(record->usedConceptIds, std::vector{1010});
  EXPECT_EQ(Find(Decimal(5.8), Searching(-1)), 1009);
  EXPECT_EQ(Find(4, Searching(-1)), 1002);  // there's nothing in that direction, so it searches the other way
  EXPECT_EQ(Find(99, Searching(1)), 1045);

  for (int id = 1001; id <= 1046; ++id) record->usedConceptIds.push_back(id);
  EXPECT_EQ(Find(Decimal(5.2), record), 1007);  // all concepts have been used, so one is repeated
  Execute("DELETE FROM Question");
  EXPECT_EQ(Find(5, Searching(1)), 0);
  EXPECT_EQ(Schedule("assessment").title, "No questions here");
}

// A child may leave at the introduction, and another one may sign in.
TEST_F(Assessment, NextChildGetsTheConceptsOfTheirOwnCountry) {
  SignIn("maths");
  Execute(
      "UPDATE ConceptToCountry SET country_id = (SELECT id FROM Country WHERE country_code = 'usa') "
      "WHERE concept_id > 1020");
  EXPECT_EQ(Find(99, Searching(1)), 1020);
  CurrentStateManager::SetJsonProperty("countryCode", "usa", "universal");
  EXPECT_EQ(Find(4, Searching(1)), 1021);
}

TEST_F(Assessment, TracingQuestionsBecomeCoverAndWriteInSpelling) {
  SignIn("spell");
  Execute("UPDATE Question SET question_type = 'F Trace 2', b = 'x' WHERE question_number = 20");
  auto question = Finish(AssessmentManager::GetNextAvailableQuestion(6));
  EXPECT_EQ(question->question_number, 20);
  EXPECT_EQ(question->question_type + question->b, "lcwc");
}

TEST_F(Assessment, StartsSlightlyBelowTheEstimate) {
  SignIn("maths", R"({"previousAge":"7.5"})");
  auto first = Finish(AssessmentManager::StartAssessment(8, 2, "abc"));
  auto record = *CurrentStateManager::GetAssessmentData();
  EXPECT_EQ(record.startAge, Decimal(6.85));  // halfway between 7.5 and 6.2, the estimate for age 8 with confidence 2
  EXPECT_EQ(record.iterationStartAge, Decimal(6.2));
  EXPECT_EQ(first->concept_id, 1012);
  EXPECT_EQ(record.searchDirection, 1);
  EXPECT_EQ(record.startDate, "2026-03-10 15:00:00");
  EXPECT_FALSE(CurrentStateManager::GetJsonProperty("assessmentDone", "versioned", true));
}

// The average child needs 20 seconds and 1.5 attempts.
TEST_F(Assessment, ScoresAreRelativeToTheAverageChild) {
  SignIn("maths");
  auto quick = Answer(1004, 4.6, true, 10), slow = Answer(1005, 4.8, true, 40), wrong = Answer(1006, 5, false, 10);
  struct {
    std::vector<AssessmentResponse> answers;
    double score;
  } cases[] = {
      {{}, 0},
      {{quick}, 0.8334},
      {{slow}, 0.5},
      {{wrong}, -0.6667},
      {{wrong, wrong, Answer(1006, 5, true, 20)}, -0.6667},
      {{quick, slow}, 0.6667},
      {{Answer(1004, 4.6, true, 500)}, 0.3333},
      // Only the latest five concepts belong to this round.
      {{wrong, quick, slow, Answer(1007, 5.2, true, 20), Answer(1008, 5.4, true, 20), Answer(1009, 5.6, true, 20)},
       0.6667},
  };
  for (auto& [answers, score] : cases) {
    // Uses the record as it's read back from the saved state.
    Json stored = Json::Parse(ToJson(AssessmentData{.answers = answers}).Write());
    Decimal found = Finish(AppHooks::CalculateIterationScore(FromJson<AssessmentData>(stored)));
    EXPECT_EQ(found.Round(4), Decimal(score)) << answers.size();
  }
}

TEST_F(Assessment, ARatingChangesTheLastScoreAndTheNextRound) {
  SignIn("english");  // in English, a round moves up by 2.5 years at most
  AssessmentData record{.iterationScores = {Decimal(0.4)}, .iterationDifficultyRatings = {5}, .iterationStartAge = 6};
  auto rated = AssessmentManager::UpdateLastIterationScore(record, 4);
  EXPECT_EQ(rated.iterationScores[0], Decimal(0.48));
  EXPECT_EQ(rated.iterationStartAge, Decimal(6.2));

  record.iterationDifficultyRatings = {5, 5};  // the last round was rated without a score
  EXPECT_EQ(ToJson(AssessmentManager::UpdateLastIterationScore(record, 4)), ToJson(record));

  std::pair<double, double> veryEasy[] = {{-1, 0.8}, {-0.5, 1}, {0, 1.2}, {0.5, 1.2}, {1, 1.2}, {1.1, 1}};
  for (auto [score, multiplier] : veryEasy) {
    EXPECT_EQ(AssessmentManager::CalculateIterationMultiplier(Decimal(score), 4), Decimal(multiplier)) << score;
  }
}

TEST_F(Assessment, LaterRoundsHaveMoreWeightInTheFinalAge) {
  SignIn("maths");
  AssessmentData record{.iterationScores = {0, 0}};
  for (double age : {5.0, 5.2, 5.4, 5.6, 5.8, 6.0, 6.2, 6.4, 6.6, 6.8}) {
    record.answers.push_back(Answer(int(age * 10), age, true, 20));
  }
  Set("assessmentData", ToJson(record));
  EXPECT_EQ(Finish(AssessmentManager::CalculateFinalKelvraAge(false)), Decimal(5.87));  // (5.4 + 2 × 6.4) / 3, less 0.2
  Set("assessmentData", ToJson(AssessmentData()));
  EXPECT_EQ(Finish(AssessmentManager::CalculateFinalKelvraAge(false)), Decimal(4.45));
}

TEST_F(Assessment, OlderChildrenHaveMoreRounds) {
  SignIn("maths");
  UseBuiltInTuning();
  std::pair<double, int> cases[] = {{4.5, 2}, {4.51, 4}, {7.5, 8}, {7.51, 10}};
  for (auto [age, rounds] : cases) EXPECT_EQ(AssessmentManager::GetMaxIterations(Decimal(age)), rounds) << age;

  Set("assessmentData", ToJson(AssessmentData{.startAge = Decimal(5.5)}));
  EXPECT_EQ(AssessmentManager::GetMaxIterations(), 4);
  EXPECT_EQ(AssessmentManager::GetMaxIterationStepSize(), Decimal(0.4));
  BuildSettings::Instance->productId = Constants::TABLES;
  EXPECT_EQ(AssessmentManager::GetMaxIterations(9), 0);
  EXPECT_FALSE(Finish(AssessmentManager::GetConceptDifficulties()));
}
