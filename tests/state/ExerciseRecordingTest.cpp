#include "StateFixture.h"
#include "state/StateConnections.h"
#include "state/progress/RecordManager.h"
#include "state/progress/StreakManager.h"

class ExerciseRecording : public StateFixture {
 protected:
  const decltype(AppHooks::UpdateBadgeProgress) hookBefore = AppHooks::UpdateBadgeProgress;
  ~ExerciseRecording() { AppHooks::UpdateBadgeProgress = hookBefore; }

  static std::vector<int> Numbers(const char* property) {
    return State::GetJsonPropertyList<int>(property, "versioned");
  }
};

TEST_F(ExerciseRecording, CountsTheFirstRunUntilABetterOneReplacesIt) {
  const std::vector<int> sevenOfTen = {0, 0, 1, 0, 0, 1, 0, 0, 1, 0};
  const std::vector<int> tenOfTen(10, 0);
  const std::vector<QuestionResponse> responses = Answers(sevenOfTen);
  State::SetJsonProperty("trickyQuestions", std::vector{12001, 12003, 99}, "versioned");
  Record("xADay", responses, 9);

  Json day = Work().at(0);
  EXPECT_EQ(day["date"], Json("2026-03-10 00:00:00"));
  EXPECT_EQ(day["points"], Json(9));
  EXPECT_EQ(day["secondsOnXADay"], Json(250));
  EXPECT_EQ(day["accuracyOnXADay"], Json(0.7));
  EXPECT_EQ(day["streakToday"], Json(1));
  EXPECT_EQ(day["kelvraAgeToday"], Json("0"));
  EXPECT_EQ(Numbers("trickyQuestions"), (std::vector{12003, 99}));
  EXPECT_EQ(Number("totalStarsEarned"), 9);

  Clock::Skip(std::chrono::minutes(5));
  SceneParameters::preImprovingScoreQuestionResponses = responses;
  Record("xADay", Answers(tenOfTen), 12);
  day = Work().at(0);
  EXPECT_EQ(day["pointsOnXADay"], Json(12));
  EXPECT_EQ(day["timesDoneOnXADay"], Json(1));
  EXPECT_EQ(State::GetJsonProperty("exercisesCompletedByTypeId", "versioned"), Parse("{'1': 1}"));
  EXPECT_EQ(Number("totalStarsEarned"), 12);
  EXPECT_EQ(Numbers("questionAnsweredArray").size(), 10) << "questions that were already right only count once";
  EXPECT_EQ(day["exercises"].Size(), 2);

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
  EXPECT_THAT(updatedBadges,
              testing::UnorderedElementsAre("OLYMPICGOLDNEWTHISWEEK", "MOVEXADAY", "NEWTHISWEEKSCOMPLETED", "STREAK",
                                            "WEEKENDSTREAK", "WEEKDAYSTREAK", "CLEARTRICKYQUESTIONS"));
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

TEST_F(ExerciseRecording, CountsEachKindOfExercise) {
  for (int topic : {1, 2, 3, 7, 2}) RecordNew("powerUp", Answers({0}), 1, topic);
  EXPECT_EQ(Numbers("powerUpsCompleted"), (std::vector{2, 3, 7}));
  EXPECT_EQ(Work().at(0)["powerUpTopics"], Parse("[1, 2, 3, 7, 2]"));

  for (int i = 0; i < 3; ++i) RecordNew("xADay", Answers({0}));
  RecordNew("powerUp", Answers({0}));
  EXPECT_EQ(Number("xADayCountBeforePU"), 0);
  EXPECT_EQ(Number("xADayCountBeforeNTW"), 3);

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
  EXPECT_EQ(quarters, (std::vector{2, 3, 4, 5, 5}));

  RecordNew("revise", Answers({0}));
  EXPECT_EQ(Number("revisedTimes"), 1);

  RecordNew("wordsTest", Answers({0}), 1, 12);
  EXPECT_EQ(Number("currentQuarter"), 1);
  EXPECT_EQ(Number("revisedTimes"), 0);
  EXPECT_EQ(Work().at(0)["testsPassedWords"], Parse("[12]"));
}

TEST_F(ExerciseRecording, RemembersMistakes) {
  OpenDatabases();
  auto mistakes = [] { return State::GetConceptMistakes()[12]; };
  auto responses = Answers({2, 0}, 12, 14);
  responses.push_back({});  // a response without a question
  RecordNew("revise", responses);
  EXPECT_EQ(mistakes().mistakeIds, std::vector<int64_t>{12014});
  EXPECT_EQ(mistakes().questionNumber, 16);
  EXPECT_EQ(mistakes().mistakeCount, 2 - 1) << "two mistakes count as 2, and a right answer as -1";

  SceneParameters::preImprovingScoreQuestionResponses = responses;
  Record("revise", Answers({0, 0}, 12, 14));
  EXPECT_TRUE(mistakes().mistakeIds.empty());
  EXPECT_EQ(mistakes().mistakeCount, -2) << "the first run no longer counts";

  for (int lastQuestion : {19, 20}) {
    RecordNew("xADay", Answers({1}, 12, lastQuestion));
    EXPECT_EQ(mistakes().questionNumber, 11) << "after the last question, it starts again";
  }

  // Added extras and times tables don't count.
  const std::string before = State::GetJsonProperty("conceptMistakes", "versioned").Write();
  RecordNew("addedExtra", Answers({1}));
  SetProduct(Constants::TABLES);
  RecordNew("learn", Answers({1}));
  SetProduct(Constants::MATHS);
  EXPECT_EQ(State::GetJsonProperty("conceptMistakes", "versioned").Write(), before);
}

TEST_F(ExerciseRecording, GivesStarsEvenIfMarkingParametersAreDamaged) {
  ASSERT_TRUE(Files::Write(folder.path / "packaged/MarkingParametersMaths", "{"));
  Record("xADay", Answers({0, 0}));
  EXPECT_EQ(Number("totalStarsEarned"), 2);
}

TEST_F(ExerciseRecording, RaisesTheLearningAge) {
  OpenDatabases();
  // Returns the learning age after this concept's lesson, and the view that opens next, if there's one.
  auto completeLesson = [](const char* learningAge, int conceptId) {
    State::SetJsonProperty("kelvraAge", Decimal::Parse(learningAge, 0), "versioned");
    SceneParameters::viewToShow = "";
    SceneParameters::conceptId = conceptId;
    RecordNew("newThisWeek", Answers({0}), 1, conceptId);
    return State::GetJsonProperty("kelvraAge", "versioned", "") + SceneParameters::viewToShow;
  };
  EXPECT_EQ(completeLesson("6.5", 12), "6.75");
  EXPECT_EQ(completeLesson("6.5", 13), "7");
  EXPECT_EQ(completeLesson("6.25", 13), "7")
      << "a concept that was skipped because a teacher had set it mustn't come up again";
  EXPECT_EQ(completeLesson("6.91", 14), "7AppCompletion") << "or the last lesson would be repeated forever";
  EXPECT_EQ(completeLesson("7.5", 14), "7.5AppCompletion");
  EXPECT_EQ(completeLesson("7", 14), "7AppCompletion");
  EXPECT_EQ(Work().at(0)["kelvraAgeToday"], Json("7"));

  EXPECT_TRUE(State::GetJsonProperty(StateKeys::appCompletionMessageShown));
  EXPECT_EQ(completeLesson("6.5", 12), "6.75");
  EXPECT_FALSE(State::GetJsonProperty(StateKeys::appCompletionMessageShown)) << "there are new lessons again";

  QuestionDAO::Instance->database->DeleteAll<Concept>();
  EXPECT_EQ(completeLesson("6.5", 12), "6.5") << "nothing is completed if the database fails";
}

TEST_F(ExerciseRecording, CompletesAssignmentsThatAreDue) {
  OpenDatabases();
  Clock::SetTimeZone(std::chrono::hours(-5));  // has no effect, because the dates of assignments are in UTC
  constexpr int dueInAMinute = 1, dueAMinuteAgo = 2;
  for (auto [id, date] : {std::pair(dueInAMinute, "2026-03-10 15:01:00"), {dueAMinuteAgo, "2026-03-10 14:59:00"}}) {
    QuestionDAO::Instance->InsertAssignments({{.id = id, .concept_id = 12, .user_id = 7, .date_to_show = date}});
  }
  SceneParameters::conceptId = 12;
  Record("addedExtra", Answers({0}));

  const auto assignments = QuestionDAO::Instance->GetAssignmentsFromIds({dueInAMinute, dueAMinuteAgo});
  ASSERT_EQ(assignments.size(), 2);
  for (const auto& assignment : assignments) EXPECT_EQ(assignment.completed, assignment.id == dueAMinuteAgo);
  const Json stored = StudentDAO::Instance->GetCurrentStateFromDatabaseForStudentWithId(7);
  EXPECT_EQ(stored["maths"]["workDuringWeek"][0]["points"], Json(1)) << "it must be stored before the backend replies";
}

TEST_F(ExerciseRecording, CompletesTheChosenAssignmentIfTwoHaveTheSameConcept) {
  OpenDatabases();
  for (int id : {1, 2}) {
    QuestionDAO::Instance->InsertAssignments(
        {{.id = id, .concept_id = 12, .user_id = 7, .date_to_show = fmt::format("2026-03-0{} 00:00:00", id)}});
  }
  SceneParameters::conceptId = 12;
  SceneParameters::assignmentId = 2;
  for (auto [isFirstCompleted, isSecondCompleted] : {std::pair(false, true), {true, true}}) {
    RecordNew("addedExtra", Answers({0}));
    const auto assignments = QuestionDAO::Instance->GetAssignmentsFromIds({1, 2});
    ASSERT_EQ(assignments.size(), 2);
    EXPECT_EQ(assignments[0].completed, isFirstCompleted);
    EXPECT_EQ(assignments[1].completed, isSecondCompleted);
  }
}

TEST_F(ExerciseRecording, CompletesSpellingAssignmentsAfterTheLastQuarter) {
  SetProduct(Constants::SPELL);
  OpenDatabases();
  SceneParameters::conceptId = 12;
  for (auto [exercise, isCompleted] :
       {std::pair("addedExtra", false), {"addedExtraTest", true}, {"addedExtraQuestionOnly", true}}) {
    QuestionDAO::Instance->InsertAssignments(
        {{.id = 1, .concept_id = 12, .user_id = 7, .date_to_show = "2026-03-10 14:00:00"}});
    RecordNew(exercise, Answers({0}));
    EXPECT_EQ(QuestionDAO::Instance->GetAssignmentsFromIds({1}).at(0).completed, isCompleted) << exercise;
  }
  EXPECT_EQ(Number("currentQuarterAddedExtras"), 1) << "the questions alone don't count towards another assignment";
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
  for (auto key : {"1", "12"}) EXPECT_EQ(Table(key)["locked"], Json(false)) << "all tables must be unlocked again";
  EXPECT_EQ(RecordManager::GetRecord<int>("timesTablesMastered", "tables"), 12);
  EXPECT_EQ(RecordManager::GetRecord<std::string>("trickiestTable", "tables"), "12x");
}

TEST_F(TimesTables, AreCelebratedEvenAfterTheFirstExerciseOfTheDay) {
  MasterAllButTheLast();
  LearnLastTable(20, 0);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 1);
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
