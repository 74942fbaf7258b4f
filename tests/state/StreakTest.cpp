#include "StateFixture.h"
#include "state/progress/RecordManager.h"
#include "state/progress/StreakManager.h"
#include "state/progress/StreakSaverManager.h"

namespace Savers = StreakSaverManager;

class Streaks : public StateFixture {
 protected:
  Streaks() { FeatureFlags::SetStreakSaverEnabled(true); }

  // Sets a streak of this length whose last day was `daysAgo` days ago.
  static void SetStreak(int length, int daysAgo, int inactiveDays = 0) {
    const int lastDay = int(Days::Today()) - daysAgo;
    State::SetJsonProperty("streakMaths",
                           Json::Object({{"currentStreak", length},
                                         {"start", lastDay - length - inactiveDays + 1},
                                         {"workLastDone", lastDay},
                                         {"inactiveDays", inactiveDays}}),
                           "universal");
  }
  // Does an exercise, and returns the length of the streak.
  static int Work(bool isForYesterday = false) {
    Finish(StreakManager::UpdateStreak(isForYesterday));
    return StreakManager::GetCurrentStreak();
  }
};

TEST_F(Streaks, GrowDayByDay) {
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 0);
  EXPECT_EQ(Work(), 1);
  EXPECT_EQ(SceneParameters::mainMenuMessageType, "newStreakRecord");
  SceneParameters::mainMenuMessageType = "read";
  EXPECT_EQ(Work(), 1);
  EXPECT_EQ(SceneParameters::mainMenuMessageType, "read") << "the second exercise of the day gives no new message";
  for (int day = 2; day <= 9; ++day) {
    PassDays(1);
    EXPECT_FALSE(StreakManager::IsYesterdaysWork());
    EXPECT_EQ(Work(), day);
  }
}

TEST_F(Streaks, EndAfterMissedDaysUnlessASaverKeepsThem) {
  struct Case {
    int length, daysAgo, savers;
    bool isSaverActive;
    int lengthNow;
    bool isHeldBySaver, isReset;
  };
  const Case cases[] = {
      {5, 1, 0, false, 5, false, false},
      {5, 2, 0, false, 5, false, false},  // the child can still make up for yesterday
      {5, 3, 0, false, 0, false, true},
      {2, 3, 0, false, 0, false, true},
      {1, 2, 0, false, 0, false, false},  // losing a single day isn't worth telling the child
      {1, 2, 1, false, 0, false, false},
      {1, 2, 1, true, 1, true, false},
      {1, 16, 1, true, 0, false, true},  // the child is told, because a saver was active
      {5, 3, 1, false, 5, true, false},
      {5, 15, 1, false, 5, true, false},
      {5, 16, 2, true, 0, false, true},
  };
  for (const auto& [length, daysAgo, savers, isSaverActive, lengthNow, isHeldBySaver, isReset] : cases) {
    SCOPED_TRACE(fmt::format("{} days, {} days ago, {} savers", length, daysAgo, savers));
    Savers::SetStreakReset(false);
    Savers::SetStreakSavers(savers);
    Savers::SetStreakSaverActive(isSaverActive);
    SetStreak(length, daysAgo);
    EXPECT_EQ(StreakManager::GetCurrentStreak(), lengthNow);
    EXPECT_EQ(Savers::SavingStreak(), isHeldBySaver);
    EXPECT_EQ(Savers::StreakReset(), isReset);
  }
}

TEST_F(Streaks, CanBeSavedByDoingYesterdaysWork) {
  SetStreak(5, 2);
  EXPECT_TRUE(StreakManager::IsYesterdaysWork());
  EXPECT_EQ(Work(/*isForYesterday=*/true), 6);
  EXPECT_EQ(SceneParameters::mainMenuMessageType, "streakSaved");
  EXPECT_FALSE(StreakManager::IsYesterdaysWork());
  EXPECT_EQ(Work(), 7);

  SetStreak(1, 2);
  EXPECT_FALSE(StreakManager::IsYesterdaysWork());
}

