#include "StateFixture.h"
#include "state/document/CurrentStateChecker.h"
#include "state/progress/StreakManager.h"

class WorkRecords : public StateFixture {
 protected:
  // Returns a document with exercises on these days, each at one of these seconds of the day.
  static Json Document(const std::vector<std::pair<int, std::vector<int>>>& days, int stars = 0, int64_t saved = 0) {
    Json list = Json::List();
    for (auto& [daysAgo, times] : days) {
      int64_t start = Days::TodayStart() - daysAgo * Days::length;
      Json exercises = Json::List();
      for (int time : times) {
        exercises.Add(Json::Object({{"exerciseTypeId", 1}, {"points", 5}, {"unixTimestamp", start + time}}));
      }
      list.Add(WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(
          Json::Object({{"unixTimestamp", start}, {"exercises", exercises}})));
    }
    return Json::Object(
        {{"maths",
          Json::Object({{"totalStarsEarned", stars}, {"saveTimestampUnix", saved}, {"workDuringWeek", list}})}});
  }
  // Describes the days as text: "0: 100 300, 10: 5" means seconds 100 and 300 today, and second 5 ten days ago.
  static std::string Outline(const Json& days) {
    std::string text;
    for (auto& day : days.Items()) {
      int64_t start = day.Get<int64_t>("unixTimestamp", 0);
      text += fmt::format("{}{}:", text.empty() ? "" : ", ", (Days::TodayStart() - start) / Days::length);
      for (auto& each : day["exercises"].Items()) {
        text += fmt::format(" {}", each.Get<int64_t>("unixTimestamp", 0) - start);
      }
    }
    return text;
  }
};

TEST_F(WorkRecords, DescribeAnExercise) {
  auto data =
      WorkRecordManager::CreateExerciseData("xADay", 9, Answers({0, 0, 2}), {QuestionOf(12, 1), QuestionOf(12, 2)});
  EXPECT_EQ(data, Json::Object({{"exerciseTypeId", 1},
                                {"points", 9},
                                {"unixTimestamp", Days::Now()},
                                {"accuracy", 0.66},
                                {"timeSpent", 75},
                                {"questionCount", 3},
                                {"questionIds", Json::List()},
                                {"allQuestionIds", Json::List({12001, 12002, 12003})}}));

  auto responses = Answers({1, 1}, 13);
  responses[0].markedTricky = true;
  responses[1].question.reset();
  data = WorkRecordManager::CreateExerciseData("words", 0, responses, {});
  EXPECT_EQ(data["topic"], Json(13)) << "no answer was right, so it's the topic of the first question";
  EXPECT_EQ(data["questionIds"], Json::List({13001}));
  EXPECT_EQ(data["allQuestionIds"], Json::List({13001, nullptr}));
  EXPECT_EQ(data["accuracy"], Json(0.0));

  data = WorkRecordManager::CreateExerciseData("trickyQuestions", 1, responses, {QuestionOf(12, 4)});
  EXPECT_EQ(data["questionIds"], Json::List({12004}));
  EXPECT_FALSE(data.Has("allQuestionIds"));
}

TEST_F(WorkRecords, CountChallengesByTheirTables) {
  std::vector<QuestionResponse> answered = Answers({0, 0});
  answered[0].question->question_number = 40;
  answered[1].question->question_number = 20;
  auto data = WorkRecordManager::CreateExerciseData("challenge", 3, answered, {QuestionOf(1, 25), QuestionOf(2, 15)});
  EXPECT_EQ(data.Write(), fmt::format(R"({{"exerciseTypeId":10,"points":20,"unixTimestamp":{},"accuracy":0.66,)"
                                      R"("timeSpent":60,"questionCount":30}})",
                                      Days::Now()));
  EXPECT_EQ(SceneParameters::exerciseTimestamp, -1);
  Json day = Json::Object({{"exercises", Json::List({data})}});
  EXPECT_EQ(WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(day)["pointsOnChallenge"], Json(4));
}

