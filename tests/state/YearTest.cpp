// Simulates a child's year, with everything that can happen to a tablet in it.
#include <set>

#include "StateFixture.h"
#include "engine/values/Random.h"
#include "state/progress/RecordManager.h"
#include "state/progress/StreakManager.h"
#include "state/progress/StreakSaverManager.h"

class Year : public StateFixture {
 protected:
  static constexpr int starsADay = 10;
  int stars = 0;  // the number that the child would expect

  Year() {
    OpenDatabases();
    FeatureFlags::SetStreakSaverEnabled(true);
    State::SetJsonProperty("assessmentDone", true, productSection);
    State::SetJsonProperty("kelvraAge", Decimal(6.5), productSection);
  }

  // Does what the learning zone does when it opens, and returns the streak.
  static int OpenLearningZone() {
    if (StreakSaverManager::StreakSaverEarned()) {
      StreakSaverManager::AddStreakSaver();
      StreakSaverManager::SetStreakSaverEarned(false);
    }
    return StreakManager::GetCurrentStreak();
  }

  void Play(const std::string& exercise, int newStars) {
    SceneParameters::isYesterdaysWork = StreakManager::IsYesterdaysWork();
    RecordNew(exercise, Answers({0, 0, 1}, 12, 1 + newStars), newStars);
    WorkRecordManager::FinaliseWorkRecordExercises();
    StreakSaverManager::RecordExercise(true);
    stars += newStars;
    Clock::Skip(std::chrono::minutes(7));
  }

  static void Save() {
    UserManager::student->json = State::currentState.Write();
    StudentDAO::Instance->InsertOrUpdateStudent(*UserManager::student, false);
    EXPECT_TRUE(StudentDAO::Instance->progressSavedOnDevice);
  }
  void RestartApp() {
    Save();
    const Json before = Json::Parse(State::currentState.Write());
    State::NullCurrentState();
    SignIn(*StudentDAO::Instance->GetStudentFromId(7));
    EXPECT_EQ(before["maths"]["workDuringWeek"], State::GetJsonProperty("workDuringWeek", "maths"));
    EXPECT_EQ(Number("totalStarsEarned"), stars);
  }

  // Does a day's work, and waits until the same time on the next day.
  void LearnForADay() {
    const UtcTime start = Clock::Utc();
    OpenLearningZone();

    const bool isDayOfNewLesson = Days::Today() % 7 == 0;
    Play(isDayOfNewLesson ? "newThisWeek" : "xADay", starsADay);
    if (SceneParameters::isYesterdaysWork) Play("revise", starsADay);  // the first exercise has made up for yesterday

    const bool isDayOfCheck = Days::Today() % 5 == 0;
    if (isDayOfCheck) {
      Save();
      CheckDocument();
    }
    Clock::Skip(start + std::chrono::days(1) - Clock::Utc());
  }
  void LearnForDays(int count) {
    for (int i = 0; i < count; ++i) LearnForADay();
  }

  void CheckDocument() {
    constexpr int maxDays = 28;
    const std::vector<Json> days = Work();
    ASSERT_LE(days.size(), maxDays);
    std::set<int64_t> seenDays;
    for (const Json& day : days) {
      const int64_t start = day.Get<int64_t>("unixTimestamp", 0);
      const bool isNew = seenDays.insert(start).second;
      EXPECT_TRUE(isNew) << "a day is in the list twice";
      EXPECT_GE(start, Days::TodayStart() - (maxDays - 1) * Days::length);
    }
    EXPECT_TRUE(seenDays.contains(Days::TodayStart()));
    EXPECT_EQ(Number("totalStarsEarned", "universal"), stars);
    EXPECT_LT(State::currentState.Write().size(), 60'000);
  }
};

// LearnForADay also checks the document, including its size, every five days.
TEST_F(Year, OfLearningKeepsTheDocumentCorrectAndSmall) {
  constexpr int starsOfSixDays = 6 * starsADay;
  LearnForDays(100);
  EXPECT_EQ(OpenLearningZone(), 100);
  Save();
  EXPECT_EQ(Number("starsThisWeek"), starsOfSixDays) << "no exercise has been done today yet";
  EXPECT_EQ(Finish(State::GetTargetStatus()), "Green");
  EXPECT_EQ(StreakSaverManager::StreakSavers(), StreakSaverManager::maximumStreakSavers);
  RestartApp();

  PassDays(1);  // one day is missed, and the first exercise makes up for it
  LearnForADay();
  EXPECT_EQ(OpenLearningZone(), 102);
  LearnForDays(48);
  EXPECT_EQ(OpenLearningZone(), 150);

  PassDays(5);  // the child is ill, and a saver bridges the days
  EXPECT_EQ(OpenLearningZone(), 150);
  LearnForDays(44);
  EXPECT_EQ(OpenLearningZone(), 194);
  RestartApp();

  PassDays(300);  // for one day, the tablet's clock is ahead
  LearnForADay();
  PassDays(-300);
  LearnForDays(100);
  EXPECT_GE(OpenLearningZone(), 100);
  Save();
  EXPECT_EQ(Number("starsThisWeek"), starsOfSixDays) << "the day in the future doesn't count";

  PassDays(20);  // the holidays are too long for any saver
  EXPECT_EQ(OpenLearningZone(), 0);
  LearnForDays(44);
  EXPECT_EQ(OpenLearningZone(), 44);
  EXPECT_EQ(RecordManager::GetRecord<int>("longestStreak", "maths"), 194);
  EXPECT_EQ(State::GetJsonProperty("kelvraAge", productSection, ""), "7") << "the age of the last lesson there is";
  RestartApp();
}

// There are two tablets, and the backend's copy, which is merged into a tablet's copy whenever that tablet is online.
TEST_F(Year, OnTwoDevicesLosesNoWork) {
  Random::Seed(5);
  const Json devices[] = {State::currentState, State::currentState.Copy()};
  Json server = State::currentState.Copy();
  auto sync = [&](const Json& device) {
    Merge(device, server);
    server = device.Copy();
  };
  std::set<int64_t> exerciseTimes;
  for (int day = 0; day < 60; ++day) {
    for (const Json& device : devices) {
      const bool isUsedToday = Random::Whole(0, 3) != 0;
      if (!isUsedToday) continue;

      State::currentState = device;
      OpenLearningZone();
      Play("xADay", Random::Whole(1, 10));
      exerciseTimes.insert(SceneParameters::exerciseTimestamp);

      const bool isOnline = Random::Whole(0, 4) == 0;
      if (isOnline) sync(device);
    }
    PassDays(1);
  }
  for (int i : {0, 1, 0}) sync(devices[i]);

  // Only compare the last weeks, because the documents forget older days.
  const int64_t firstTime = Days::TodayStart() - 20 * Days::length;
  std::multiset<int64_t> expected, found;
  for (const int64_t time : exerciseTimes) {
    if (time >= firstTime) expected.insert(time);
  }
  for (const Json& day : devices[0]["maths"]["workDuringWeek"].Items()) {
    for (const Json& exercise : day["exercises"].Items()) {
      const int64_t time = exercise.Get<int64_t>("unixTimestamp", 0);
      if (time >= firstTime) found.insert(time);
    }
  }
  EXPECT_GT(expected.size(), 20);
  EXPECT_EQ(found, expected);
  EXPECT_EQ(devices[0]["maths"]["workDuringWeek"], devices[1]["maths"]["workDuringWeek"]);
  EXPECT_LT(devices[0].Write().size(), 100'000);
}
