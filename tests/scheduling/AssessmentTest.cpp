#include "SchedulingFixture.h"
#include "engine/values/JsonRecords.h"
#include "state/StateConnections.h"

namespace {

struct Assessment : SchedulingFixture {
  static void Execute(const std::string& sql) { QuestionDAO::Instance->database->Execute(sql); }
  static constexpr int none = 0;
  // A child's rating of a round. The stored ones start at 1, and the others at 0.
  static constexpr int veryEasy = 4, storedVeryEasy = 5;
  // Returns the concept of the next question, or `none`.
  static int FindConcept(Decimal age, const std::shared_ptr<AssessmentData>& record) {
    const std::optional<Question> question = Finish(AssessmentManager::GetNextAvailableQuestion(age, record));
    return question ? question->concept_id : none;
  }
  static std::shared_ptr<AssessmentData> SearchingUp() {
    auto record = std::make_shared<AssessmentData>();
    record->searchDirection = 1;
    return record;
  }
  static std::shared_ptr<AssessmentData> SearchingDown() {
    auto record = std::make_shared<AssessmentData>();
    record->searchDirection = -1;
    return record;
  }
  static AssessmentResponse RightAnswer(int conceptId, double age, int seconds) {
    return {.correct = true, .kelvraAge = Decimal(age), .timeTaken = seconds, .conceptId = conceptId};
  }
  static AssessmentResponse WrongAnswer(int conceptId, double age, int seconds) {
    return {.correct = false, .kelvraAge = Decimal(age), .timeTaken = seconds, .conceptId = conceptId};
  }
  void UseBuiltInTuning() {
    ASSERT_TRUE(Files::Write(packaged / CatalogueIndex::fileName, ""));
    ASSERT_TRUE(Assets::Open(packaged));
  }
};

}  // namespace

TEST_F(Assessment, FindsTheNearestConceptThatHasAQuestion) {
  SignIn("maths");  // concept 1001 is for age 4.0, 1002 for 4.2, and so on up to 13
  EXPECT_EQ(FindConcept(Decimal(4.1), SearchingUp()), 1001) << "halfway between 1001 and 1002";
  EXPECT_EQ(FindConcept(Decimal(99), SearchingUp()), 1046);

  // Question 10 is the one that the placement test asks.
  Execute("DELETE FROM Question WHERE question_number = 10 AND concept_id IN (1001, 1010, 1046)");
  const auto record = SearchingUp();
  EXPECT_EQ(FindConcept(Decimal(5.8), record), 1011);
  EXPECT_EQ(record->usedConceptIds, std::vector{1010});
  EXPECT_EQ(FindConcept(Decimal(5.8), SearchingDown()), 1009);
  EXPECT_EQ(FindConcept(4, SearchingDown()), 1002) << "there's nothing further down, so it searches upwards";
  EXPECT_EQ(FindConcept(99, SearchingUp()), 1045);

  for (int id = 1001; id <= 1046; ++id) record->usedConceptIds.push_back(id);
  EXPECT_EQ(FindConcept(Decimal(5.2), record), 1007) << "all concepts have been used, so one is repeated";

  Execute("DELETE FROM Question");
  EXPECT_EQ(FindConcept(5, SearchingUp()), none);
  EXPECT_EQ(Schedule("assessment").title, "No questions here");
}

// A child may leave at the introduction, and another one may sign in.
TEST_F(Assessment, NextChildGetsTheConceptsOfTheirOwnCountry) {
  SignIn("maths");
  Execute(
      "UPDATE ConceptToCountry SET country_id = (SELECT id FROM Country WHERE country_code = 'usa') "
      "WHERE concept_id > 1020");
  EXPECT_EQ(FindConcept(99, SearchingUp()), 1020);
  CurrentStateManager::SetJsonProperty("countryCode", "usa", "universal");
  EXPECT_EQ(FindConcept(4, SearchingUp()), 1021);
}

