#include <set>

#include "SchedulingFixture.h"
#include "engine/values/Chars.h"
#include "questionstyles/StyleTable.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/WorkRecordManager.h"

namespace {

struct ScheduledExercises : SchedulingFixture {
  static std::vector<int64_t> Ids(const std::vector<Question>& questions) {
    std::vector<int64_t> ids;
    for (const Question& question : questions) ids.push_back(question.id);
    return ids;
  }
  static std::vector<int> Numbers(const std::vector<Question>& questions) {
    std::vector<int> numbers;
    for (const Question& question : questions) numbers.push_back(question.question_number);
    return numbers;
  }
  // In the fixed content, question 7 of concept 1012 is 1012007.
  static int64_t Id(int conceptId, int number) { return conceptId * 1000 + number; }

  // Returns the record of a child who has practised all of these concepts, and got some questions wrong.
  static Json YearOfWork(int firstConcept, int lastConcept) {
    Json mistakes = Json::Object();
    for (int conceptId = firstConcept; conceptId <= lastConcept; ++conceptId) {
      const Json mistakeIds = Json::List({Id(conceptId, 2), Id(conceptId, 3), Id(conceptId, 9)});
      mistakes.Set(std::to_string(conceptId),
                   Json::Object({{"mistakeCount", conceptId % 7}, {"questionNumber", 14}, {"mistakeIds", mistakeIds}}));
    }
    return mistakes;
  }
  static void Assign(int id, int conceptId, std::optional<int> setBy = {}) {
    QuestionDAO::Instance->InsertAssignments({{.id = id,
                                               .concept_id = conceptId,
                                               .user_id = 5,
                                               .date_to_show = "2026-03-01 00:00:00",
                                               .set_by_type_id = setBy}});
  }
  static void Execute(const std::string& sql) { QuestionDAO::Instance->database->Execute(sql); }
  static constexpr char lookCoverWriteCheck[] = "lcwc";
  static constexpr int tablesExerciseSize = 15, lastTablesQuestion = 60;
  // Schedules a spelling list that a grown-up has written. `word` is an SQL expression for each of its words.
  QuestionSchedulerManager::ScheduledExerciseData ScheduleOwnList(const std::string& word) {
    SignIn("spell", R"({"currentQuarterAddedExtras":4})");
    Execute("UPDATE Concept SET type_id = 2 WHERE id = 5040");
    Execute("UPDATE Question SET question = " + word + " WHERE concept_id = 5040");
    Assign(70, 5040);
    SceneParameters::viewToShow = "PracticeTest";
    return Schedule("customAddedExtra");
  }
};

}  // namespace

TEST_F(ScheduledExercises, HaveQuestionsForEveryChild) {
  struct {
    std::string name, members, country;
    int practisedConcepts;
  } children[] = {
      {"new", R"({})", "eng", 0},
      {"a year of work", R"({"assessmentDone":true,"kelvraAge":"8.3"})", "eng", 22},
      {"in Brazil", R"({"assessmentDone":true,"kelvraAge":"6.5"})", "br", 5},
  };
  const std::pair<std::string, int> products[] = {{"maths", 1001}, {"english", 2001}, {"spell", 5001}};
  for (const auto& [product, firstConcept] : products) {
    for (const auto& child : children) {
      SignIn(product, child.members, child.country);
      Set("conceptMistakes", YearOfWork(firstConcept, firstConcept + child.practisedConcepts - 1));
      const Decimal age = CurrentStateManager::GetJsonProperty<Decimal>("kelvraAge", productSection, 4);
      const int questionsADay = Finish(Util::GetNumberOfQuestionsInXADay());
      const std::pair<std::string, int> exercises[] = {{"xADay", questionsADay}, {"revise", 7},
                                                       {"newThisWeek", 10},      {"words", 15},
                                                       {"assessment", 5},        {"sampleQuestions", 5}};
      for (const auto& [kind, questionCount] : exercises) {
        SCOPED_TRACE(product + ", " + child.name + ": " + kind);
        const auto exercise = Schedule(kind);
        EXPECT_NE(exercise.title, "");
        EXPECT_FALSE(exercise.title.contains('%')) << exercise.title;
        ASSERT_EQ(exercise.questions.size(), questionCount);

        if (kind == "assessment") continue;  // all questions but the first are placeholders
        const std::vector<int64_t> ids = Ids(exercise.questions);
        EXPECT_EQ(std::set(ids.begin(), ids.end()).size(), questionCount) << "a question is asked twice";

        if (kind == "sampleQuestions") continue;  // these match the chosen school year, not the child's age
        for (const Question& question : exercise.questions) {
          const auto topic = Now(QuestionDAO::Instance->GetConceptFromId(question.concept_id));
          EXPECT_LE(*topic->kelvra_age, age + Decimal(0.3)) << "too hard";
        }
      }
    }
  }
}

