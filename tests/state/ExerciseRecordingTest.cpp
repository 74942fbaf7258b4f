#include "StateFixture.h"
#include "state/StateConnections.h"
#include "state/progress/RecordManager.h"
#include "state/progress/StreakManager.h"

class ExerciseRecording : public StateFixture {
 protected:
  const decltype(AppHooks::UpdateBadgeProgress) hookBefore = AppHooks::UpdateBadgeProgress;
  ~ExerciseRecording() { AppHooks::UpdateBadgeProgress = hookBefore; }

  static std::vector<int> Numbers(const char* property) {
    return State::GetJsonPropertyList<int>(property, productSection);
  }
  static ConceptMistakes MistakesInConcept12() { return State::GetConceptMistakes()[12]; }

  // The lessons of OpenDatabases, and the ages that they are for.
  static constexpr int lessonFor6_5 = 12, lessonFor6_75 = 13, lessonFor7 = 14;
  // Returns the child's learning age after this lesson.
  static std::string CompleteLesson(const char* learningAge, int lesson) {
    State::SetJsonProperty("kelvraAge", Decimal::Parse(learningAge, 0), productSection);
    SceneParameters::viewToShow = "";
    SceneParameters::conceptId = lesson;
    RecordNew("newThisWeek", Answers({0}), 1, lesson);
    return State::GetJsonProperty("kelvraAge", productSection, "");
  }

  static void Assign(int id, const char* date) {
    QuestionDAO::Instance->InsertAssignments({{.id = id, .concept_id = 12, .user_id = 7, .date_to_show = date}});
  }
  static bool IsCompleted(int assignment) {
    return QuestionDAO::Instance->GetAssignmentsFromIds({assignment}).at(0).completed;
  }
};

TEST_F(ExerciseRecording, AddsTheExerciseToTheDay) {
  const std::vector<int> sevenOfTen = {0, 0, 1, 0, 0, 1, 0, 0, 1, 0};
  constexpr int secondsPerAnswer = 25;
  Record("xADay", Answers(sevenOfTen, /*topic=*/12, /*firstNumber=*/1, secondsPerAnswer), 9);
  const Json day = Work().at(0);
  EXPECT_EQ(day["date"], Json("2026-03-10 00:00:00"));
  EXPECT_EQ(day["points"], Json(9));
  EXPECT_EQ(day["secondsOnXADay"], Json(10 * secondsPerAnswer));
  EXPECT_EQ(day["accuracyOnXADay"], Json(0.7));
  EXPECT_EQ(day["streakToday"], Json(1));
  EXPECT_EQ(day["kelvraAgeToday"], Json("0")) << "the child hasn't done the placement test yet";
  EXPECT_EQ(Number("totalStarsEarned"), 9);
}

TEST_F(ExerciseRecording, RightAnswersMakeQuestionsNoLongerTricky) {
  constexpr int answeredRight = 12001, answeredWrong = 12003, notAsked = 99;
  State::SetJsonProperty("trickyQuestions", std::vector{answeredRight, answeredWrong, notAsked}, productSection);
  Record("xADay", Answers({0, 0, 1}));
  EXPECT_EQ(Numbers("trickyQuestions"), (std::vector{answeredWrong, notAsked}));
}

