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

// A saver lasts for 15 days. It only keeps a streak of one or two days if the child has activated it.
TEST_F(Streaks, EndAfterMissedDaysUnlessASaverKeepsThem) {
  enum Outcome { GoesOn, IsKeptBySaver, Ends, EndsWithMessage };
  struct SaverSupply {
    int count;
    bool isActive;
  };
  constexpr SaverSupply none{0, false}, oneUnused{1, false}, oneActive{1, true}, twoActive{2, true};
  struct Case {
    int length, daysSinceLastWork;
    SaverSupply savers;
    Outcome outcome;
  };
  const Case cases[] = {
      {5, 1, none, GoesOn},
      {5, 2, none, GoesOn},  // the child can still make up for yesterday
      {5, 3, none, EndsWithMessage},
      {2, 3, none, EndsWithMessage},
      {1, 2, none, Ends},  // losing a single day isn't worth telling the child
      {1, 2, oneUnused, Ends},
      {1, 2, oneActive, IsKeptBySaver},
      {1, 16, oneActive, EndsWithMessage},  // the child is told, because a saver was active
      {5, 3, oneUnused, IsKeptBySaver},
      {5, 15, oneUnused, IsKeptBySaver},
      {5, 16, twoActive, EndsWithMessage},
  };
  for (const auto& [length, daysSinceLastWork, savers, outcome] : cases) {
    SCOPED_TRACE(fmt::format("{} days, {} days ago, {} savers", length, daysSinceLastWork, savers.count));
    Savers::SetStreakReset(false);
    Savers::SetStreakSavers(savers.count);
    Savers::SetStreakSaverActive(savers.isActive);
    SetStreak(length, daysSinceLastWork);
    const bool isAlive = outcome == GoesOn || outcome == IsKeptBySaver;
    EXPECT_EQ(StreakManager::GetCurrentStreak(), isAlive ? length : 0);
    EXPECT_EQ(Savers::SavingStreak(), outcome == IsKeptBySaver);
    EXPECT_EQ(Savers::StreakReset(), outcome == EndsWithMessage);
  }
}

TEST_F(Streaks, CanBeSavedByDoingYesterdaysWork) {
  SetStreak(/*length=*/5, /*daysAgo=*/2);
  EXPECT_TRUE(StreakManager::IsYesterdaysWork());
  EXPECT_EQ(Work(/*isForYesterday=*/true), 6);
  EXPECT_EQ(SceneParameters::mainMenuMessageType, "streakSaved");
  EXPECT_FALSE(StreakManager::IsYesterdaysWork());
  EXPECT_EQ(Work(), 7);
}

TEST_F(Streaks, OfASingleDayCannotBeSavedByYesterdaysWork) {
  SetStreak(/*length=*/1, /*daysAgo=*/2);
  EXPECT_FALSE(StreakManager::IsYesterdaysWork());
}

TEST_F(Streaks, ContinueAfterASaverWasUsed) {
  SetStreak(/*length=*/6, /*daysAgo=*/5);
  Savers::SetStreakSavers(2);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 6);
  EXPECT_EQ(Work(), 7);
  EXPECT_EQ(Savers::StreakSavers(), 1);
  EXPECT_EQ(StreakManager::GetStreakData().Get("inactiveDays", 0), 4) << "no work was done on these days";
  EXPECT_EQ(ToJson(Savers::Inactivities()), Parse("[{'start_date': '2026-03-06', 'end_date': '2026-03-10'}]"));
  PassDays(1);
  EXPECT_EQ(Work(), 8);
}

// The child earned a saver with their last exercise, but closed the app on the results screen, before the learning zone
// could hand it out. Now they have missed two days.
TEST_F(Streaks, AreKeptByASaverThatWasEarnedButNotHandedOut) {
  for (bool isHandedOutNow : {true, false}) {
    SetStreak(/*length=*/6, /*daysAgo=*/3);
    Savers::SetStreakSaverEarned(true);
    EXPECT_EQ(StreakManager::GetCurrentStreak(), 6);
    if (isHandedOutNow) {
      Savers::AddStreakSaver();
      Savers::SetStreakSaverEarned(false);
    }
    EXPECT_EQ(Work(), 7);
    EXPECT_EQ(Savers::StreakSavers(), 0);
    EXPECT_FALSE(Savers::StreakSaverEarned());
  }
}

TEST_F(Streaks, UseASaverForAnExerciseStartedDaysAgo) {
  SetStreak(/*length=*/6, /*daysAgo=*/0);
  Savers::SetStreakSavers(1);
  StreakManager::GetCurrentStreak();  // the learning zone does this before the exercise starts
  PassDays(5);
  EXPECT_EQ(Work(), 7);
  EXPECT_EQ(Savers::StreakSavers(), 0);
}

TEST_F(Streaks, CountAnExerciseStartedTwoDaysAgoForYesterday) {
  SetStreak(/*length=*/7, /*daysAgo=*/0);
  SceneParameters::isYesterdaysWork = false;  // no day was missing when the exercise started
  PassDays(2);
  RecordNew("xADay", Answers({0}));
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 8) << "only yesterday is missing, and the exercise makes up for it";
}

