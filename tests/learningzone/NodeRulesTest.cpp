// Tests which exercises are offered. The tables list parts of the child's saved state and the expected result.
#include "../scheduling/SchedulingFixture.h"
#include "engine/storage/Rows.h"
#include "scheduling/today/LearningZoneManager.h"
#include "state/progress/Days.h"

namespace {

class NodeRules : public SchedulingFixture {
 protected:
  Ref<LearningZoneManager> rules;

  // Signs in with only these concepts, given by their ages. Their IDs start at 1.
  void SignInWithConcepts(const std::string& product, const std::vector<std::string>& ages,
                          const std::string& members) {
    SignIn(product, members);
    Questions().TruncateQuestionsAndConcepts();
    std::vector<Concept> concepts;
    std::vector<Question> questions;
    std::vector<ConceptToCountry> links;
    for (int32_t id = 1; const std::string& age : ages) {
      concepts.push_back({.id = id, .kelvra_age = Decimal::Parse(age), .title = "t", .type_id = Constants::Standard});
      questions.push_back(
          {.id = id * 10, .concept_id = id, .question_number = 1, .question = "q", .question_type = "s"});
      links.push_back({.country_id = 1, .concept_id = id});
      ++id;
    }
    ASSERT_TRUE(Questions().InsertOrUpdateQuestionsAndConcepts(questions, concepts, links));
    rules = SceneObject::Create("rules", &Stage::Scene())->Add<LearningZoneManager>();
  }
  static void SetAll(const std::string& members) {
    for (auto& [name, value] : Json::Parse(members).Members()) Set(name, value);
  }
  std::vector<std::string> OfferedDailyExercises() {
    std::vector<std::string> offered;
    if (Finish(rules->IsNewThisWeekEnabled())) offered.push_back("new topic");
    if (Finish(rules->IsXADayEnabled())) offered.push_back("X-a-day");
    if (Finish(rules->IsPowerUpEnabled())) offered.push_back("power-up");
    return offered;
  }
};

const std::vector<std::string> agesOfTest = {"5", "6", "7", "8", "9"};

}  // namespace

// The child usually gets an X-a-day. After a certain number of them, something else is due.
//
// Here, a new topic is due after 10 X-a-days: 2 because the learning age of 7 is above the age of 5 that's assumed
// without a date of birth, 7 from the formula for mistakes, and 1 that's always added. The counter is -1 right after
// the placement.
//
// A power-up is due after 30 X-a-days. It repeats a concept in which the child made mistakes, and which is less than a
// year below their learning age. Here, that may be concept 3, which is for the age of 7.
TEST_F(NodeRules, DailyExercisesTakeTurns) {
  const struct {
    std::string what, members;
    std::vector<std::string> offered;
  } cases[] = {
      {"before the placement", R"({"assessmentDone":false})", {}},
      {"right after the placement", R"({"xADayCountBeforeNTW":-1})", {"new topic"}},
      {"one X-a-day too few for a new topic", R"({"xADayCountBeforeNTW":9})", {"X-a-day"}},
      {"enough X-a-days for a new topic", R"({"xADayCountBeforeNTW":10})", {"new topic", "X-a-day"}},
      {"too many X-a-days without a new topic", R"({"xADayCountBeforeNTW":11})", {"new topic"}},
      {"below the first concept", R"({"xADayCountBeforeNTW":0,"kelvraAge":"4"})", {"new topic"}},
      {"beyond the last concept, and congratulated on it",
       R"({"xADayCountBeforeNTW":9,"kelvraAge":"12","appCompletionMessageShown":true})",
       {"X-a-day"}},
      {"beyond the last concept", R"({"xADayCountBeforeNTW":9,"kelvraAge":"12"})", {"new topic", "X-a-day"}},

      {"mistakes half a year below", R"({"xADayCountBeforePU":30,"kelvraAge":"7.5"})", {"X-a-day", "power-up"}},
      {"mistakes a whole year below", R"({"xADayCountBeforePU":30,"kelvraAge":"8"})", {"new topic"}},
      {"one X-a-day too few for a power-up",
       R"({"xADayCountBeforePU":29,"kelvraAge":"7.5"})",
       {"new topic", "X-a-day"}},
      {"too many X-a-days without a power-up", R"({"xADayCountBeforePU":31,"kelvraAge":"7.5"})", {"power-up"}},
      {"concept already repeated by a power-up",
       R"({"xADayCountBeforePU":30,"kelvraAge":"7.5","powerUpsCompleted":[3]})",
       {"new topic", "X-a-day"}},
      {"concept already repeated by an assignment",
       R"({"xADayCountBeforePU":30,"kelvraAge":"7.5","workDuringWeek":[{"exercises":[{"exerciseTypeId":8,
           "topic":3}]}]})",
       {"new topic", "X-a-day"}},
  };
  for (auto& [what, members, offered] : cases) {
    SCOPED_TRACE(what);
    SignInWithConcepts("maths", agesOfTest,
                       R"({"assessmentDone":true,"kelvraAge":"7","xADayCountBeforeNTW":10,
            "conceptMistakes":{"3":{"mistakeCount":1}}})");
    SetAll(members);
    EXPECT_EQ(OfferedDailyExercises(), offered);
  }
}