TEST_F(ExerciseRecording, CountsTheFirstRunUntilABetterOneReplacesIt) {
  const std::vector<QuestionResponse> sevenOfTen = Answers({0, 0, 1, 0, 0, 1, 0, 0, 1, 0});
  const std::vector<QuestionResponse> tenOfTen = Answers(std::vector<int>(10, 0));
  Record("xADay", sevenOfTen, 9);

  Clock::Skip(std::chrono::minutes(5));
  SceneParameters::preImprovingScoreQuestionResponses = sevenOfTen;
  Record("xADay", tenOfTen, 12);
  const Json day = Work().at(0);
  EXPECT_EQ(day["pointsOnXADay"], Json(12));
  EXPECT_EQ(day["timesDoneOnXADay"], Json(1));
  EXPECT_EQ(State::GetJsonProperty("exercisesCompletedByTypeId", productSection), Parse("{'1': 1}"));
  EXPECT_EQ(Number("totalStarsEarned"), 12);
  EXPECT_EQ(Numbers("questionAnsweredArray").size(), 10) << "questions that were already right only count once";
  EXPECT_EQ(day["exercises"].Size(), 2);

  // When the stars are collected, the first run is removed, and the other one remembers its time.
  WorkRecordManager::FinaliseWorkRecordExercises();
  EXPECT_EQ(Work().at(0)["exercises"].Size(), 1);
  EXPECT_EQ(Work().at(0)["exercises"][0]["replacedTimes"], Json::List({Days::Now() - 300}));

  Record("xADay", Answers({0}), 2);
  EXPECT_EQ(Number("totalStarsEarned"), 12) << "a worse run takes no stars away";
}

TEST_F(ExerciseRecording, StoresEverythingBeforeWaitingForTheBackend) {
  std::vector<std::string> updatedBadges;
  Answer<int> lateReply;
  AppHooks::UpdateBadgeProgress = [&](std::string badge) {
    updatedBadges.push_back(badge);
    return WaitFor(lateReply);
  };
  WorkRecordManager::RecordExerciseInWorkRecords("newThisWeek", 3, Answers({0, 0, 0}), {}, 12);
  EXPECT_FALSE(updatedBadges.empty());
  EXPECT_EQ(Work().at(0)["points"], Json(3));
  EXPECT_EQ(Work().at(0)["streakToday"], Json(1));
  EXPECT_EQ(Number("totalStarsEarned"), 3);
  lateReply.Give(0);
}

TEST_F(ExerciseRecording, UpdatesTheBadgesThatMayHaveProgressed) {
  std::vector<std::string> updatedBadges;
  AppHooks::UpdateBadgeProgress = [&](std::string badge) {
    updatedBadges.push_back(badge);
    return Task<int>::Finished(0);
  };
  Record("newThisWeek", Answers({0, 0}));

  // The first four are for all exercises, the next two for lessons, and the last one for a lesson without mistakes.
  EXPECT_THAT(updatedBadges,
              testing::UnorderedElementsAre("STREAK", "WEEKENDSTREAK", "WEEKDAYSTREAK", "CLEARTRICKYQUESTIONS",
                                            "MOVEXADAY", "NEWTHISWEEKSCOMPLETED", "OLYMPICGOLDNEWTHISWEEK"));
}

TEST_F(ExerciseRecording, CanCountForYesterday) {
  SceneParameters::isYesterdaysWork = true;
  Record("xADay", Answers({0}));
  EXPECT_EQ(Work().at(0)["date"], Json("2026-03-09 00:00:00"));
  // A child who does one exercise a day stays a day behind, but can still play the games.
  EXPECT_TRUE(State::QuestionsAnsweredAtLeastOnceToday());
  EXPECT_TRUE(State::ExercisesCompletedTodayIncludeAnyOf({"xADay"}));
  Clock::Skip(std::chrono::days(1));
  EXPECT_FALSE(State::QuestionsAnsweredAtLeastOnceToday());
}

TEST_F(ExerciseRecording, CanImproveYesterdaysExerciseAfterMidnight) {
  Clock::SetUtc(MakeDateTime(2026, 3, 10, 23, 58));
  Record("xADay", Answers({0, 0, 1}));
  Clock::Skip(std::chrono::minutes(5));
  Record("xADay", Answers({0, 0, 0}));

  EXPECT_EQ(Number("totalStarsEarned"), 3);
  ASSERT_EQ(Work().size(), 1) << "the new day must have no exercise yet";
  EXPECT_EQ(Work()[0]["date"], Json("2026-03-10 00:00:00"));
  EXPECT_EQ(Work()[0]["points"], Json(3));
  EXPECT_EQ(Work()[0]["streakToday"], Json(1));
}