TEST_F(ScheduledExercises, YoungestChildrenLearnTwoConceptsOneAfterTheOther) {
  SignIn("maths");
  EXPECT_EQ(Ids(Schedule("xADay").questions),
            (std::vector{Id(1001, 1), Id(1001, 2), Id(1001, 3), Id(1002, 1), Id(1002, 2)}));

  Set("kelvraAge", "4.7");
  // Concept 1004 is for age 4.6. The child practises the last two of the five youngest concepts.
  EXPECT_EQ(Schedule("xADay").questions[0].id, Id(1004, 1));
}

// The exercise continues where the child stopped. But each concept has 30 questions, and three of the first and two of
// the second must be left.
TEST_F(ScheduledExercises, YoungestChildrenRepeatTheLastQuestionsAtTheEndOfAConcept) {
  SignIn("maths", R"({"assessmentDone":true, "kelvraAge":"4.1",
                      "conceptMistakes":{"1002":{"questionNumber":40}, "1003":{"questionNumber":30}}})");
  Execute("UPDATE Concept SET kelvra_age = 4.4 WHERE id > 1003 AND id < 1012");  // the same age as concept 1003
  EXPECT_EQ(Ids(Schedule("xADay").questions),
            (std::vector{Id(1002, 28), Id(1002, 29), Id(1002, 30), Id(1003, 29), Id(1003, 30)}));
}

TEST_F(ScheduledExercises, YoungestChildrenPractiseWhatTheyHaveBeenTaught) {
  SignIn("maths", R"({"assessmentDone":true})");
  auto setCompletedLessons = [](int count) {
    const int kind = WorkRecordManager::GetExerciseId("newThisWeek");
    Set("exercisesCompletedByTypeId", Json::Parse(fmt::format(R"({{"{}":{}}})", kind, count)));
  };
  // Returns the concepts in the daily exercise of a child whose next lesson is this one.
  auto practisedBefore = [](int nextLesson) {
    const auto topic = Finish(QuestionDAO::Instance->GetConceptFromId(nextLesson));
    Set("kelvraAge", topic->kelvra_age->ToString());
    const std::vector<Question> questions = Schedule("xADay").questions;
    EXPECT_EQ(questions.size(), Finish(Util::GetNumberOfQuestionsInXADay()));
    std::set<int> concepts;
    for (const Question& question : questions) concepts.insert(question.concept_id);
    return concepts;
  };
  EXPECT_EQ(practisedBefore(1002), (std::set{1002, 1003})) << "before the first lesson";

  setCompletedLessons(1);
  EXPECT_EQ(practisedBefore(1002), (std::set{1001}));
  EXPECT_EQ(practisedBefore(1003), (std::set{1002}))
      << "the placement test skipped concept 1001, so the child hasn't been taught it";

  setCompletedLessons(2);
  EXPECT_EQ(practisedBefore(1003), (std::set{1001, 1002}));
  EXPECT_EQ(practisedBefore(1005), (std::set{1003, 1004}));
  EXPECT_LT(*practisedBefore(1006).rbegin(), 1006);
}

TEST_F(ScheduledExercises, HaveQuestionsEvenIfTheYoungestConceptsAreForTheSameAge) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"5"})");
  Execute("UPDATE Concept SET kelvra_age = CASE WHEN id <= 1006 THEN 5 ELSE kelvra_age + 1 END");
  EXPECT_GE(Schedule("xADay").questions.size(), 5);
}