TEST_F(Streaks, ContinueAfterASaverWasUsed) {
  SetStreak(6, 5);
  Savers::SetStreakSavers(2);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 6);
  EXPECT_EQ(Work(), 7);
  EXPECT_EQ(Savers::StreakSavers(), 1);
  EXPECT_EQ(StreakManager::GetStreakData().Get("inactiveDays", 0), 4) << "no work was done on these days";
  EXPECT_EQ(ToJson(Savers::Inactivities()), Parse("[{'start_date': '2026-03-06', 'end_date': '2026-03-10'}]"));
  PassDays(1);
  EXPECT_EQ(Work(), 8);
}

// The app was closed on the results screen on the fifth day, and opened again after two missed days.
TEST_F(Streaks, AreKeptByASaverThatWasEarnedButNotHandedOut) {
  for (bool zoneHandsItOut : {true, false}) {
    SetStreak(6, 3);
    Savers::SetStreakSaverEarned(true);
    EXPECT_EQ(StreakManager::GetCurrentStreak(), 6);
    if (zoneHandsItOut) {
      Savers::AddStreakSaver();
      Savers::SetStreakSaverEarned(false);
    }
    EXPECT_EQ(Work(), 7);
    EXPECT_EQ(Savers::StreakSavers(), 0);
    EXPECT_FALSE(Savers::StreakSaverEarned());
  }
}

TEST_F(Streaks, AreSavedByFinishingAnExerciseStartedDaysAgo) {
  SetStreak(6, 0);
  Savers::SetStreakSavers(1);
  StreakManager::GetCurrentStreak();  // the learning zone does this before the exercise starts
  PassDays(5);
  EXPECT_EQ(Work(), 7);
  EXPECT_EQ(Savers::StreakSavers(), 0);

  PassDays(2);
  SceneParameters::isYesterdaysWork = false;  // was set when the exercise started, two days ago
  RecordNew("xADay", Answers({0}));
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 8);
}

TEST_F(Streaks, StartAgainIfTheExerciseThatWouldSaveThemEndsAfterMidnight) {
  SetStreak(5, 2);
  SceneParameters::isYesterdaysWork = StreakManager::IsYesterdaysWork();
  PassDays(1);
  RecordNew("xADay", Answers({0}));
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 1);
  EXPECT_NE(SceneParameters::mainMenuMessageType, "streakSaved");
}

TEST_F(Streaks, RecoverFromAClockThatWasAhead) {
  SetStreak(5, 1);
  PassDays(300);
  EXPECT_EQ(Work(), 1);
  PassDays(-300);
  EXPECT_EQ(Work(), 1);
  PassDays(1);
  EXPECT_EQ(Work(), 2);
}

TEST_F(Streaks, SurviveAnExerciseAndAUsedSaverWhileTheClockWasAhead) {
  SetStreak(5, 0);
  Savers::SetStreakSavers(1);
  PassDays(7);
  EXPECT_EQ(Work(), 6);
  PassDays(-7);
  for (int day = 6; day <= 16; ++day) {
    PassDays(1);
    EXPECT_EQ(Work(), day);
  }
}

TEST_F(Streaks, SurviveBeingReadWhileTheClockIsBehind) {
  SetStreak(100, 0);
  PassDays(-3);
  StreakManager::GetCurrentStreak();
  PassDays(3);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 100);
}

TEST_F(Streaks, SurviveASignInAndWorkWhileTheClockIsBehind) {
  for (auto [daysBehind, works] : {std::pair(3, false), {3, true}, {4000, false}, {4000, true}}) {
    SCOPED_TRACE(fmt::format("{} days, works: {}", daysBehind, works));
    SetStreak(100, 0);
    PassDays(-daysBehind);
    const Json stored = State::currentState.Copy();  // an offline sign-in finds this on the device
    Merge(State::currentState, stored);
    if (works) Work();
    PassDays(daysBehind);
    EXPECT_EQ(StreakManager::GetCurrentStreak(), 100);
  }
}