TEST_F(ExerciseRecording, RemembersTheLastThreePowerUps) {
  for (int topic : {1, 2, 3, 7, 2}) RecordNew("powerUp", Answers({0}), 1, topic);
  EXPECT_EQ(Numbers("powerUpsCompleted"), (std::vector{2, 3, 7}));
  EXPECT_EQ(Work().at(0)["powerUpTopics"], Parse("[1, 2, 3, 7, 2]"));
}

TEST_F(ExerciseRecording, CountsDailyExercisesUntilThePowerUpAndTheLesson) {
  for (int i = 0; i < 3; ++i) RecordNew("xADay", Answers({0}));
  RecordNew("powerUp", Answers({0}));
  EXPECT_EQ(Number("xADayCountBeforePU"), 0) << "the power-up is done, so it starts again";
  EXPECT_EQ(Number("xADayCountBeforeNTW"), 3) << "the lesson is still to come";
}

TEST_F(ExerciseRecording, RemembersSampleQuestionsUntilNextWeek) {
  RecordNew("sampleQuestions", Answers({0, 1}));
  EXPECT_EQ(Numbers("sampleQuestionsCompleted"), (std::vector{12001, 12002}));
  constexpr int secondsPerWeek = 7 * 24 * 60 * 60;
  EXPECT_EQ(Number("sampleQuestionEndWeek"), Days::Now() / secondsPerWeek + 1);
}

TEST_F(ExerciseRecording, MovesThroughTheQuartersOfASpellingConcept) {
  SetProduct(Constants::SPELL);
  std::vector<int> quarters;
  for (int i = 0; i < 5; ++i) {
    RecordNew("words", Answers({0}));
    quarters.push_back(Number("currentQuarter"));
  }
  constexpr int onlyTheTestIsLeft = 5;
  EXPECT_EQ(quarters, (std::vector{2, 3, 4, onlyTheTestIsLeft, onlyTheTestIsLeft}));

  RecordNew("wordsTest", Answers({0}), 1, 12);
  EXPECT_EQ(Number("currentQuarter"), 1);
  EXPECT_EQ(Work().at(0)["testsPassedWords"], Parse("[12]"));
}

// New words only come after the child has revised often enough.
TEST_F(ExerciseRecording, CountsRevisionsSinceTheLastSpellingTest) {
  SetProduct(Constants::SPELL);
  RecordNew("revise", Answers({0}));
  EXPECT_EQ(Number("revisedTimes"), 1);
  RecordNew("wordsTest", Answers({0}), 1, 12);
  EXPECT_EQ(Number("revisedTimes"), 0);
}

TEST_F(ExerciseRecording, RemembersMistakesAndTheNextQuestion) {
  OpenDatabases();
  auto responses = Answers({2, 0}, /*topic=*/12, /*firstNumber=*/14);
  responses.push_back({});  // a response without a question
  RecordNew("revise", responses);
  EXPECT_EQ(MistakesInConcept12().mistakeIds, std::vector<int64_t>{12014});
  EXPECT_EQ(MistakesInConcept12().questionNumber, 16) << "14 and 15 have been asked";
  EXPECT_EQ(MistakesInConcept12().mistakeCount, 2 - 1) << "two mistakes count as 2, and a right answer as -1";

  // The child improves the score.
  SceneParameters::preImprovingScoreQuestionResponses = responses;
  Record("revise", Answers({0, 0}, /*topic=*/12, /*firstNumber=*/14));
  EXPECT_TRUE(MistakesInConcept12().mistakeIds.empty());
  EXPECT_EQ(MistakesInConcept12().mistakeCount, -2) << "the first run no longer counts";
}

TEST_F(ExerciseRecording, StartsAConceptAgainIfOnlyItsLastQuestionIsLeft) {
  OpenDatabases();
  constexpr int lastQuestion = 20, numberInNewRecord = 11;
  for (int answeredQuestion : {lastQuestion - 1, lastQuestion}) {
    RecordNew("xADay", Answers({1}, /*topic=*/12, answeredQuestion));
    EXPECT_EQ(MistakesInConcept12().questionNumber, numberInNewRecord) << answeredQuestion;
  }
}

