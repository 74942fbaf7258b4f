#include "StateFixture.h"
#include "state/progress/StreakManager.h"

class WorkRecords : public StateFixture {
 protected:
  struct Workday {
    int daysAgo;
    std::vector<int> exerciseTimes;  // each is a second of the day
  };
  static Json Document(const std::vector<Workday>& workdays, int stars = 0, int64_t saveTimestamp = 0) {
    Json days = Json::List();
    for (const auto& [daysAgo, exerciseTimes] : workdays) {
      const int64_t start = Days::TodayStart() - daysAgo * Days::length;
      Json exercises = Json::List();
      for (const int time : exerciseTimes) {
        exercises.Add(Json::Object({{"exerciseTypeId", 1}, {"points", 5}, {"unixTimestamp", start + time}}));
      }
      const Json day = Json::Object({{"unixTimestamp", start}, {"exercises", exercises}});
      days.Add(WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(day));
    }
    const Json maths =
        Json::Object({{"totalStarsEarned", stars}, {"saveTimestampUnix", saveTimestamp}, {"workDuringWeek", days}});
    return Json::Object({{"maths", maths}});
  }
  // Sets members of the document's first day, such as "{'powerUpTopics': [5]}".
  static void SetInFirstDay(const Json& document, const std::string& members) {
    const Json days = document["maths"]["workDuringWeek"];
    Json firstDay = days[0];
    for (const auto& [name, value] : Parse(members).Members()) firstDay.Set(name, value);
    document["maths"].Set("workDuringWeek", days);
  }
  // Describes the days as text: "0: 100 300, 10: 5" means seconds 100 and 300 today, and second 5 ten days ago.
  static std::string Outline(const Json& days) {
    std::string text;
    for (const Json& day : days.Items()) {
      const int64_t start = day.Get<int64_t>("unixTimestamp", 0);
      const int64_t daysAgo = (Days::TodayStart() - start) / Days::length;
      if (!text.empty()) text += ", ";
      text += fmt::format("{}:", daysAgo);
      for (const Json& exercise : day["exercises"].Items())
        text += fmt::format(" {}", exercise.Get<int64_t>("unixTimestamp", 0) - start);
    }
    return text;
  }
};

TEST_F(WorkRecords, DescribeAnExercise) {
  constexpr int secondsPerAnswer = 25;
  const auto responses = Answers({0, 0, 2}, /*topic=*/12, /*firstNumber=*/1, secondsPerAnswer);
  const Json data =
      WorkRecordManager::CreateExerciseData("xADay", 9, responses, {QuestionOf(12, 1), QuestionOf(12, 2)});
  EXPECT_EQ(data, Json::Object({{"exerciseTypeId", 1},
                                {"points", 9},
                                {"unixTimestamp", Days::Now()},
                                {"accuracy", 0.66},
                                {"timeSpent", 3 * secondsPerAnswer},
                                {"questionCount", 3},
                                {"questionIds", Json::List()},  // only those that the child has marked as tricky
                                {"allQuestionIds", Json::List({12001, 12002, 12003})}}));
}

TEST_F(WorkRecords, DescribeAnExerciseWithoutRightAnswers) {
  auto responses = Answers({1, 1}, /*topic=*/13);
  responses[0].markedTricky = true;
  responses[1].question.reset();
  const Json data = WorkRecordManager::CreateExerciseData("words", 0, responses, {});
  EXPECT_EQ(data["topic"], Json(13)) << "no answer was right, so it's the topic of the first question";
  EXPECT_EQ(data["questionIds"], Json::List({13001})) << "the child has marked this question as tricky";
  EXPECT_EQ(data["allQuestionIds"], Json::List({13001, nullptr}));
  EXPECT_EQ(data["accuracy"], Json(0.0));
}

TEST_F(WorkRecords, ListTheTrickyQuestionsThatWereAnsweredRight) {
  const Json data =
      WorkRecordManager::CreateExerciseData("trickyQuestions", 1, Answers({1, 1}, /*topic=*/13), {QuestionOf(12, 4)});
  EXPECT_EQ(data["questionIds"], Json::List({12004}));
  EXPECT_FALSE(data.Has("allQuestionIds"));
}