TEST_F(ScheduledExercises, OlderChildrenPractiseAroundTheirAgeAndEndWithAMistake) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"8.3"})");
  // Concept 1022 is for age 8.2, and 1040 is far above the child's age, so a mistake there isn't asked about.
  Set("conceptMistakes", Json::Parse(R"({"1022":{"questionNumber":6}, "1010":{"mistakeIds":[999, 1010005]},
                                         "1040":{"mistakeIds":[1040001]}})"));
  constexpr int firstForPractice = 16;  // the first 15 questions belong to the concept's lesson and to assignments
  for (int day = 0; day < 20; ++day) {
    auto questions = Schedule("xADay").questions;
    ASSERT_EQ(questions.size(), 7);
    EXPECT_EQ(questions[0].id, Id(1022, 6));
    EXPECT_EQ(questions[1].id, Id(1022, 7));
    EXPECT_EQ(questions[2].id, Id(1021, firstForPractice)) << "the child has never practised this concept";
    EXPECT_EQ(questions[6].id, Id(1010, 5)) << "question 999 doesn't exist";
  }
}

TEST_F(ScheduledExercises, ReviseEndsWithMistakesThatStillExist) {
  SignIn("maths", R"({"kelvraAge":"5.1"})");
  Set("conceptMistakes", Json::Parse(R"({"1006":{"mistakeIds":[1, 2, 3, 4, 1006001, 1006002]},
                                         "1030":{"mistakeIds":[1030001]}})"));
  const std::vector<Question> questions = Schedule("revise").questions;
  ASSERT_EQ(questions.size(), 7);
  for (int i = 0; i < 4; ++i) EXPECT_LE(questions[i].concept_id, 1006);
  const std::set<int64_t> lastThree = {questions[4].id, questions[5].id, questions[6].id};
  EXPECT_EQ(lastThree, (std::set<int64_t>{1006001, 1006002, 1030001}));
}

// A child who has finished all lists keeps the learning age of the last one. If harder lists are added later, the child
// hasn't learnt them yet, so they aren't revised.
TEST_F(ScheduledExercises, ReviseAsksAboutAnyConceptOnceAllAreDone) {
  // Age 11 belongs to concept 5036, the 36th of 46.
  SignIn("spell", R"({"kelvraAge":"11","appCompletionMessageShown":true})");
  std::set<int> askedConcepts;
  for (int exercise = 0; exercise < 60; ++exercise) {
    const std::vector<Question> questions = Schedule("revise").questions;
    ASSERT_EQ(questions.size(), 7);
    for (const Question& question : questions) askedConcepts.insert(question.concept_id);
  }
  EXPECT_GT(askedConcepts.size(), 30);
  EXPECT_LE(*askedConcepts.rbegin(), 5036);
}

TEST_F(ScheduledExercises, ReviseRepeatsAMistakeOnce) {
  SignIn("spell", R"({"kelvraAge":"6.5","conceptMistakes":{"5003":{"mistakeIds":[5003002,5003002,5003002,5003002]}}})");
  EXPECT_EQ(std::ranges::count(Ids(Schedule("revise").questions), Id(5003, 2)), 1);
}

TEST_F(ScheduledExercises, TrickyQuestionsAreCountedInTheTitle) {
  SignIn("maths");
  struct {
    const char* saved;
    std::string title;
    int questions;
  } cases[] = {
      {R"([])", "0 tricky questions", 0},
      {R"(["1001003"])", "1 tricky question", 1},
      {R"([1001001, "1001002", "none", 1001003])", "3 tricky questions", 3},
      {R"([1001001, 1001002, 1001003, 1001004, 1001005, 1001006])", "5 of your tricky questions", 5},
  };
  for (auto& [saved, title, count] : cases) {
    Set("trickyQuestions", Json::Parse(saved));
    auto exercise = Schedule("trickyQuestions");
    EXPECT_EQ(exercise.title, title);
    EXPECT_EQ(exercise.questions.size(), count) << saved;
  }
}