TEST_F(Assessment, TracingQuestionsBecomeCoverAndWriteInSpelling) {
  SignIn("spell");
  Execute("UPDATE Question SET question_type = 'F Trace 2', b = 'Trace the word.' WHERE question_number = 20");
  const auto question = Finish(AssessmentManager::GetNextAvailableQuestion(6));
  EXPECT_EQ(question->question_number, 20);
  const char* lookCoverWriteCheck = "lcwc";
  EXPECT_EQ(question->question_type, lookCoverWriteCheck);
  EXPECT_EQ(question->b, "") << "the question's own text is about tracing";
}

// An age of 8 and little confidence make 6.2, and the last test gave 7.5. The estimate is halfway between them. It's in
// the middle of the first round, which begins two steps of 0.3 earlier, at the nearest concept.
TEST_F(Assessment, StartsSlightlyBelowTheEstimate) {
  const Decimal estimate(6.85), nearestConcept(6.2);
  SignIn("maths", R"({"previousAge":"7.5"})");
  const auto firstQuestion = Finish(AssessmentManager::StartAssessment(/*age=*/8, /*confidence=*/2, "abc"));
  const AssessmentData record = *CurrentStateManager::GetAssessmentData();
  EXPECT_EQ(record.startAge, estimate);
  EXPECT_EQ(record.iterationStartAge, nearestConcept);
  EXPECT_EQ(firstQuestion->concept_id, 1012);
  EXPECT_EQ(record.searchDirection, 1);
  EXPECT_EQ(record.startDate, "2026-03-10 15:00:00");
  EXPECT_FALSE(CurrentStateManager::GetJsonProperty("assessmentDone", productSection, true));
}

// The average child needs 20 seconds and 1.5 attempts, and gets 0 points for each. Points go from 1, for 0.01 seconds
// and one attempt, to -1, for 60 seconds and three attempts. Attempts count twice as much as time.
TEST_F(Assessment, ScoresAreRelativeToTheAverageChild) {
  SignIn("maths");
  const AssessmentResponse quick = RightAnswer(1004, 4.6, 10);
  const AssessmentResponse slow = RightAnswer(1005, 4.8, 40);
  const AssessmentResponse wrong = WrongAnswer(1006, 5, 10);
  struct {
    std::string what;
    std::vector<AssessmentResponse> answers;
    double score;
  } cases[] = {
      {"no answers", {}, 0},
      {"quick: (10 / 19.99 + 2 × 1) / 3", {quick}, 0.8334},
      {"slow: (-20 / 40 + 2 × 1) / 3", {slow}, 0.5},
      {"wrong, which counts like three attempts and has no time: (0 - 2 × 1) / 3", {wrong}, -0.6667},
      {"only right at the third attempt", {wrong, wrong, RightAnswer(1006, 5, 20)}, -0.6667},
      {"two concepts, which count equally", {quick, slow}, 0.6667},
      {"extremely slow: (-1 + 2 × 1) / 3", {RightAnswer(1004, 4.6, 500)}, 0.3333},
      {"six concepts, of which only the latest five belong to this round",
       {wrong, quick, slow, RightAnswer(1007, 5.2, 20), RightAnswer(1008, 5.4, 20), RightAnswer(1009, 5.6, 20)},
       0.6667},
  };
  for (const auto& [what, answers, expectedScore] : cases) {
    // Uses the record as it's read back from the saved state.
    const Json stored = Json::Parse(ToJson(AssessmentData{.answers = answers}).Write());
    const Decimal score = Finish(AppHooks::CalculateIterationScore(FromJson<AssessmentData>(stored)));
    EXPECT_EQ(score.Round(4), Decimal(expectedScore)) << what;
  }
}

TEST_F(Assessment, ARatingChangesTheLastScoreAndTheNextRound) {
  SignIn("english");  // in English, a round moves up by 2.5 years at most
  AssessmentData record{
      .iterationScores = {Decimal(0.4)}, .iterationDifficultyRatings = {storedVeryEasy}, .iterationStartAge = 6};
  const AssessmentData rated = AssessmentManager::UpdateLastIterationScore(record, veryEasy);
  EXPECT_EQ(rated.iterationScores[0], Decimal(0.48));  // 0.4 × 1.2, because it was very easy
  EXPECT_EQ(rated.iterationStartAge, Decimal(6.2));    // 6 + 0.08 × 2.5

  record.iterationDifficultyRatings = {storedVeryEasy, storedVeryEasy};  // the last round was rated without a score
  EXPECT_EQ(ToJson(AssessmentManager::UpdateLastIterationScore(record, veryEasy)), ToJson(record));
}