// For each table, a challenge passes the number of answers as a question number. Each question counts for two tables,
// so the sums are halved.
TEST_F(WorkRecords, CountChallengesByTheirTables) {
  const std::vector<QuestionResponse> answered = {{.question = QuestionOf(1, 40)}, {.question = QuestionOf(2, 20)}};
  const std::vector<Question> right = {QuestionOf(1, 25), QuestionOf(2, 15)};
  const Json data = WorkRecordManager::CreateExerciseData("challenge", 3, answered, right);
  EXPECT_EQ(data, Json::Object({{"exerciseTypeId", 10},
                                {"points", (25 + 15) / 2},
                                {"unixTimestamp", Days::Now()},
                                {"accuracy", 0.66},
                                {"timeSpent", 60},
                                {"questionCount", (40 + 20) / 2}}));
  EXPECT_EQ(SceneParameters::exerciseTimestamp, -1) << "a challenge can't be replaced by a better one";

  Json day = Json::Object({{"exercises", Json::List({data})}});
  EXPECT_EQ(WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(day)["pointsOnChallenge"], Json(4))
      << "there must be a star for five right answers";
}

TEST_F(WorkRecords, SumUpTheDay) {
  auto exercise = [](ExerciseKind kind, const char* members) {
    Json done = Parse(members);
    done.Set("exerciseTypeId", kind.Id());
    return done;
  };
  const Json exercises = Json::List({
      exercise("xADay", "{'points': 5, 'timeSpent': 10, 'accuracy': 0.5, 'improved': true}"),  // replaced by the next
      exercise("xADay", "{'points': 9, 'timeSpent': 250, 'accuracy': 0.7}"),
      exercise("xADay", "{'points': 1, 'timeSpent': 50, 'accuracy': 0.5}"),
      exercise("newThisWeek", "{'points': 4, 'topic': 12}"),
      exercise("historical", "{'points': 100}"),  // this kind has no daily total
  });
  Json day = Parse("{'pointsOnGames': 6, 'pointsOnAdmin': 2, 'timesDoneOnRevise': 1}");
  day.Set("exercises", exercises);
  WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(day);
  day.Remove("exercises");
  EXPECT_EQ(day, Json::Object({{"pointsOnGames", 6},
                               {"pointsOnAdmin", 2},
                               {"timesDoneOnRevise", 1},
                               {"timesDoneOnXADay", 2},
                               {"pointsOnXADay", 9 + 1},
                               {"secondsOnXADay", 250 + 50},
                               {"accuracyOnXADay", 0.6},
                               {"timesDoneOnNTW", 1},
                               {"pointsOnNTW", 4},
                               {"accuracyOnNTW", 0.0},
                               {"newTopics", Json::List({12})},
                               {"newTopic", 12},
                               {"points", 6 + 2 + 10 + 4},
                               {"saveTimestamp", Days::Now()}}));
}

TEST_F(WorkRecords, KeepTheLastFourWeeks) {
  std::vector<Workday> days;
  for (int daysAgo = 40; daysAgo >= 0; --daysAgo) days.push_back({daysAgo, {}});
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
    const char* what;
    std::vector<Workday> base, other;
    std::string merged;
    bool changesBase;
  };
  const Case cases[] = {
      {"an exercise is missing today", {{0, {100, 300}}}, {{0, {100, 200}}}, "0: 100 200 300", true},
      {"both are the same", {{0, {100}}, {1, {5}}}, {{0, {100}}, {1, {5}}}, "0: 100, 1: 5", false},
      {"a day is missing, and another is too old", {{0, {100}}}, {{10, {5}}, {40, {5}}}, "0: 100, 10: 5", true},
      {"only the base has a day that's too old", {{0, {100}}, {35, {5}}}, {{0, {100}}}, "0: 100", false},
      {"days before and after are missing", {{3, {100}}}, {{2, {100}}, {4, {100}}}, "2: 100, 3: 100, 4: 100", true},
  };
  for (const auto& [what, base, other, merged, changesBase] : cases) {
    SCOPED_TRACE(what);
    const auto [days, hasChanged] =
        WorkRecordManager::CompareAndMergeWorkRecords(Document(base), Document(other), "maths");
    EXPECT_EQ(Outline(days), merged);
    EXPECT_EQ(hasChanged, changesBase);
  }
  EXPECT_TRUE(WorkRecordManager::CompareAndMergeWorkRecords(Document({}), Json::Object(), "maths").first.IsNull());
}