TEST_F(ScheduledExercises, NewThisWeekSkipsTheConceptsOfThisWeek) {
  struct {
    const char *age, *thisWeeksConcepts;
    int nextConcept;
  } cases[] = {
      {"6.1", "", 1012},
      {"6.1", "1012 1013", 1014},
      {"6.1", "1012 1013 1014 1015 1016", 1016},  // skips four concepts at most
      {"12.9", "1046", 1046},
      {"14", "", 1046},
  };
  constexpr int xADay = 1, newThisWeek = 2;
  for (const auto& [age, thisWeeksConcepts, nextConcept] : cases) {
    SignIn("maths", R"({"kelvraAge":")" + std::string(age) + "\"}");
    Json exercises = Json::List();
    for (const std::string& conceptId : Chars::Split(thisWeeksConcepts, " ")) {
      exercises.Add(Json::Object({{"exerciseTypeId", newThisWeek}, {"topic", conceptId}}));
      exercises.Add(Json::Object({{"exerciseTypeId", xADay}, {"topic", 1014}}));  // other kinds of exercise don't count
    }
    Set("workDuringWeek", Json::List({Json::Object(), Json::Object({{"exercises", exercises}})}));

    const auto exercise = Schedule("newThisWeek");
    EXPECT_EQ(SceneParameters::conceptId, nextConcept) << thisWeeksConcepts;
    EXPECT_EQ(exercise.message, Now(QuestionDAO::Instance->GetConceptFromId(nextConcept))->title);
  }
}

TEST_F(ScheduledExercises, PowerUpChoosesTheConceptWithTheMostMistakesJustBelowTheAge) {
  SignIn("maths", R"({"kelvraAge":"6", "powerUpsCompleted":[1007]})");
  Set("conceptMistakes",
      Json::Parse(R"({"1005":{"mistakeCount":9}, "1006":{"mistakeCount":9}, "1007":{"mistakeCount":8},
      "1008":{"mistakeCount":3}, "1009":{"mistakeCount":3}, "1010":{"mistakeCount":2}, "1011":{"mistakeCount":7}})"));
  // 1006 is for age 5.0, which is too far below, and 1011 for 6.0, which isn't below. 1007 has just had a power-up. Of
  // 1008 and 1009, which have the same number of mistakes, the one for older children is chosen.
  auto exercise = Schedule("powerUp");
  EXPECT_EQ(SceneParameters::conceptId, 1009);
  EXPECT_EQ(exercise.questions.size(), 10);

  // A child whose answers are mostly right only has negative counts.
  Set("conceptMistakes", Json::Parse(R"({"1008":{"mistakeCount":-2}, "1009":{"mistakeCount":-7}})"));
  exercise = Schedule("powerUp");
  EXPECT_EQ(SceneParameters::conceptId, 1008);
  EXPECT_EQ(exercise.questions.size(), 10);
}

TEST_F(ScheduledExercises, SpellingWordsComeInGroupsOfFive) {
  const std::vector<int> none;
  const std::vector<int> testWords = {16, 17, 18, 19, 20};
  struct {
    int quarter;
    std::vector<int> practice, test;
  } cases[] = {
      {1, {1, 2, 3, 4, 5}, none},
      {3, {11, 12, 13, 14, 15}, none},
      {5, none, testWords},
  };
  SignIn("spell", R"({"kelvraAge":"6.5"})");
  for (const auto& [quarter, practice, test] : cases) {
    Set("currentQuarter", quarter);
    const auto exercise = Schedule("words");
    EXPECT_EQ(Numbers(exercise.practiceQuestions), practice) << quarter;
    EXPECT_EQ(Numbers(exercise.testQuestions), test) << quarter;
  }

  // The last practice repeats earlier words, because the fourth group is for the test.
  Set("currentQuarter", 4);
  const auto exercise = Schedule("words");
  EXPECT_EQ(Numbers(exercise.testQuestions), testWords);
  ASSERT_EQ(exercise.practiceQuestions.size(), 5);
  EXPECT_LE(exercise.practiceQuestions[4].question_number, 15);
}

TEST_F(ScheduledExercises, AssignmentsShowTheirConceptUnlessTheChildAddedThem) {
  SignIn("maths");
  EXPECT_EQ(Schedule("addedExtra").title, "No questions here");

  constexpr int fromTeacher = 70, addedByChild = 71;
  Assign(fromTeacher, 1012);
  Assign(addedByChild, 1013, Constants::Student);
  auto exercise = Schedule("addedExtra");
  EXPECT_EQ(SceneParameters::conceptId, 1012);
  EXPECT_EQ(exercise.title, "Let's jump into");
  EXPECT_EQ(exercise.message, "Maths 12");
  EXPECT_EQ(exercise.questions.size(), 15);

  SceneParameters::conceptId = 1013;
  SceneParameters::assignmentId = addedByChild;
  exercise = Schedule("addedExtraTest");
  EXPECT_EQ(exercise.title, "Your assignment");
  EXPECT_EQ(exercise.message, "");
  EXPECT_EQ(exercise.questions[0].concept_id, 1013);
}