// Before a new topic, there are up to 10 X-a-days: 1, up to 2 for being ahead for one's age, some for young children
// and for many stars, and (mistakes + 20) / 3. The sum is rounded down. Before a power-up, there are 30, or one fewer
// for each mistake after the 20th, but at least 20.
TEST_F(NodeRules, NumberOfXADaysBeforeOtherExercisesDependsOnTheChild) {
  struct {
    std::string what, members;
    int beforeNewTopic, beforePowerUp;
  } cases[] = {
      {"two years ahead, without mistakes", R"({})", 9, 30},
      {"also many stars, and mistakes in the current concept",
       R"({"starsThisWeek":150,"conceptMistakes":{"3":{"mistakeCount":4}}})", 10, 30},
      {"not ahead, but very young", R"({"kelvraAge":"5"})", 9, 30},
      {"25 mistakes in earlier concepts", R"({"conceptMistakes":{"1":{"mistakeCount":15},"2":{"mistakeCount":10}}})", 9,
       25},
      {"50 mistakes in earlier concepts", R"({"conceptMistakes":{"1":{"mistakeCount":50}}})", 9, 20},
  };
  for (auto& [what, members, beforeNewTopic, beforePowerUp] : cases) {
    SCOPED_TRACE(what);
    SignInWithConcepts("maths", agesOfTest, R"({"assessmentDone":true,"kelvraAge":"7"})");
    SetAll(members);
    EXPECT_EQ(Finish(rules->GetRequiredForNTW()), beforeNewTopic);
    EXPECT_EQ(Finish(rules->GetRequiredForPU()), beforePowerUp);
  }

  // A child who really is 7 isn't ahead.
  CurrentStateManager::SetJsonProperty("dateOfBirth", Days::Now() - 7 * 365 * Days::length, "universal");
  EXPECT_EQ(Finish(rules->GetRequiredForNTW()), 7);
}

TEST_F(NodeRules, NoNewTopicIsOfferedWithoutConcepts) {
  SignInWithConcepts("maths", {}, R"({"assessmentDone":true})");
  EXPECT_EQ(Finish(rules->GetRequiredForNTW()), 10);
  EXPECT_EQ(Finish(rules->GetNearestConceptIdFromKelvraAge(7)), 0);
  EXPECT_FALSE(Finish(rules->IsNewThisWeekEnabled()));
}