TEST_F(ExerciseRecording, IgnoresMistakesInAssignmentsAndTimesTables) {
  OpenDatabases();
  RecordNew("xADay", Answers({1}));
  const std::string before = State::GetJsonProperty("conceptMistakes", "maths").Write();
  RecordNew("addedExtra", Answers({1}));
  EXPECT_EQ(State::GetJsonProperty("conceptMistakes", "maths").Write(), before);

  SetProduct(Constants::TABLES);
  RecordNew("learn", Answers({1}));
  EXPECT_TRUE(State::GetJsonProperty("conceptMistakes", "tables").IsNull());
}

TEST_F(ExerciseRecording, GivesStarsEvenIfMarkingParametersAreDamaged) {
  ASSERT_TRUE(Files::Write(folder.path / "packaged/MarkingParametersMaths", "{"));
  Record("xADay", Answers({0, 0}));
  EXPECT_EQ(Number("totalStarsEarned"), 2);
}

TEST_F(ExerciseRecording, LessonRaisesTheLearningAgeToThatOfTheNextLesson) {
  OpenDatabases();
  // The last of these children skipped a concept because a teacher had set it. It mustn't come up again.
  for (auto [ageBefore, lesson, ageAfter] :
       {std::tuple("6.5", lessonFor6_5, "6.75"), {"6.5", lessonFor6_75, "7"}, {"6.25", lessonFor6_75, "7"}}) {
    EXPECT_EQ(CompleteLesson(ageBefore, lesson), ageAfter);
    EXPECT_EQ(SceneParameters::viewToShow, "") << "it isn't the last lesson";
  }

  QuestionDAO::Instance->database->DeleteAll<Concept>();
  EXPECT_EQ(CompleteLesson("6.5", lessonFor6_5), "6.5") << "nothing is completed if the database fails";
  EXPECT_EQ(SceneParameters::viewToShow, "");
}

TEST_F(ExerciseRecording, CongratulatesTheChildAfterTheLastLesson) {
  OpenDatabases();
  // A child below the age of the last lesson gets that age, or the lesson would be repeated forever.
  for (auto [ageBefore, ageAfter] : {std::pair("6.91", "7"), {"7.5", "7.5"}, {"7", "7"}}) {
    EXPECT_EQ(CompleteLesson(ageBefore, lessonFor7), ageAfter);
    EXPECT_EQ(SceneParameters::viewToShow, "AppCompletion");
  }
  EXPECT_EQ(Work().at(0)["kelvraAgeToday"], Json("7"));
  EXPECT_TRUE(State::GetJsonProperty(StateKeys::appCompletionMessageShown));

  EXPECT_EQ(CompleteLesson("6.5", lessonFor6_5), "6.75");
  EXPECT_EQ(SceneParameters::viewToShow, "");
  EXPECT_FALSE(State::GetJsonProperty(StateKeys::appCompletionMessageShown)) << "there are new lessons again";
}

TEST_F(ExerciseRecording, CompletesAssignmentsThatAreDue) {
  OpenDatabases();
  Clock::SetTimeZone(std::chrono::hours(-5));  // has no effect, because the dates of assignments are in UTC
  constexpr int dueInAMinute = 1, dueAMinuteAgo = 2;
  Assign(dueInAMinute, "2026-03-10 15:01:00");
  Assign(dueAMinuteAgo, "2026-03-10 14:59:00");
  SceneParameters::conceptId = 12;
  Record("addedExtra", Answers({0}));
  EXPECT_FALSE(IsCompleted(dueInAMinute));
  EXPECT_TRUE(IsCompleted(dueAMinuteAgo));
}