TEST_F(WorkRecords, MergeTopicsOnlyTogetherWithWork) {
  // The other copy has exercises at these times, and two topics.
  auto mergeWith = [](const std::vector<int>& exerciseTimes) {
    const Json base = Document({{0, {1}}});
    SetInFirstDay(base, "{'powerUpTopics': [3, 5]}");
    const Json other = Document({{0, exerciseTimes}});
    SetInFirstDay(other, "{'powerUpTopics': [5, 7]}");
    return WorkRecordManager::CompareAndMergeWorkRecords(base, other, "maths");
  };
  EXPECT_EQ(mergeWith({1, 2}).first[0]["powerUpTopics"], Parse("[3, 5, 7]"));
  EXPECT_FALSE(mergeWith({1}).second) << "the other copy has no work that's missing here";
}

// This device has replaced an exercise by a better one. The other device still has the first run, from second 2.
TEST_F(WorkRecords, DontMergeRunsThatWereReplaced) {
  const Json withFirstRun = Document({{0, {2}}});
  auto mergeInto = [&](const std::string& exercises) {
    const Json base = Document({{0, {}}});
    SetInFirstDay(base, fmt::format("{{'exercises': [{}]}}", exercises));
    return WorkRecordManager::CompareAndMergeWorkRecords(base, withFirstRun, "maths");
  };
  // Older versions of the app only marked the first run, whose time became -2.
  const auto [days, hasChanged] = mergeInto("{'unixTimestamp': -2, 'improved': true}, {'unixTimestamp': 9}");
  EXPECT_TRUE(hasChanged);
  EXPECT_EQ(days[0]["exercises"], Parse("[{'unixTimestamp': 9}]"));

  // Now the better run remembers the time of the first one.
  const int64_t firstRun = Days::TodayStart() + 2;
  EXPECT_FALSE(mergeInto(fmt::format("{{'unixTimestamp': 9, 'replacedTimes': [{}]}}", firstRun)).second);
}

// One device has improved the exercise that was done at second 2, and was put away on the results screen. The other
// device only has the first attempt.
TEST_F(WorkRecords, MergeWithoutDuplicatingAnImprovedExercise) {
  const int64_t today = Days::TodayStart();
  // Until the child leaves the results screen, the first attempt stays in the list, with -2 instead of its time. The
  // better one remembers that time, so that the merge recognises the first attempt in the other copy.
  const char* firstAttempt = "{'unixTimestamp': -2, 'improved': true}";
  const std::string betterAttempt = fmt::format("{{'unixTimestamp': {}, 'replacedTimes': [{}]}}", today + 9, today + 2);
  const Json improved = Document({{0, {}}});
  SetInFirstDay(improved, fmt::format("{{'exercises': [{}, {}]}}", firstAttempt, betterAttempt));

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
  const Json tablet = State::currentState;
  const Json computer = Document({{0, {200, 300}}}, 10);
  for (auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
    State::currentState = device.Copy();
    Merge(State::currentState, server);
    EXPECT_EQ(State::StarsEarnedToday(), 18);
    EXPECT_EQ(Number("totalStarsEarned"), 18);
  }
}

TEST_F(WorkRecords, MergedCopyHasAllWorkAndThePetOfTheCopyWithMoreStars) {
  struct Case {
    int deviceStars, serverStars, deviceTimestamp, serverTimestamp;
    const char* mergedPet;
  };
  // If both have the same number of stars, the one that was saved later wins.
  const Case cases[] = {{120, 100, 1, 2, "the device's"},
                        {100, 120, 2, 1, "the server's"},
                        {100, 100, 1, 2, "the server's"},
                        {100, 100, 2, 2, "the device's"}};
  for (const auto& [deviceStars, serverStars, deviceTimestamp, serverTimestamp, mergedPet] : cases) {
    Json device = Document({{0, {100}}}, deviceStars, deviceTimestamp);
    Json server = Document({{0, {200}}}, serverStars, serverTimestamp);
    device["maths"].Set("pet", "the device's");
    server["maths"].Set("pet", "the server's");
    device.Set("spell", Json::Object({{"own", 1}}));
    server.Set("english", Json::Object({{"own", 2}}));
    const std::string serverBefore = server.Write();

    const bool hasChanged = Merge(device, server);
    EXPECT_TRUE(hasChanged);
    EXPECT_EQ(device["maths"]["pet"], Json(mergedPet));
    EXPECT_EQ(Outline(device["maths"]["workDuringWeek"]), "0: 100 200") << "no work may be lost";
    EXPECT_EQ(device["spell"], Parse("{'own': 1}")) << "only the device has spelling";
    EXPECT_EQ(device["english"], Parse("{'own': 2}")) << "only the server has English";
    EXPECT_EQ(server.Write(), serverBefore);
  }
}