TEST_F(WorkRecords, SumUpTheDay) {
  Json day = Parse(
      "{'pointsOnGames': 6, 'pointsOnAdmin': 2, 'timesDoneOnRevise': 1, 'exercises': ["
      "{'exerciseTypeId': 1, 'points': 5, 'timeSpent': 10, 'accuracy': 0.5, 'improved': true},"
      "{'exerciseTypeId': 1, 'points': 9, 'timeSpent': 250, 'accuracy': 0.7},"
      "{'exerciseTypeId': 1, 'points': 1, 'timeSpent': 50, 'accuracy': 0.5},"
      "{'exerciseTypeId': 2, 'points': 4, 'topic': 12}, {'exerciseTypeId': 0, 'points': 100}]}");
  WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(day);
  day.Remove("exercises");
  EXPECT_EQ(day, Json::Object({{"pointsOnGames", 6},
                               {"pointsOnAdmin", 2},
                               {"timesDoneOnRevise", 1},
                               {"timesDoneOnXADay", 2},
                               {"pointsOnXADay", 10},
                               {"secondsOnXADay", 300},
                               {"accuracyOnXADay", 0.6},
                               {"timesDoneOnNTW", 1},
                               {"pointsOnNTW", 4},
                               {"accuracyOnNTW", 0.0},
                               {"newTopics", Json::List({12})},
                               {"newTopic", 12},
                               {"points", 22},
                               {"saveTimestamp", Days::Now()}}));
}

TEST_F(WorkRecords, KeepTheLastFourWeeks) {
  std::vector<std::pair<int, std::vector<int>>> days;
  for (int ago = 40; ago >= 0; --ago) days.push_back({ago, {}});
  auto kept = WorkRecordManager::TrimWorkRecords(Document(days)["maths"]["workDuringWeek"].Items());
  EXPECT_EQ(kept.size(), 28);
  EXPECT_EQ(kept[0]["unixTimestamp"], Json(Days::TodayStart()));

  PassDays(-60);  // the clock has been set back, so all of these days are in the future
  kept.push_back(Json::Object({{"unixTimestamp", Days::TodayStart()}, {"points", 3}}));
  kept = WorkRecordManager::TrimWorkRecords(kept);
  EXPECT_EQ(kept.size(), 28);
  EXPECT_EQ(kept.back()["unixTimestamp"], Json(Days::TodayStart())) << "today's work was cut off";
  EXPECT_EQ(WorkRecordManager::StarsOfLastSevenDays(kept), 3);
}

// --- Two devices

TEST_F(WorkRecords, AreMergedDayByDay) {
  struct Case {
    std::vector<std::pair<int, std::vector<int>>> base, other;
    std::string merged;
    bool modified;
  };
  for (auto& [base, other, merged, modified] : std::vector<Case>{
           {{{0, {100, 300}}}, {{0, {100, 200}}}, "0: 100 200 300", true},
           {{{0, {100}}, {1, {5}}}, {{0, {100}}, {1, {5}}}, "0: 100, 1: 5", false},
           {{{0, {100}}}, {{10, {5}}, {40, {5}}}, "0: 100, 10: 5", true},
           {{{0, {100}}, {35, {5}}}, {{0, {100}}}, "0: 100", false},
           {{{3, {100}}}, {{2, {100}}, {4, {100}}}, "2: 100, 3: 100, 4: 100", true},
       }) {
    auto [days, changed] = WorkRecordManager::CompareAndMergeWorkRecords(Document(base), Document(other), "maths");
    EXPECT_EQ(Outline(days), merged);
    EXPECT_EQ(changed, modified) << merged;
  }
  EXPECT_TRUE(WorkRecordManager::CompareAndMergeWorkRecords(Document({}), Json::Object(), "maths").first.IsNull());
}