TEST_F(ExerciseRecording, SavesTheWorkOnceAnAssignmentIsCompleted) {
  OpenDatabases();
  Assign(1, "2026-03-10 14:59:00");
  SceneParameters::conceptId = 12;
  Record("addedExtra", Answers({0}));
  const Json stored = StudentDAO::Instance->GetCurrentStateFromDatabaseForStudentWithId(7);
  EXPECT_EQ(stored["maths"]["workDuringWeek"][0]["points"], Json(1)) << "it must be stored before the backend replies";
}

TEST_F(ExerciseRecording, CompletesTheChosenAssignmentFirstIfTwoHaveTheSameConcept) {
  OpenDatabases();
  constexpr int other = 1, chosen = 2;
  Assign(other, "2026-03-01 00:00:00");
  Assign(chosen, "2026-03-02 00:00:00");
  SceneParameters::conceptId = 12;
  SceneParameters::assignmentId = chosen;
  RecordNew("addedExtra", Answers({0}));
  EXPECT_TRUE(IsCompleted(chosen));
  EXPECT_FALSE(IsCompleted(other));

  RecordNew("addedExtra", Answers({0}));
  EXPECT_TRUE(IsCompleted(chosen));
  EXPECT_TRUE(IsCompleted(other)) << "it's the only one left with this concept";
}

TEST_F(ExerciseRecording, CompletesSpellingAssignmentsWithTheirTest) {
  SetProduct(Constants::SPELL);
  OpenDatabases();
  SceneParameters::conceptId = 12;
  const char *practice = "addedExtra", *test = "addedExtraTest", *assignmentWithoutTest = "addedExtraQuestionOnly";
  for (auto [exercise, isCompleted] : {std::pair(practice, false), {test, true}, {assignmentWithoutTest, true}}) {
    Assign(1, "2026-03-10 14:00:00");
    RecordNew(exercise, Answers({0}));
    EXPECT_EQ(IsCompleted(1), isCompleted) << exercise;
  }
  EXPECT_EQ(Number("currentQuarterAddedExtras"), 1)
      << "the test leads back to the first quarter, and an assignment without a test has no quarters";
}

// --- Times tables

class TimesTables : public ExerciseRecording {
 protected:
  TimesTables() {
    SetProduct(Constants::TABLES);
    OpenDatabases();
  }
  ~TimesTables() { SceneParameters::conceptId = 0; }  // or the next test would use the lesson of a times table
  // Tables 1 to 11 are mastered, and therefore locked. 12 is open.
  void MasterAllButTheLast() {
    Json tables = Json::Object();
    for (int table = 1; table <= 12; ++table) {
      const bool isMastered = table < 12;
      tables.Set(std::to_string(table), Json::Object({{"locked", isMastered},
                                                      {"mastered", isMastered},
                                                      {"question", 20},
                                                      {"accuracyLearn", Parse("{'answered': 10, 'correct': 10}")}}));
    }
    State::SetJsonProperty("timesTablesData", tables, "tables");
  }
  void Set(const char* table, const char* member, bool value) {
    Json tables = State::GetJsonProperty("timesTablesData", "tables").Copy();
    tables[table].Set(member, value);
    State::SetJsonProperty("timesTablesData", tables, "tables");
  }
  static Json Table(const char* key) { return State::GetJsonProperty("timesTablesData", "tables")[key]; }
  void LearnLastTable(int rightAnswers, int wrongAnswers) {
    std::vector<int> grades(size_t(rightAnswers), 0);
    grades.insert(grades.end(), size_t(wrongAnswers), 1);
    SceneParameters::conceptId = 12;
    SceneParameters::tablesQuestion = 20;
    RecordNew("learn", Answers(grades));
  }
};

TEST_F(TimesTables, AreMasteredAboveNinetyPercent) {
  MasterAllButTheLast();
  LearnLastTable(18, 2);
  EXPECT_EQ(Table("12")["mastered"], Json(false));
  LearnLastTable(19, 1);
  EXPECT_EQ(Table("12")["mastered"], Json(true));
}