TEST_F(WorkRecords, MergeChangesNothingIfTheOtherCopyIsTheSameOrMissing) {
  const Json document = Document({{0, {100}}}, 5, 5);
  EXPECT_FALSE(Merge(document, document.Copy()));
  EXPECT_FALSE(Merge(document, {}));
}

TEST_F(WorkRecords, PurchasesWinEvenIfTheOtherCopyWasSavedLater) {
  const Json withPurchase = Document({}, 100, 1);
  const Json leftOpen = Document({}, 100, 2);
  withPurchase["maths"].Set("points", 60);
  leftOpen["maths"].Set("points", 100);
  for (auto& [device, server] : {std::pair(withPurchase, leftOpen), std::pair(leftOpen, withPurchase)}) {
    const Json merged = device.Copy();
    Merge(merged, server);
    EXPECT_EQ(merged["maths"].Get("points", 0), 60);
  }
}

// Each exercise earns five stars. Five were spent before the two copies started to differ.
TEST_F(WorkRecords, AddTheirStarsToTheMergedCopy) {
  const Json tablet = Document({{0, {100, 200, 300}}, {1, {5}}}, 20);
  const Json computer = Document({{0, {100, 400}}, {1, {5}}}, 15);
  tablet["maths"].Set("points", 15);
  computer["maths"].Set("points", 10);
  for (auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
    const Json merged = device.Copy();
    for (int merge = 0; merge < 2; ++merge) {  // the second merge mustn't add them again
      Merge(merged, server);
      EXPECT_EQ(merged["maths"].Get("totalStarsEarned", 0), 25);
      EXPECT_EQ(merged["maths"].Get("points", 0), 20);
    }
  }
}

// The child used the tablet on a journey. Since then, it has been in its bag, while the child worked on the computer.
TEST_F(WorkRecords, MergedCopyIncludesStarsFromEarlierWeeks) {
  const Json tablet = Document({{9, {100, 200}}}, 10);
  const Json computer = Document({{8, {5}}, {7, {5}}, {1, {5}}, {0, {5}}}, 20);
  for (auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
    const Json merged = device.Copy();
    Merge(merged, server);
    EXPECT_EQ(merged["maths"].Get("totalStarsEarned", 0), 30);
  }
}

