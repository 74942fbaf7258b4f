#include "StateFixture.h"

class Stars : public StateFixture {
 protected:
  void AddDay(int daysAgo, const Json& more) {
    auto days = Work();
    Json day = more.Copy();
    day.Set("unixTimestamp", Days::TodayStart() - daysAgo * Days::length);
    days.push_back(day);
    State::SetJsonProperty("workDuringWeek", days, "versioned");
  }
};

TEST_F(Stars, AreAddedUpOverAllProducts) {
  State::SetJsonProperty("totalStarsEarned", 10, "maths");
  State::SetJsonProperty("totalStarsEarned", 5, "english");
  State::AddStars(0);
  State::AddStars(-3);
  State::AddStars(3);
  EXPECT_EQ(Number("totalStarsEarned"), 13);
  EXPECT_EQ(Number("totalStarsEarned", "universal"), 18);
  EXPECT_EQ(Number("points"), 3);
  EXPECT_EQ(Number("starsThisWeek"), 3);
}

TEST_F(Stars, DecideTheZoneOfTheWeek) {
  struct Case {
    int target, stars;
    std::string zone;
    int starsToGreen, starsToAmber;
  };
  const Case cases[] = {{40, 1401, "Overuse", 0, 0}, {40, 1400, "Green", 0, 0}, {40, 40, "Green", 0, 0},
                        {40, 39, "Amber", 1, 0},     {40, 20, "Amber", 20, 0},  {40, 19, "Red", 21, 1},
                        {35, 18, "Amber", 17, 0},    {35, 17, "Red", 18, 1},    {35, 0, "Red", 35, 18},
                        {0, 0, "Green", 0, 0}};
  for (const auto& [target, stars, zone, starsToGreen, starsToAmber] : cases) {
    State::SetJsonProperty("targetStars", target, "versioned");
    State::SetJsonProperty("starsThisWeek", stars, "versioned");
    EXPECT_EQ(Finish(State::GetTargetStatus()), zone);
    EXPECT_EQ(Finish(State::StarsRequiredToReachGreenZone()), starsToGreen);
    EXPECT_EQ(Finish(State::StarsRequiredToReachAmberZone()), starsToAmber);
  }
}

TEST_F(Stars, TargetIsStoredOnceThePlacementTestIsDone) {
  EXPECT_EQ(Finish(State::GetTargetStars()), 35);
  EXPECT_EQ(Number("targetStars"), 0);

  State::SetJsonProperty("assessmentDone", true, "versioned");
  State::SetJsonProperty("kelvraAge", Decimal(8.12), "versioned");
  EXPECT_EQ(Finish(State::GetTargetStars()), 45);
  EXPECT_EQ(Number("targetStars"), 45);

  EXPECT_TRUE(Finish(State::IsUserMeetingTarget())) << "the target doesn't apply yet";
  State::SetJsonProperty("starsThisWeek", 45, "versioned");
  EXPECT_TRUE(Finish(State::IsUserMeetingTarget()));
  State::SetJsonProperty("starsThisWeek", 44, "versioned");
  EXPECT_FALSE(Finish(State::IsUserMeetingTarget()));

  SetProduct(Constants::TABLES);
  State::SetJsonProperty("timesTablesData", Json::Object(), "versioned");
  EXPECT_EQ(Finish(State::GetTargetStars()), 50);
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

  State::UpdateStarsEarnedForGame(4, "Spaceman");
  EXPECT_EQ(Number("starsEarnedSpaceman"), 4);
}

TEST_F(Stars, StopAtTheDailyLimitUnlessAnAdultTurnsItOff) {
  AddDay(0, Parse("{'points': 200}"));  // this is the limit
  EXPECT_FALSE(State::IsHealthyUsageExceeded());
  State::UpdateTodaysWorkRecordForGames(1, 1);
  EXPECT_TRUE(State::IsHealthyUsageExceeded());

  // An adult can lift the limit for a day, or turn it off.
  State::SetJsonProperty("healthyUsageUnlocked", Days::Today(), "versioned");
  EXPECT_FALSE(State::IsHealthyUsageExceeded());

  State::SetJsonProperty("healthyUsageUnlocked", Days::Today() - 1, "versioned");
  for (auto [stored, isEnabled] : {std::pair("0", false), {"false", false}, {"1", true}}) {
    State::SetJsonProperty("healthyUsageEnabled", Parse(stored), "versioned");
    EXPECT_EQ(State::IsHealthyUsageExceeded(), isEnabled) << stored;
    EXPECT_EQ(State::GetJsonProperty(StateKeys::healthyUsageEnabled, true), isEnabled) << stored;
  }
}

TEST_F(Stars, ShowWhatWasDoneToday) {
  AddDay(1, Parse("{'points': 5, 'exercises': [{'exerciseTypeId': 1}]}"));
  EXPECT_FALSE(State::QuestionsAnsweredAtLeastOnceToday());
  EXPECT_FALSE(State::ExercisesCompletedTodayIncludeAnyOf({"xADay"}));

  AddDay(0, Parse("{'points': 0, 'exercises': [{'exerciseTypeId': 15}]}"));
  EXPECT_TRUE(State::QuestionsAnsweredAtLeastOnceToday());
  EXPECT_TRUE(State::ExercisesCompletedTodayIncludeAnyOf({"addAnExtra", "xADay", "assessment"}));
  EXPECT_FALSE(State::ExercisesCompletedTodayIncludeAnyOf({"addAnExtra"}));
}