TEST_F(TimesTables, AreUnlockedAndOnRecordOnceAllAreMastered) {
  MasterAllButTheLast();
  LearnLastTable(19, 1);
  for (auto key : {"1", "12"}) EXPECT_EQ(Table(key)["locked"], Json(false)) << key;
  EXPECT_EQ(RecordManager::GetRecord<int>("timesTablesMastered", "tables"), 12);
  EXPECT_EQ(RecordManager::GetRecord<std::string>("trickiestTable", "tables"), "12x")
      << "it's the only one with a mistake";
}

// The day's first exercise also has a message about the streak, which mustn't replace this one.
TEST_F(TimesTables, AreCelebratedEvenAfterTheFirstExerciseOfTheDay) {
  MasterAllButTheLast();
  LearnLastTable(20, 0);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 1) << "it must be the first exercise of a streak";
  EXPECT_EQ(SceneParameters::mainMenuMessageType, "tableMastered");
}

TEST_F(TimesTables, AreAllUnlockedAfterTheLastEvenIfAnAdultUnlockedOneBefore) {
  MasterAllButTheLast();
  Set("5", "locked", false);  // by an adult
  LearnLastTable(20, 0);
  for (auto key : {"1", "5", "12"}) EXPECT_EQ(Table(key)["locked"], Json(false)) << key;

  Set("1", "locked", true);
  LearnLastTable(20, 0);
  EXPECT_EQ(Table("1")["locked"], Json(true)) << "a table that an adult locks later stays locked";
}

// An adult has locked table 7, and mastering 12 locks that, too, so no table would be left. The list of tables would
// unlock them all, but only when the child opens it, and until then, the challenge would be refused.
TEST_F(TimesTables, AreUnlockedOnceTheTablesAnAdultLeftUnlockedAreMastered) {
  MasterAllButTheLast();
  Set("7", "mastered", false);
  LearnLastTable(20, 0);
  EXPECT_EQ(Table("12")["mastered"], Json(true));
  for (auto key : {"7", "12"}) EXPECT_EQ(Table(key)["locked"], Json(false)) << key;
}

TEST_F(TimesTables, AreNotMasteredIfTheDatabaseFails) {
  MasterAllButTheLast();
  QuestionDAO::Instance->database->DeleteAll<Question>();
  LearnLastTable(20, 0);
  EXPECT_EQ(Table("12")["mastered"], Json(false));
}

TEST_F(TimesTables, KeepTheLastTwoChallenges) {
  MasterAllButTheLast();
  // A challenge has no single answers. For each of the 12 tables, it passes the number of answers as a question number.
  auto playChallenge = [](int answered, int correct) {
    auto responses = Answers(std::vector<int>(12, 0), 1);
    const std::vector<Question> right(12, QuestionOf(1, correct));
    for (QuestionResponse& response : responses) response.question->question_number = answered;
    SceneParameters::exercise = "challenge";
    Finish(WorkRecordManager::RecordExerciseInWorkRecords("challenge", 1, responses, right, 0));
  };
  playChallenge(4, 3);
  playChallenge(6, 5);
  EXPECT_EQ(Table("7")["accuracy60sPrev"], Parse("{'answered': 4, 'correct': 3}"));
  EXPECT_EQ(Table("7")["accuracy60sLast"], Parse("{'answered': 6, 'correct': 5}"));
  EXPECT_EQ(RecordManager::GetRecord<int>("best60Score", "tables"), 12 * 5 / 2)
      << "each question counts for two tables";
  EXPECT_EQ(Work().at(0)["exercises"].Size(), 2);
}

TEST_F(TimesTables, RaiseTheBelt) {
  // The first belt takes 60 stars, and each further one 50 more. A child who has a belt keeps it.
  constexpr int noBelt = -1;
  for (auto [stars, belt] :
       {std::pair(5, noBelt), {59, noBelt}, {60, 0}, {109, 0}, {110, 1}, {59, 1}, {1359, 25}, {1360, 26}, {9999, 26}}) {
    WorkRecordManager::UpdateTimesTablesLevel(stars);
    EXPECT_EQ(Number("timesTablesLevel"), belt) << stars;
  }
}