// The school's tablet had no network in the last week of term. Then came six weeks of holidays.
TEST_F(WorkRecords, MergedCopyIncludesStarsFromDeletedDays) {
  struct Case {
    const char *description, *tabletMembers, *computerMembers;
    int mergedStars;
  };
  const Case cases[] = {
      {"both count", "'totalStarsEarned': 130, 'starsByDevice': {'1': 40, '2': 30}",
       "'totalStarsEarned': 170, 'starsByDevice': {'1': 10, '2': 100}",
       60 + 40 + 100},  // 60 stars are older than the counts
      {"one has not begun to count", "'totalStarsEarned': 130", "'totalStarsEarned': 90, 'starsByDevice': {'2': 30}",
       130},
      {"an older version has added them without counting", "'totalStarsEarned': 140, 'starsByDevice': {'2': 30}",
       "'totalStarsEarned': 130, 'starsByDevice': {'2': 40}", 140}};
  auto documentWith = [](const char* members) {
    return Parse(fmt::format("{{'maths': {{'points': 50, 'workDuringWeek': [], {}}}}}", members));
  };
  for (const auto& [description, tabletMembers, computerMembers, mergedStars] : cases) {
    const Json tablet = documentWith(tabletMembers);
    const Json computer = documentWith(computerMembers);
    for (auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
      const Json merged = device.Copy();
      Merge(merged, server);
      EXPECT_EQ(merged["maths"].Get("totalStarsEarned", 0), mergedStars) << description;
      const bool hasChangedAgain = Merge(merged, server);
      EXPECT_FALSE(hasChangedAgain);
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
  Merge(State::currentState, server);
  EXPECT_EQ(Work().size(), 1);
  EXPECT_EQ(Number("totalStarsEarned"), 3);
  EXPECT_EQ(Number("points"), 3);
}

// Maths and English were used on one tablet without a network. English has more stars, but doesn't know about the new
// streak savers.
TEST_F(WorkRecords, MergedCopyHasTheStreakSaversOfTheLatestStreak) {
  const int today = int(Days::Today());
  auto documentWith = [=](int stars, int lastDay, int savers) {
    const Json streak = Json::Object({{"currentStreak", 3}, {"start", today - 5}, {"workLastDone", lastDay}});
    return Json::Object({{"universal", Json::Object({{"totalStarsEarned", stars},
                                                     {"streakMaths", streak},
                                                     {"streakSaverMaths", Json::Object({{"remaining", savers}})}})}});
  };
  const Json afterMaths = documentWith(110, today, 2);
  const Json afterEnglish = documentWith(120, today - 1, 1);
  for (auto& [device, server] : {std::pair(afterMaths, afterEnglish), std::pair(afterEnglish, afterMaths)}) {
    const Json merged = device.Copy();
    Merge(merged, server);
    EXPECT_EQ(merged["universal"]["streakSaverMaths"].Get("remaining", 0), 2);
  }
}

// On a journey, a child starts using two of our apps, and neither knows about the other.
TEST_F(WorkRecords, MergeWithAStreakThatOnlyOneCopyHas) {
  auto documentWith = [](const char* streakName, int stars) {
    const Json streak =
        Json::Object({{"currentStreak", 3}, {"start", Days::Today() - 2}, {"workLastDone", Days::Today()}});
    return Json::Object({{"universal", Json::Object({{"totalStarsEarned", stars}, {streakName, streak}})}});
  };
  for (const int stars : {10, 30}) {
    const Json merged = documentWith("streakMaths", stars);
    Merge(merged, documentWith("streakEnglish", 20));
    for (const char* streakName : {"streakMaths", "streakEnglish"})
      EXPECT_EQ(merged["universal"][streakName].Get("currentStreak", 0), 3) << streakName << stars;
  }
}

// The tablet had no network when the child chose blue. Since then, the computer was only opened, which changes its copy
// in several ways. None of them may count as later than the child's choice when the two copies are merged.
TEST_F(WorkRecords, OpeningOneDeviceDoesntUndoChoicesOnAnother) {
  OpenDatabases();
  State::SetJsonProperty("colour", "red", productSection);
  State::UpdateTodaysWorkRecordForGames(5, 60);
  UserManager::SaveStudentOnDevice();

  Json tablet = State::currentState.Copy();
  Clock::Skip(std::chrono::hours(1));
  State::SetJsonProperty("colour", "blue", "maths", tablet);
  auto mergedColour = [&] {
    const Json merged = tablet.Copy();
    Merge(merged, State::currentState.Copy());
    return merged["maths"].Get("colour", "");
  };

  // A week later, a save on the computer finds that the stars from the game no longer belong to this week.
  Clock::Skip(std::chrono::days(7));
  UserManager::SaveStudentOnDevice();
  EXPECT_EQ(mergedColour(), "blue");

  // The app is closed and opened again.
  Student child{.id = 7, .username = "mia", .json = State::currentState.Write()};
  UserManager::NullParentAndStudent(true);
  StudentDAO::Instance->InsertOrUpdateStudent(child, /*updateJsonProperties=*/true);
  SignIn(child);
  EXPECT_EQ(mergedColour(), "blue");

  // A screen stores the colour that the computer has anyway.
  State::SetJsonProperty("colour", "red", productSection);
  UserManager::SaveStudentOnDevice();
  EXPECT_EQ(mergedColour(), "blue");

  // The learning zone resets the lost streak.
  StreakManager::ResetStreak();
  UserManager::SaveStudentOnDevice();
  EXPECT_EQ(mergedColour(), "blue");
}