TEST_F(WorkRecords, MergeTopicsOnlyWithWorkAndDropReplacedExercises) {
  auto merge = [](Json base, Json other, const char* baseMore) {
    Json day = Parse(baseMore);
    Json days = base["maths"]["workDuringWeek"];
    for (auto& [name, value] : day.Members()) days[0].Set(name, value);
    base["maths"].Set("workDuringWeek", days);
    Json otherDays = other["maths"]["workDuringWeek"];
    otherDays[0].Set("powerUpTopics", Parse("[5, 7]"));
    other["maths"].Set("workDuringWeek", otherDays);
    return WorkRecordManager::CompareAndMergeWorkRecords(base, other, "maths");
  };
  EXPECT_EQ(merge(Document({{0, {1}}}), Document({{0, {1, 2}}}), "{'powerUpTopics': [3, 5]}").first[0]["powerUpTopics"],
            Parse("[3, 5, 7]"));
  EXPECT_FALSE(merge(Document({{0, {1}}}), Document({{0, {1}}}), "{'powerUpTopics': [3, 5]}").second);

  auto [days, modified] = merge(Document({{0, {}}}), Document({{0, {2}}}),
                                "{'exercises': [{'unixTimestamp': -2, 'improved': true}, {'unixTimestamp': 9}]}");
  EXPECT_TRUE(modified);
  EXPECT_EQ(days[0]["exercises"], Parse("[{'unixTimestamp': 9}]"));

  const std::string improved =
      fmt::format("{{'exercises': [{{'unixTimestamp': 9, 'replacedTimes': [{}]}}]}}", Days::TodayStart() + 2);
  EXPECT_FALSE(merge(Document({{0, {}}}), Document({{0, {2}}}), improved.c_str()).second);
}

// One device has improved the exercise that was done at second 2, and was put away on the results screen. The other
// device only has the first attempt.
TEST_F(WorkRecords, MergeWithoutDuplicatingAnImprovedExercise) {
  const int64_t today = Days::TodayStart();
  const Json replaced = Json::Object({{"unixTimestamp", -2}, {"improved", true}});
  const Json better = Json::Object({{"unixTimestamp", today + 9}, {"replacedTimes", Json::List({today + 2})}});
  Json improved = Document({{0, {}}});
  Json days = improved["maths"]["workDuringWeek"];
  days[0].Set("exercises", Json::List({replaced, better}));
  improved["maths"].Set("workDuringWeek", days);

  const Json other = Document({{0, {2, 5}}});
  for (auto& [base, compared] : {std::pair(improved, other), std::pair(other, improved)}) {
    EXPECT_EQ(Outline(WorkRecordManager::CompareAndMergeWorkRecords(base, compared, "maths").first), "0: 5 9");
  }
}

// The tablet had no network. The computer has earned more stars on the same day, but none from games.
TEST_F(WorkRecords, MergeIncludingStarsFromGames) {
  State::currentState = Document({{0, {100}}}, 5);
  CurrentStateManager::AddStars(3);
  CurrentStateManager::UpdateTodaysWorkRecordForGames(3, 60);
  const Json tablet = State::currentState, computer = Document({{0, {200, 300}}}, 10);
  for (auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
    State::currentState = device.Copy();
    CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(State::currentState, server);
    EXPECT_EQ(State::StarsEarnedToday(), 18);
    EXPECT_EQ(Number("totalStarsEarned"), 18);
  }
}