// The tablet had no network for some days. The computer doesn't know about the work done on it, and was opened first.
TEST_F(Streaks, AreNotEndedByADeviceThatMissedTheLastWork) {
  struct Case {
    int daysAgo, savers, mergedLength;
  };
  for (const auto& [daysAgo, savers, mergedLength] : {Case{2, 0, 5}, {3, 0, 0}, {3, 1, 5}, {16, 2, 0}}) {
    Savers::SetStreakSavers(0);
    StreakManager::ResetStreak();
    const Json computer = State::currentState.Copy();

    Clock::Skip(std::chrono::seconds(1));
    Savers::SetStreakSavers(savers);
    SetStreak(5, daysAgo, /*inactiveDays=*/2);
    const Json tablet = State::currentState.Copy();

    for (const auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
      State::currentState = device.Copy();
      Merge(State::currentState, server);
      EXPECT_EQ(StreakManager::GetCurrentStreak(), mergedLength) << daysAgo;
      EXPECT_EQ(Savers::StreakSavers(), savers) << daysAgo;
    }
  }
}

// The child uses the tablet at school, without a network, and the computer at home.
TEST_F(Streaks, AreRestoredAfterTwoDevicesTookTurns) {
  const Json tablet = State::currentState.Copy();
  const Json computer = State::currentState.Copy();
  for (const Json& usedDevice : {tablet, tablet, computer, computer, tablet}) {
    PassDays(1);
    State::currentState = usedDevice;
    RecordNew("xADay", Answers({0}));
  }
  for (const auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
    State::currentState = device.Copy();
    for (int merge = 0; merge < 2; ++merge) {  // the second merge mustn't change anything
      Merge(State::currentState, server.Copy());
      EXPECT_EQ(StreakManager::GetCurrentStreak(), 5);
    }
  }
}

// In the car, the tablet didn't know about the week's work on the computer, and used a saver for those days.
TEST_F(Streaks, UseNoSaverForDaysOfWorkOnAnotherDevice) {
  SetStreak(6, 5);
  Savers::SetStreakSavers(1);
  const Json before = State::currentState.Copy();
  EXPECT_EQ(Work(), 7);
  const Json tablet = State::currentState.Copy();

  struct Case {
    int lengthOnComputer, daysAgo, mergedLength, mergedSavers;
  };
  // In the last case, two days are missing even after the merge, so the saver is used.
  const Case cases[] = {{10, 1, 11, 1}, {11, 0, 11, 1}, {8, 3, 9, 0}};
  for (const auto& [lengthOnComputer, daysAgo, mergedLength, mergedSavers] : cases) {
    State::currentState = before.Copy();
    SetStreak(lengthOnComputer, daysAgo);
    const Json computer = State::currentState.Copy();
    for (const auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
      State::currentState = device.Copy();
      Merge(State::currentState, server);
      EXPECT_EQ(StreakManager::GetCurrentStreak(), mergedLength) << daysAgo;
      EXPECT_EQ(Savers::StreakSavers(), mergedSavers) << daysAgo;
    }
  }
}

// If each sign-in restored the streak, the child would be told each time that it has ended.
TEST_F(Streaks, StayEndedOnceTheChildWasTold) {
  FeatureFlags::SetStreakSaverEnabled(true);
  SetStreak(2, 3);
  const Json server = State::currentState.Copy();
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 0);
  StreakSaverManager::SetStreakReset(false);  // the child has been told
  Merge(State::currentState, server);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 0);
  EXPECT_FALSE(StreakSaverManager::StreakReset());
}