TEST_F(NodeRules, SpellingRevisesBetweenNewWords) {
  struct {
    std::string what, members;
    bool revise, words;
  } cases[] = {
      {"before the placement", R"({"assessmentDone":false})", false, false},
      {"right after it", R"({"revisedTimes":-1})", false, true},
      {"too little revision for new words", R"({"revisedTimes":1})", true, false},
      {"enough of it", R"({"revisedTimes":2})", true, true},
      {"no more of it before new words", R"({"revisedTimes":4})", false, true},
      {"the youngest age", R"({"revisedTimes":1,"kelvraAge":"5"})", false, true},
      {"everything learnt", R"({"revisedTimes":4,"kelvraAge":"9","appCompletionMessageShown":true})", true, false},
  };
  for (auto& [what, members, revise, words] : cases) {
    SCOPED_TRACE(what);
    SignInWithConcepts("spell", agesOfTest, R"({"assessmentDone":true,"kelvraAge":"7"})");
    SetAll(members);
    EXPECT_EQ(Finish(rules->IsReviseEnabled()), revise);
    EXPECT_EQ(Finish(rules->IsWordsEnabled()), words);
  }
}

TEST_F(NodeRules, TimesTablesOfferLearningAndTheChallenge) {
  struct {
    std::string what, members;
    bool learn, challenge;
  } cases[] = {
      {"before the tables are rated", R"({})", true, false},
      {"at the limits", R"({"timesTablesData":{},"learnCount":2,"challengeCount":3})", true, true},
      {"beyond the limits", R"({"timesTablesData":{},"learnCount":3,"challengeCount":4})", false, false},
  };
  for (auto& [what, members, learn, challenge] : cases) {
    SCOPED_TRACE(what);
    SignInWithConcepts("tables", {}, members);
    EXPECT_EQ(Finish(rules->IsLearnEnabled()), learn);
    EXPECT_EQ(Finish(rules->IsChallengeEnabled()), challenge);
    EXPECT_FALSE(rules->IsBaselineEnabled());
  }
}

// In the tests, today is 10 March 2026.
TEST_F(NodeRules, OnlyAssignmentsThatAreDueCount) {
  SignInWithConcepts("maths", agesOfTest, "{}");
  const AddedExtra due = {.id = 1, .concept_id = 2, .user_id = 5, .date_to_show = "2026-03-09 00:00:00"};
  AddedExtra forTomorrow = due, completed = due, withoutConcept = due;
  forTomorrow.id = 2;
  forTomorrow.date_to_show = "2026-03-11 00:00:00";
  completed.id = 3;
  completed.completed = 1;
  withoutConcept.id = 4;
  withoutConcept.concept_id = 77;
  Questions().InsertAssignments({due, forTomorrow, completed, withoutConcept});
  EXPECT_EQ(Finish(rules->GetNumberOfAssignments(/*useStoredValue=*/false)), 1);
}

TEST_F(NodeRules, AssignmentsAreOnlyCountedAgainOnRequest) {
  SignInWithConcepts("maths", agesOfTest, "{}");
  Questions().InsertAssignments({{.id = 1, .concept_id = 2, .user_id = 5, .date_to_show = "2026-03-09 00:00:00"}});
  EXPECT_EQ(Finish(rules->GetNumberOfAssignments(/*useStoredValue=*/true)), 1) << "no number was stored yet";
  Questions().DeleteAssignment(1);
  EXPECT_TRUE(Finish(rules->IsAssignmentEnabled(/*useStoredAssignmentsValue=*/true))) << "the stored number is still 1";
  EXPECT_FALSE(Finish(rules->IsAssignmentEnabled(/*useStoredAssignmentsValue=*/false)));
}

TEST_F(NodeRules, AllResultsAreSavedInTheDocument) {
  SignInWithConcepts("maths", agesOfTest, R"({"xADayCountBeforePU":30})");
  Finish(rules->UpdateExerciseEnabledStatesJson());
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("exerciseEnabledStates", productSection).Write(),
            R"({"assignment":false,"trickyQuestions":false,"baseline":true,"newThisWeek":false,"powerUp":false,)"
            R"("xADay":false,"xADaysRequiredForNTW":9,"xADaysRequiredForPU":30,"numberOfAssignments":0})");
}

TEST_F(NodeRules, ConceptsOfTheLastThreePowerUpsAreRemembered) {
  SignInWithConcepts("maths", agesOfTest, R"({"powerUpsCompleted":[1,2,3,4,5],"xADayCountBeforePU":30})");
  Finish(rules->IsPowerUpEnabled());
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("powerUpsCompleted", productSection).Write(), "[3,4,5]");
}