TEST_F(Assessment, VeryEasyRoundCountsMoreIfItWentWellAndLessIfItWentBadly) {
  SignIn("english");
  struct Case {
    const char* what;
    double score, multiplier;
  };
  const Case cases[] = {{"far below average", -1, 0.8},
                        {"slightly below average", -0.5, 1},
                        {"average", 0, 1.2},
                        {"above average", 0.5, 1.2},
                        {"the best score", 1, 1.2},
                        {"an impossible score, which isn't changed", 1.1, 1}};
  for (const auto& [what, score, multiplier] : cases) {
    EXPECT_EQ(AssessmentManager::CalculateIterationMultiplier(Decimal(score), veryEasy), Decimal(multiplier)) << what;
  }
}

TEST_F(Assessment, LaterRoundsHaveMoreWeightInTheFinalAge) {
  SignIn("maths");
  AssessmentData record{.iterationScores = {0, 0}};
  const double firstRound[] = {5.0, 5.2, 5.4, 5.6, 5.8}, secondRound[] = {6.0, 6.2, 6.4, 6.6, 6.8};
  for (double age : firstRound) record.answers.push_back(RightAnswer(int(age * 10), age, 20));
  for (double age : secondRound) record.answers.push_back(RightAnswer(int(age * 10), age, 20));
  auto finalAge = [](const AssessmentData& data) {
    Set("assessmentData", ToJson(data));
    return Finish(AssessmentManager::CalculateFinalKelvraAge(/*theoriseNextIteration=*/false));
  };
  // The middles of the rounds are 5.4 and 6.4. The child then starts 0.2 below the level that was found.
  EXPECT_EQ(finalAge(record), Decimal(5.87)) << "(5.4 + 2 × 6.4) / 3 - 0.2";
  const Decimal lowestAge(4.45);
  EXPECT_EQ(finalAge({}), lowestAge) << "without any answers";
}

TEST_F(Assessment, OlderChildrenHaveMoreRounds) {
  SignIn("maths");
  UseBuiltInTuning();
  std::pair<double, int> cases[] = {{4.5, 2}, {4.51, 4}, {7.5, 8}, {7.51, 10}};
  for (auto [age, rounds] : cases) EXPECT_EQ(AssessmentManager::GetMaxIterations(Decimal(age)), rounds) << age;
}

TEST_F(Assessment, RoundsDependOnTheStoredStartAgeIfNoneIsGiven) {
  SignIn("maths");
  UseBuiltInTuning();
  Set("assessmentData", ToJson(AssessmentData{.startAge = Decimal(5.5)}));
  EXPECT_EQ(AssessmentManager::GetMaxIterations(), 4);
}

TEST_F(Assessment, YoungerChildrensLevelChangesLessAfterEachRound) {
  SignIn("maths");
  UseBuiltInTuning();
  for (auto [startAge, maxChange] : {std::pair(5.5, 0.4), {7.5, 0.5}, {7.51, 0.6}}) {
    Set("assessmentData", ToJson(AssessmentData{.startAge = Decimal(startAge)}));
    EXPECT_EQ(AssessmentManager::GetMaxIterationStepSize(), Decimal(maxChange)) << startAge;
  }
}

TEST_F(Assessment, TimesTablesHaveNoRoundsAndNoAverageResults) {
  SignIn("maths");
  UseBuiltInTuning();
  BuildSettings::Instance->productId = Constants::TABLES;
  EXPECT_EQ(AssessmentManager::GetMaxIterations(9), 0);
  EXPECT_FALSE(Finish(AssessmentManager::GetConceptDifficulties()));
}