TEST_F(WorkRecords, ComeFromTheDocumentWithMoreStars) {
  struct Case {
    int deviceStars, serverStars, deviceSaved, serverSaved;
    bool serverWins;
  };
  for (auto& each :
       {Case{120, 100, 1, 2, false}, {100, 120, 2, 1, true}, {100, 100, 1, 2, true}, {100, 100, 2, 2, false}}) {
    Json device = Document({{0, {100}}}, each.deviceStars, each.deviceSaved);
    Json server = Document({{0, {200}}}, each.serverStars, each.serverSaved);
    device["maths"].Set("pet", "cat");
    server["maths"].Set("pet", "dog");
    device.Set("spell", Json::Object({{"own", 1}}));
    server.Set("english", Json::Object({{"own", 2}}));
    std::string before = server.Write();
    auto [merged, changed] = CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(device, server);
    EXPECT_TRUE(changed);
    EXPECT_EQ(merged["maths"]["pet"], Json(each.serverWins ? "dog" : "cat"));
    EXPECT_EQ(Outline(merged["maths"]["workDuringWeek"]), "0: 100 200") << "no work may be lost";
    EXPECT_EQ(merged["spell"], Parse("{'own': 1}"));
    EXPECT_EQ(merged["english"], Parse("{'own': 2}"));
    EXPECT_EQ(server.Write(), before);
  }
  Json same = Document({{0, {100}}}, 5, 5);
  EXPECT_FALSE(CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(same, same.Copy()).second);
  EXPECT_FALSE(CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(same, {}).second);
}

TEST_F(WorkRecords, PurchasesWinEvenIfTheOtherCopyWasSavedLater) {
  Json bought = Document({}, 100, 1), leftOpen = Document({}, 100, 2);
  bought["maths"].Set("points", 60);
  leftOpen["maths"].Set("points", 100);
  for (auto& [device, server] : {std::pair(bought, leftOpen), std::pair(leftOpen, bought)}) {
    const Json merged =
        CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(device.Copy(), server).first;
    EXPECT_EQ(merged["maths"].Get("points", 0), 60);
  }
}

// Each exercise earns five stars. Five were spent before the two copies started to differ.
TEST_F(WorkRecords, AddTheirStarsToTheMergedCopy) {
  Json tablet = Document({{0, {100, 200, 300}}, {1, {5}}}, 20), computer = Document({{0, {100, 400}}, {1, {5}}}, 15);
  tablet["maths"].Set("points", 15);
  computer["maths"].Set("points", 10);
  for (auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
    Json merged = device.Copy();
    for (int times = 0; times < 2; ++times) {
      CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(merged, server);
      EXPECT_EQ(merged["maths"].Get("totalStarsEarned", 0), 25);
      EXPECT_EQ(merged["maths"].Get("points", 0), 20);
    }
  }
}

// The child used the tablet on a journey. Since then, it has been in its bag, while the child worked on the computer.
TEST_F(WorkRecords, MergedCopyIncludesStarsFromEarlierWeeks) {
  Json tablet = Document({{9, {100, 200}}}, 10), computer = Document({{8, {5}}, {7, {5}}, {1, {5}}, {0, {5}}}, 20);
  for (auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
    Json merged = device.Copy();
    CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(merged, server);
    EXPECT_EQ(merged["maths"].Get("totalStarsEarned", 0), 30);
  }
}

// The school's tablet had no network in the last week of term. Then came six weeks of holidays.
TEST_F(WorkRecords, MergedCopyIncludesStarsFromDeletedDays) {
  struct Case {
    const char *what, *tablet, *computer;
    int stars;
  };
  for (auto& [what, tablet, computer, stars] : std::vector<Case>{
           {"both count", "'totalStarsEarned': 130, 'starsByDevice': {'1': 40, '2': 30}",
            "'totalStarsEarned': 170, 'starsByDevice': {'1': 10, '2': 100}", 200},
           {"one has not begun to count", "'totalStarsEarned': 130",
            "'totalStarsEarned': 90, 'starsByDevice': {'2': 30}", 130},
           {"an older version has added them without counting", "'totalStarsEarned': 140, 'starsByDevice': {'2': 30}",
            "'totalStarsEarned': 130, 'starsByDevice': {'2': 40}", 140}}) {
    auto document = [](const char* members) {
      return Parse(fmt::format("{{'maths': {{'points': 50, 'workDuringWeek': [], {}}}}}", members));
    };
    for (auto& [device, server] :
         {std::pair(document(tablet), document(computer)), std::pair(document(computer), document(tablet))}) {
      const Json merged = device.Copy();
      CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(merged, server);
      EXPECT_EQ(merged["maths"].Get("totalStarsEarned", 0), stars) << what;
      EXPECT_FALSE(CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(merged, server).second);
    }
  }
}