TEST_F(Streaks, AreSharedByTwoProducts) {
  EXPECT_EQ(Work(), 1);
  SetProduct(Constants::TABLES);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 1);
  EXPECT_EQ(RecordManager::GetRecord<int>("longestStreak", "tables"), 1);
  SetProduct(Constants::SPELL);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 0);
  EXPECT_TRUE(State::currentState["universal"].Has("streakEnglish"));
}

TEST_F(Streaks, FromTwoDevicesAreCombined) {
  struct Streak {
    int startDaysAgo, lastDaysAgo, inactiveDays;
  };
  struct Case {
    Streak here, there, combined;
    bool changesOurs;
  };
  auto toJson = [](const Streak& streak) {
    const int today = int(Days::Today());
    return Json::Object({{"start", today - streak.startDaysAgo},
                         {"workLastDone", today - streak.lastDaysAgo},
                         {"inactiveDays", streak.inactiveDays}});
  };
  const Case cases[] = {
      {{5, 1, 0}, {5, 1, 0}, {5, 1, 0}, false},
      {{5, 1, 0}, {5, 0, 0}, {5, 0, 0}, true},
      {{5, 1, 0}, {9, 1, 0}, {9, 1, 0}, true},
      {{5, 0, 0}, {9, 0, 3}, {9, 0, 3}, true},  // if both end on the same day, the longer one wins
      {{9, 0, 5}, {5, 0, 0}, {5, 0, 0}, true},
      {{9, 4, 0}, {3, 0, 0}, {9, 0, 0}, true},  // the other streak starts the day after, so they are joined
      {{3, 0, 0}, {9, 4, 0}, {9, 0, 0}, true},
      {{9, 6, 0}, {3, 0, 0}, {3, 0, 0}, true},  // days are missing between them
      {{3, 0, 0}, {9, 6, 0}, {3, 0, 0}, false},
      {{5, 3, 0}, {5, 0, 2}, {5, 0, 2}, true},
      {{9, 0, 4}, {9, 6, 0}, {9, 0, 4}, false},  // the other copy doesn't know about the bridged days
  };
  for (const Case& testCase : cases) {
    const auto [combined, hasChanged] =
        StreakManager::CompareAndCombineStreaks(toJson(testCase.here), toJson(testCase.there));
    const Json expected = toJson(testCase.combined);
    for (auto name : {"start", "workLastDone", "inactiveDays"}) EXPECT_EQ(combined[name], expected[name]) << name;
    EXPECT_EQ(hasChanged, testCase.changesOurs);
  }
  EXPECT_TRUE(StreakManager::CompareAndCombineStreaks(toJson({5, 1, 0}), Json::Object()).first.IsNull());
}

// --- Savers

TEST_F(Streaks, EarnASaverAfterFiveDays) {
  for (size_t day = 1; day <= 4; ++day) {
    for (int i = 0; i < 3; ++i) Savers::RecordExercise(/*onePerDay=*/true);
    EXPECT_EQ(Savers::Exercises().size(), day);
    PassDays(2);
  }
  EXPECT_FALSE(Savers::StreakSaverEarned());

  Savers::RecordExercise(/*onePerDay=*/true);
  EXPECT_TRUE(Savers::StreakSaverEarned());
  EXPECT_TRUE(Savers::Exercises().empty());
}

TEST_F(Streaks, ContinueIfTheSaversCannotBeRead) {
  for (auto lists : {"{'exercises': 5, 'inactivity': 'x'}", "{'exercises': [5], 'inactivity': [{'end_date': []}]}"}) {
    State::SetJsonProperty("streakSaverMaths", Parse(lists), "universal");
    Savers::RecordExercise(/*onePerDay=*/true);
    EXPECT_EQ(Savers::Exercises().back().attempt_date, "2026-03-10");

    SetStreak(6, 5);
    Savers::SetStreakSavers(1);
    StreakManager::GetCurrentStreak();
    EXPECT_EQ(Work(), 7);
  }
}