TEST_F(Streaks, StartAgainIfTheExerciseThatWouldSaveThemEndsAfterMidnight) {
  SetStreak(/*length=*/5, /*daysAgo=*/2);
  SceneParameters::isYesterdaysWork = StreakManager::IsYesterdaysWork();
  PassDays(1);
  RecordNew("xADay", Answers({0}));
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 1);
  EXPECT_NE(SceneParameters::mainMenuMessageType, "streakSaved");
}

TEST_F(Streaks, GrowAgainOnceAClockThatWasAheadIsRight) {
  SetStreak(/*length=*/5, /*daysAgo=*/1);
  PassDays(300);
  EXPECT_EQ(Work(), 1) << "the old streak has ended";

  PassDays(-300);  // the clock is right again
  EXPECT_EQ(Work(), 1);
  PassDays(1);
  EXPECT_EQ(Work(), 2);
}

// While the clock is a week ahead, six days seem to be missing, and a saver bridges them.
TEST_F(Streaks, SurviveAnExerciseAndAUsedSaverWhileTheClockWasAhead) {
  constexpr int daysAhead = 7;
  SetStreak(/*length=*/5, /*daysAgo=*/0);
  Savers::SetStreakSavers(1);
  PassDays(daysAhead);
  EXPECT_EQ(Work(), 5 + 1);
  EXPECT_EQ(Savers::StreakSavers(), 0);

  PassDays(-daysAhead);                             // the clock is right again
  for (int day = 1; day <= daysAhead + 4; ++day) {  // also on and after the day of that exercise
    PassDays(1);
    EXPECT_EQ(Work(), 5 + day) << "the exercise in the future doesn't count";
  }
}

TEST_F(Streaks, SurviveBeingReadWhileTheClockIsBehind) {
  SetStreak(/*length=*/100, /*daysAgo=*/0);
  PassDays(-3);
  StreakManager::GetCurrentStreak();
  PassDays(3);
  EXPECT_EQ(StreakManager::GetCurrentStreak(), 100);
}