// While the clock is ahead, the app deletes this week's days as too old, but keeps their stars. When the server's copy
// brings the days back, their stars mustn't be added again.
TEST_F(WorkRecords, DontAddStarsTwiceAfterTheClockWasAhead) {
  OpenDatabases();
  RecordNew("revise", Answers({0, 0, 0}));
  UserManager::SaveStudentOnDevice();
  const Json server = State::currentState.Copy();
  PassDays(40);
  UserManager::SaveStudentOnDevice();
  PassDays(-40);
  CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(State::currentState, server);
  EXPECT_EQ(Work().size(), 1);
  EXPECT_EQ(Number("totalStarsEarned"), 3);
  EXPECT_EQ(Number("points"), 3);
}

// Maths and English were used on one tablet without a network. English has more stars, but doesn't know about the new
// streak savers.
TEST_F(WorkRecords, MergedCopyHasTheStreakSaversOfTheLatestStreak) {
  const int today = int(Days::Today());
  auto document = [=](int stars, int lastDay, int savers) {
    const Json streak = Json::Object({{"currentStreak", 3}, {"start", today - 5}, {"workLastDone", lastDay}});
    return Json::Object({{"universal", Json::Object({{"totalStarsEarned", stars},
                                                     {"streakMaths", streak},
                                                     {"streakSaverMaths", Json::Object({{"remaining", savers}})}})}});
  };
  for (bool isDeviceLater : {true, false}) {
    Json device = document(110, today, 2), server = document(120, today - 1, 1);
    if (!isDeviceLater) std::swap(device, server);
    Json merged = CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(device, server).first;
    EXPECT_EQ(merged["universal"]["streakSaverMaths"].Get("remaining", 0), 2);
  }
}

// On a journey, a child starts using two of our apps, and neither knows about the other.
TEST_F(WorkRecords, MergeWithAStreakThatOnlyOneCopyHas) {
  auto document = [](const char* streak, int stars) {
    const Json days =
        Json::Object({{"currentStreak", 3}, {"start", Days::Today() - 2}, {"workLastDone", Days::Today()}});
    return Json::Object({{"universal", Json::Object({{"totalStarsEarned", stars}, {streak, days}})}});
  };
  for (int stars : {10, 30}) {
    const Json merged = CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(
                            document("streakMaths", stars), document("streakEnglish", 20))
                            .first;
    for (const char* streak : {"streakMaths", "streakEnglish"})
      EXPECT_EQ(merged["universal"][streak].Get("currentStreak", 0), 3) << streak << stars;
  }
}

// The tablet had no network when the child chose. Since then, the computer was only opened, and reported a lost streak.
TEST_F(WorkRecords, OpeningOneDeviceDoesntUndoChoicesOnAnother) {
  OpenDatabases();
  State::SetJsonProperty("colour", "red", "versioned");
  State::UpdateTodaysWorkRecordForGames(5, 60);
  UserManager::SaveStudentOnDevice();
  Json tablet = State::currentState.Copy();
  Clock::Skip(std::chrono::hours(1));
  State::SetJsonProperty("colour", "blue", "maths", tablet);

  Clock::Skip(std::chrono::days(7));  // so that the work no longer belongs to this week
  UserManager::SaveStudentOnDevice();
  Student found{.id = 7, .username = "mia", .json = State::currentState.Write()};
  UserManager::NullParentAndStudent(true);
  StudentDAO::Instance->InsertOrUpdateStudent(found, true);
  SignIn(found);
  State::SetJsonProperty("colour", "red", "versioned");
  StreakManager::ResetStreak();
  UserManager::SaveStudentOnDevice();
  CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(tablet, State::currentState);
  EXPECT_EQ(tablet["maths"].Get("colour", ""), "blue");
}