TEST_F(Streaks, HaveTwoSaversAtMost) {
  for (auto [count, storedCount] : {std::pair(5, 2), {-1, 0}, {1, 1}}) {
    Savers::SetStreakSavers(count);
    EXPECT_EQ(Savers::StreakSavers(), storedCount);
  }
}

TEST_F(Streaks, CannotActivateASaverThatHasBeenUsed) {
  Savers::SetStreakSavers(1);
  Savers::ActivateStreakSaver();
  EXPECT_TRUE(Savers::StreakSaverActive());
  for (int i = 0; i < 2; ++i) Savers::UseStreakSaver();
  EXPECT_EQ(Savers::StreakSavers(), 0);
  Savers::ActivateStreakSaver();
  EXPECT_FALSE(Savers::StreakSaverActive());
}

TEST_F(Streaks, HaveNoSaversWhileTheFeatureIsOff) {
  Savers::SetStreakSavers(2);
  FeatureFlags::SetStreakSaverEnabled(false);
  const std::string before = State::currentState["universal"]["streakSaverMaths"].Write();
  Savers::AddStreakSaver();
  Savers::UseStreakSaver();
  Savers::RecordExercise(/*onePerDay=*/false);
  Savers::SetStreakSaverEarned(true);
  EXPECT_EQ(Savers::StreakSavers(), 0);
  EXPECT_FALSE(Savers::StreakSaverEarned());
  EXPECT_EQ(State::currentState["universal"]["streakSaverMaths"].Write(), before);
}

// --- Records

// Maths was left open while the child bought the panda a hat in times tables.
TEST_F(Streaks, AreStoredForTheOtherProductWithoutUndoingItsPurchases) {
  const Json withHat = State::currentState.Copy();
  State::SetJsonProperty("accessoriesPurchased", Json::Object({{"hat", true}}), "tables", withHat);
  PassDays(1);
  Work();
  EXPECT_EQ(RecordManager::GetRecord<int>("longestStreak", "tables"), 1);
  Merge(withHat, State::currentState);
  EXPECT_TRUE(withHat["tables"]["accessoriesPurchased"].Has("hat"));
}

TEST_F(Streaks, AndOtherRecordsKeepTheBestValue) {
  struct Case {
    std::string id;
    int value;
    bool alwaysUpdate, isRecord;
    int storedValue;
  };
  const Case cases[] = {{"stars", 10, false, true, 10},
                        {"stars", 8, false, false, 10},
                        {"stars", 8, true, false, 8},
                        {"fastestExercise", 0, false, true, 0},  // 0 means that there's no time yet
                        {"fastestExercise", 40, false, true, 40},
                        {"fastestExercise", 45, false, false, 40},
                        {"fastestExercise", 35, false, true, 35}};
  for (const auto& [id, value, alwaysUpdate, isRecord, storedValue] : cases) {
    EXPECT_EQ(RecordManager::UpdateRecord(id, value, alwaysUpdate, "versioned"), isRecord) << id;
    EXPECT_EQ(RecordManager::GetRecord<int>(id, "versioned"), storedValue) << id;
  }

  // Maths and times tables share their streak.
  RecordManager::UpdateRecord("longestStreak", 7, /*alwaysUpdate=*/false, "tables");
  EXPECT_TRUE(RecordManager::UpdateRecord("longestStreak", 3, /*alwaysUpdate=*/false, "maths"));
  EXPECT_EQ(RecordManager::GetRecord<int>("longestStreak", "maths"), 7);

  // A text can't be compared, so the latest one counts.
  RecordManager::UpdateRecord("bestTable", "7x");
  RecordManager::UpdateRecord("bestTable", "3x");
  EXPECT_EQ(RecordManager::GetRecord<std::string>("bestTable", "versioned"), "3x");
  EXPECT_EQ(State::GetJsonPropertyList<Json>("records", "versioned").size(), 4) << "each record must be stored once";
}
