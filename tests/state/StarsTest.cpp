#include "StateFixture.h"

class Stars : public StateFixture {
 protected:
  void AddDay(int daysAgo, const Json& more) {
    auto days = Work();
    Json day = more.Copy();
    day.Set("unixTimestamp", Days::TodayStart() - daysAgo * Days::length);
    days.push_back(day);
    State::SetJsonProperty("workDuringWeek", days, productSection);
  }
};

TEST_F(Stars, AreAddedUpOverAllProducts) {
  State::SetJsonProperty("totalStarsEarned", 10, "maths");
  State::SetJsonProperty("totalStarsEarned", 5, "english");
  for (int nothingEarned : {0, -3}) State::AddStars(nothingEarned);
  State::AddStars(3);
  EXPECT_EQ(Number("totalStarsEarned"), 10 + 3);
  EXPECT_EQ(Number("totalStarsEarned", "universal"), 10 + 3 + 5);
  EXPECT_EQ(Number("points"), 3);
  EXPECT_EQ(Number("starsThisWeek"), 3);
}

// Green begins at the target, and amber at half of it, rounded up.
TEST_F(Stars, DecideTheZoneOfTheWeek) {
  constexpr int maxHealthyStars = 7 * 200;  // seven times the daily limit
  struct Case {
    int target, stars;
    std::string zone;
    int starsToGreen, starsToAmber;
  };
  const Case cases[] = {{40, maxHealthyStars + 1, "Overuse", 0, 0},
                        {40, maxHealthyStars, "Green", 0, 0},
                        {40, 40, "Green", 0, 0},
                        {40, 39, "Amber", 1, 0},
                        {40, 20, "Amber", 20, 0},
                        {40, 19, "Red", 21, 1},
                        {35, 18, "Amber", 17, 0},
                        {35, 17, "Red", 18, 1},
                        {35, 0, "Red", 35, 18},
                        {0, 0, "Green", 0, 0}};
  for (const auto& [target, stars, zone, starsToGreen, starsToAmber] : cases) {
    SCOPED_TRACE(fmt::format("{} of {} stars", stars, target));
    State::SetJsonProperty("targetStars", target, productSection);
    State::SetJsonProperty("starsThisWeek", stars, productSection);
    EXPECT_EQ(Finish(State::GetTargetStatus()), zone);
    EXPECT_EQ(Finish(State::StarsRequiredToReachGreenZone()), starsToGreen);
    EXPECT_EQ(Finish(State::StarsRequiredToReachAmberZone()), starsToAmber);
  }
}

// The target is five days' questions and ten more stars.
TEST_F(Stars, TargetIsStoredOnceThePlacementTestIsDone) {
  constexpr int fiveADay = 5 * 5 + 10, sevenADay = 5 * 7 + 10;
  EXPECT_EQ(Finish(State::GetTargetStars()), fiveADay);
  EXPECT_EQ(Number("targetStars"), 0);

  State::SetJsonProperty("assessmentDone", true, productSection);
  State::SetJsonProperty("kelvraAge", Decimal(8.12), productSection);  // at this age, there are seven questions a day
  EXPECT_EQ(Finish(State::GetTargetStars()), sevenADay);
  EXPECT_EQ(Number("targetStars"), sevenADay);
}

TEST_F(Stars, TargetIsFixedInTimesTables) {
  SetProduct(Constants::TABLES);
  State::SetJsonProperty("timesTablesData", Json::Object(), productSection);
  EXPECT_EQ(Finish(State::GetTargetStars()), 50);
}

TEST_F(Stars, TargetCantBeMissedBeforeItWasMetOnce) {
  State::SetJsonProperty("targetStars", 45, productSection);
  EXPECT_TRUE(Finish(State::IsUserMeetingTarget()));
  State::SetJsonProperty("starsThisWeek", 45, productSection);
  EXPECT_TRUE(Finish(State::IsUserMeetingTarget()));
  State::SetJsonProperty("starsThisWeek", 44, productSection);
  EXPECT_FALSE(Finish(State::IsUserMeetingTarget()));
}

TEST_F(Stars, FromGamesCountForTheDay) {
  for (int daysAgo : {30, 27, 8, 6, 1}) AddDay(daysAgo, Parse("{'points': 5}"));
  State::UpdateTodaysWorkRecordForGames(4, 60);
  State::UpdateTodaysWorkRecordForGames(2, 30);
  EXPECT_EQ(Work()[0], Json::Object({{"pointsOnGames", 6},
                                     {"points", 6},
                                     {"secondsOnGames", 90},
                                     {"saveTimestamp", Days::Now()},
                                     {"unixTimestamp", Days::TodayStart()},
                                     {"date", "2026-03-10 00:00:00"}}));
  EXPECT_EQ(Work().size(), 5) << "the day 30 days ago is too old";
  EXPECT_EQ(Number("starsThisWeek"), 6 + 5 + 5) << "two of the earlier days belong to this week";
  EXPECT_EQ(State::StarsEarnedToday(), 6);
}

TEST_F(Stars, AreCountedForEachGame) {
  State::UpdateStarsEarnedForGame(4, "Spaceman");
  EXPECT_EQ(Number("starsEarnedSpaceman"), 4);
}

TEST_F(Stars, StopAtTheDailyLimitUnlessAnAdultTurnsItOff) {
  AddDay(0, Parse("{'points': 200}"));  // this is the limit
  EXPECT_FALSE(State::IsHealthyUsageExceeded());
  State::UpdateTodaysWorkRecordForGames(1, 1);
  EXPECT_TRUE(State::IsHealthyUsageExceeded());

  // An adult can lift the limit for a day, or turn it off.
  State::SetJsonProperty("healthyUsageUnlocked", Days::Today(), productSection);
  EXPECT_FALSE(State::IsHealthyUsageExceeded());

  State::SetJsonProperty("healthyUsageUnlocked", Days::Today() - 1, productSection);
  for (auto [stored, isEnabled] : {std::pair("0", false), {"false", false}, {"1", true}}) {
    State::SetJsonProperty("healthyUsageEnabled", Parse(stored), productSection);
    EXPECT_EQ(State::IsHealthyUsageExceeded(), isEnabled) << stored;
    EXPECT_EQ(State::GetJsonProperty(StateKeys::healthyUsageEnabled, true), isEnabled) << stored;
  }
}

TEST_F(Stars, ShowWhatWasDoneToday) {
  auto dayWith = [](ExerciseKind exercise, int stars) {
    const Json exercises = Json::List({Json::Object({{"exerciseTypeId", exercise.Id()}})});
    return Json::Object({{"points", stars}, {"exercises", exercises}});
  };
  AddDay(/*daysAgo=*/1, dayWith("xADay", 5));
  EXPECT_FALSE(State::QuestionsAnsweredAtLeastOnceToday());
  EXPECT_FALSE(State::ExercisesCompletedTodayIncludeAnyOf({"xADay"}));

  AddDay(/*daysAgo=*/0, dayWith("assessment", 0));
  EXPECT_TRUE(State::QuestionsAnsweredAtLeastOnceToday()) << "the placement test counts even without stars";
  EXPECT_TRUE(State::ExercisesCompletedTodayIncludeAnyOf({"addAnExtra", "xADay", "assessment"}));
  EXPECT_FALSE(State::ExercisesCompletedTodayIncludeAnyOf({"addAnExtra"}));
}