TEST_F(ScheduledExercises, CustomSpellingAssignmentsUseExistingStyles) {
  auto exercise = ScheduleOwnList("question");
  ASSERT_EQ(exercise.practiceQuestions.size(), 15);
  EXPECT_EQ(Ids(exercise.practiceQuestions), Ids(exercise.testQuestions));
  for (const Question& question : exercise.practiceQuestions) {
    EXPECT_TRUE(StyleTable::Has(question.StyleCode())) << question.question_type;
  }
  for (const Question& question : exercise.testQuestions) EXPECT_EQ(question.question_type, lookCoverWriteCheck);
}

// Tablet keyboards add a space after each word, and a word from a web page may contain soft hyphens (character 173). In
// a word search, the child would have to find these, too.
TEST_F(ScheduledExercises, WordsByATeacherCanBeTypedByAChild) {
  const std::pair<const char*, const char*> cases[] = {
      {"'care' || char(173) || 'ful '", "careful"}, {"'can`t'", "can't"}, {"'can´t'", "can't"}};
  for (const auto& [word, typeableWord] : cases) {
    const auto exercise = ScheduleOwnList(word);
    ASSERT_EQ(exercise.practiceQuestions.size(), 15);
    for (const Question& question : exercise.practiceQuestions) EXPECT_EQ(question.question, typeableWord);
  }
}

// In the other styles, the letters would be too small for a finger.
TEST_F(ScheduledExercises, LongSentencesByATeacherAreWrittenFromMemory) {
  auto exercise = ScheduleOwnList("'We went to the seaside with Grandma.'");
  ASSERT_EQ(exercise.practiceQuestions.size(), 15);
  for (const Question& question : exercise.practiceQuestions) EXPECT_EQ(question.question_type, lookCoverWriteCheck);
}

TEST_F(ScheduledExercises, SampleQuestionsMatchTheLevelAndAreNotRepeated) {
  SignIn("maths");
  Json levels = Util::LoadJsonAsObjectTree("SampleQuestions", 1)["eng"];
  StoredSettings::SetNumber("SampleQuestionsLevel", 3);
  auto exercise = Schedule("sampleQuestions");
  EXPECT_EQ(exercise.title, "Try Maths: Year 3");
  std::set<int64_t> idsOfLevel;
  for (const Json& id : levels["3"].Items()) idsOfLevel.insert(id.As<int64_t>());
  for (const int64_t id : Ids(exercise.questions)) EXPECT_TRUE(idsOfLevel.contains(id)) << id;

  // Completed questions don't come back before the end of this week, counted from 1970.
  constexpr int futureWeek = 99999, pastWeek = 2000;
  Set("sampleQuestionsCompleted", ToJson(Ids(exercise.questions)));
  Set("sampleQuestionEndWeek", futureWeek);
  EXPECT_EQ(Schedule("sampleQuestions").questions.size(), 1);  // five of the six have been answered
  Set("sampleQuestionEndWeek", pastWeek);
  EXPECT_EQ(Schedule("sampleQuestions").questions.size(), 5);
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("sampleQuestionsCompleted", productSection).Size(), 0);

  StoredSettings::SetNumber("SampleQuestionsLevel", 50);  // the highest level there is
  EXPECT_EQ(Schedule("sampleQuestions").questions.size(), 5);
}