TEST_F(Streaks, SurviveASignInAndWorkWhileTheClockIsBehind) {
  for (auto [daysBehind, works] : {std::pair(3, false), {3, true}, {4000, false}, {4000, true}}) {
    SCOPED_TRACE(fmt::format("{} days, works: {}", daysBehind, works));
    SetStreak(/*length=*/100, /*daysAgo=*/0);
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
    const char* why;
    int daysAgo, savers, mergedLength;
  };
  const Case cases[] = {{"yesterday's work can still be done", 2, 0, 5},
                        {"two days are missing, and there's no saver", 3, 0, 0},
                        {"a saver can bridge the missing days", 3, 1, 5},
                        {"savers only last for 15 days", 16, 2, 0}};
  for (const auto& [why, daysAgo, savers, mergedLength] : cases) {
    SCOPED_TRACE(why);
    Savers::SetStreakSavers(0);
    StreakManager::ResetStreak();
    const Json computer = State::currentState.Copy();

    Clock::Skip(std::chrono::seconds(1));
    Savers::SetStreakSavers(savers);
    // The reset has cleared the number of bridged days on the computer, which must make no difference.
    SetStreak(/*length=*/5, daysAgo, /*inactiveDays=*/2);
    const Json tablet = State::currentState.Copy();

    for (const auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
      State::currentState = device.Copy();
      Merge(State::currentState, server);
      EXPECT_EQ(StreakManager::GetCurrentStreak(), mergedLength);
      EXPECT_EQ(Savers::StreakSavers(), savers);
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
  SetStreak(/*length=*/6, /*daysAgo=*/5);
  Savers::SetStreakSavers(1);
  const Json before = State::currentState.Copy();
  EXPECT_EQ(Work(), 7);
  const Json tablet = State::currentState.Copy();

  struct Case {
    const char* workOnComputer;
    int lengthOnComputer, daysAgo, mergedLength, mergedSavers;
  };
  const Case cases[] = {{"until yesterday", 10, 1, 11, 1},
                        {"until today", 11, 0, 11, 1},
                        {"until three days ago, so two days are still missing", 8, 3, 9, 0}};
  for (const auto& [workOnComputer, lengthOnComputer, daysAgo, mergedLength, mergedSavers] : cases) {
    SCOPED_TRACE(workOnComputer);
    State::currentState = before.Copy();
    SetStreak(lengthOnComputer, daysAgo);
    const Json computer = State::currentState.Copy();
    for (const auto& [device, server] : {std::pair(tablet, computer), std::pair(computer, tablet)}) {
      State::currentState = device.Copy();
      Merge(State::currentState, server);
      EXPECT_EQ(StreakManager::GetCurrentStreak(), mergedLength);
      EXPECT_EQ(Savers::StreakSavers(), mergedSavers);
    }
  }
}

// If each sign-in restored the streak, the child would be told each time that it has ended.
TEST_F(Streaks, StayEndedOnceTheChildWasTold) {
  FeatureFlags::SetStreakSaverEnabled(true);
  SetStreak(/*length=*/2, /*daysAgo=*/3);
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
  EXPECT_TRUE(State::currentState["universal"].Has("streakEnglish")) << "spelling shares its streak with English";
}

TEST_F(Streaks, FromTwoDevicesAreCombined) {
  struct Streak {
    int firstDaysAgo, lastDaysAgo;
    int bridgedDays;  // by savers; these don't count towards the length
  };
  struct Case {
    const char* why;
    Streak here, there, combined;
    bool changesOurs;
  };
  auto toJson = [](const Streak& streak) {
    const int today = int(Days::Today());
    return Json::Object({{"start", today - streak.firstDaysAgo},
                         {"workLastDone", today - streak.lastDaysAgo},
                         {"inactiveDays", streak.bridgedDays}});
  };
  const Case cases[] = {
      {"both are the same", {5, 1, 0}, {5, 1, 0}, {5, 1, 0}, false},
      {"the other device has today's work", {5, 1, 0}, {5, 0, 0}, {5, 0, 0}, true},
      {"the other device knows about earlier days", {5, 1, 0}, {9, 1, 0}, {9, 1, 0}, true},
      {"both end today, and 7 days are more than 6", {5, 0, 0}, {9, 0, 3}, {9, 0, 3}, true},
      {"both end today, and 6 days are more than 5", {9, 0, 5}, {5, 0, 0}, {5, 0, 0}, true},
      {"theirs starts the day after ours", {9, 4, 0}, {3, 0, 0}, {9, 0, 0}, true},
      {"ours starts the day after theirs", {3, 0, 0}, {9, 4, 0}, {9, 0, 0}, true},
      {"days are missing before theirs", {9, 6, 0}, {3, 0, 0}, {3, 0, 0}, true},
      {"days are missing before ours", {3, 0, 0}, {9, 6, 0}, {3, 0, 0}, false},
      {"the other device has used a saver since", {5, 3, 0}, {5, 0, 2}, {5, 0, 2}, true},
      {"the other device doesn't know about the saver", {9, 0, 4}, {9, 6, 0}, {9, 0, 4}, false},
  };
  for (const auto& [why, here, there, expectedStreak, changesOurs] : cases) {
    SCOPED_TRACE(why);
    const auto [combined, hasChanged] = StreakManager::CompareAndCombineStreaks(toJson(here), toJson(there));
    const Json expected = toJson(expectedStreak);
    for (auto name : {"start", "workLastDone", "inactiveDays"}) EXPECT_EQ(combined[name], expected[name]) << name;
    EXPECT_EQ(hasChanged, changesOurs);
  }
  const Json withoutDays = Json::Object();
  EXPECT_TRUE(StreakManager::CompareAndCombineStreaks(toJson({5, 1, 0}), withoutDays).first.IsNull())
      << "there's nothing to combine";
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

    SetStreak(/*length=*/6, /*daysAgo=*/5);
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
  Savers::UseStreakSaver();
  Savers::ActivateStreakSaver();
  EXPECT_FALSE(Savers::StreakSaverActive());
}

TEST_F(Streaks, CannotUseMoreSaversThanThereAre) {
  Savers::SetStreakSavers(1);
  for (int i = 0; i < 2; ++i) Savers::UseStreakSaver();
  EXPECT_EQ(Savers::StreakSavers(), 0);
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

using PersonalBests = StateFixture;

TEST_F(PersonalBests, OnlyChangeIfTheyAreBeaten) {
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
    EXPECT_EQ(RecordManager::UpdateRecord(id, value, alwaysUpdate, productSection), isRecord) << id;
    EXPECT_EQ(RecordManager::GetRecord<int>(id, productSection), storedValue) << id;
  }
  EXPECT_EQ(State::GetJsonPropertyList<Json>("records", productSection).size(), 2) << "each record must be stored once";
}

TEST_F(PersonalBests, IncludeTheLongestStreakOfBothProductsThatShareIt) {
  RecordManager::UpdateRecord("longestStreak", 7, /*alwaysUpdate=*/false, "tables");
  const bool isRecord = RecordManager::UpdateRecord("longestStreak", 3, /*alwaysUpdate=*/false, "maths");
  EXPECT_TRUE(isRecord) << "this is always true for the longest streak";
  EXPECT_EQ(RecordManager::GetRecord<int>("longestStreak", "maths"), 7);
}

TEST_F(PersonalBests, KeepTheLatestTextBecauseTextsCannotBeCompared) {
  RecordManager::UpdateRecord("bestTable", "7x");
  RecordManager::UpdateRecord("bestTable", "3x");
  EXPECT_EQ(RecordManager::GetRecord<std::string>("bestTable", productSection), "3x");
  EXPECT_EQ(State::GetJsonPropertyList<Json>("records", productSection).size(), 1) << "each record must be stored once";
}