// With all answers right, the child skips 12 questions, and with all of them wrong, goes back by three. Between these,
// the square of the share of right answers counts, so half of them skip only one.
TEST_F(ScheduledExercises, TimesTablesContinueAtTheChildsStage) {
  struct {
    const char *what, *record, *country;
    int conceptId, firstQuestion, tablesQuestion;
  } cases[] = {
      {"not rated yet", "null", "eng", 7, 1, 0},
      {"rated, but not learnt yet", R"({"question":10})", "eng", 7, 10, 10},
      {"all answers right", R"({"question":10, "accuracyLearn":{"answered":10, "correct":10}})", "eng", 7, 22, 22},
      {"half of them right", R"({"question":10, "accuracyLearn":{"answered":10, "correct":4},
                                "accuracy60sLast":{"answered":10, "correct":6}})",
       "eng", 7, 11, 11},
      {"all wrong, in Brazil, which has its own tables",
       R"({"question":1, "accuracyLearn":{"answered":10, "correct":0}})", "br", 407, 1, 1},
      {"at question 58, in Portugal; the exercise starts earlier, because 60 is the last question",
       R"({"question":58})", "prt", 407, lastTablesQuestion - tablesExerciseSize + 1, 58},
  };
  for (const auto& [what, record, country, conceptId, firstQuestion, tablesQuestion] : cases) {
    SCOPED_TRACE(what);
    SignIn("tables", R"({"timesTablesData":{"7":)" + std::string(record) + "}}", country);
    SceneParameters::tablesQuestion = 0;
    const auto questions = Finish(QuestionSchedulerManager::GetTimesTablesQuestions(7));
    ASSERT_EQ(questions.size(), tablesExerciseSize);
    EXPECT_EQ(questions[0].id, Id(conceptId, firstQuestion));
    EXPECT_EQ(SceneParameters::tablesQuestion, tablesQuestion);
    EXPECT_EQ(SceneParameters::conceptId, 7);
  }
}

TEST_F(ScheduledExercises, AssignedTimesTableKeepsItsOwnId) {
  SignIn("tables", R"({"timesTablesData":{"7":{"question":10}}})", "br");
  auto assigned = Finish(QuestionSchedulerManager::GetTimesTablesQuestions(407));
  ASSERT_EQ(assigned.size(), tablesExerciseSize);
  EXPECT_EQ(assigned[0].id, Id(407, 10));
  EXPECT_EQ(SceneParameters::conceptId, 407);  // the assignment is found by this ID
}

TEST_F(ScheduledExercises, MasteredTimesTableHasRandomHarderQuestions) {
  constexpr int firstHarderQuestion = 10;  // "okThreshold" in the tests' tuning document
  SignIn("tables", R"({"timesTablesData":{"7":{"mastered":true, "question":3}}})");
  auto numbers = Numbers(Finish(QuestionSchedulerManager::GetTimesTablesQuestions(7)));
  EXPECT_EQ(std::set(numbers.begin(), numbers.end()).size(), tablesExerciseSize) << "a question is asked twice";
  EXPECT_GE(*std::ranges::min_element(numbers), firstHarderQuestion);
}

TEST_F(ScheduledExercises, DevelopersCanRequestAnyQuestions) {
  constexpr int any = 0;
  struct {
    const char *conceptId, *country, *ids, *number, *type;
    size_t count;
    int64_t firstId;
  } cases[] = {
      {"", "", "", "", "", 0, any},                           // the form is empty
      {"", "br", "", "", "", 0, any},                         // a country alone isn't enough
      {"1003", "", "1001001", "25", "tf", 6, 1003025},        // questions 25 to 30 of the concept
      {"", "", "1002002,abc, 1001001", "4", "", 2, 1002002},  // the two valid IDs
      {"", "nowhere", "", "", "fraction", 15, any},
  };
  SignIn("maths");
  for (const auto& [conceptId, country, ids, number, type, count, firstId] : cases) {
    const auto questions = Finish(QuestionSchedulerManager::GetTestQuestions(conceptId, country, ids, number, type,
                                                                             /*showExplanation=*/true));
    ASSERT_EQ(questions.size(), count) << conceptId << ids << type;
    if (firstId != any) EXPECT_EQ(questions[0].id, firstId);

    const bool onlyTypeIsGiven = type != std::string() && firstId == any;  // otherwise, the type has no effect
    if (!onlyTypeIsGiven) continue;
    for (const Question& question : questions) EXPECT_EQ(question.question_type, type);
  }
}

TEST_F(ScheduledExercises, UnknownExerciseIsEmpty) {
  SignIn("maths");
  for (const char* kind : {"learn", "xaday", ""}) {
    auto exercise = Schedule(kind);
    EXPECT_EQ(exercise.title + exercise.message, "");
    EXPECT_TRUE(exercise.questions.empty());
  }
}
