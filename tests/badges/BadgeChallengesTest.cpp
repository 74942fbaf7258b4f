#include "../state/StateFixture.h"
#include "badges/BadgeManager.h"
#include "badges/parts/BadgePages.h"

// Uses the challenges that ship with the maths app.
class BadgeChallengesTest : public StateFixture {
 protected:
  static constexpr int summer = 258, summer250 = 314, summer500 = 315, autumn = 266, backToSchool = 318,
                       backToSchoolInSeptember = 319, winter = 519, allRounder = 313;
  static constexpr int noEntry = -1;  // instead of the progress

  BadgeChallengesTest() {
    SetProduct(Constants::MATHS);
    BadgeManager::badges.clear();
    EXPECT_TRUE(Assets::Open("build/content"));
    State::SetJsonProperty("countryCode", "sco", "universal");
    UserManager::student->created_at = "2024-01-01 10:00:00";
  }
  ~BadgeChallengesTest() { BadgeManager::badges.clear(); }

  static Json Entry(int id) { return BadgeManager::EntryOf(BadgePages::ReadBadgeEntries(), id); }
  static void VisitOn(DateTime time) {
    Clock::SetUtc(time);
    BadgeManager::badges.clear();  // simulates a restart of the app
    Finish(BadgePages::UpdateBadgeEntries());
  }
  // Returns the number of new badges.
  static int ReceiveSummerProgress(const char* data) {
    return Finish(BadgeManager::UpdateBadgeProgressWithData("SUMMERCHALLENGE", Parse(data)));
  }
};

TEST_F(BadgeChallengesTest, BackendDataFillsAndEarnsTheSummerBadges) {
  Clock::SetUtc(MakeDateTime(2025, 7, 20));
  EXPECT_EQ(ReceiveSummerProgress("{'registered': true, 'starsEarned': 250, 'progress': 40, 'starsRequired': 750}"), 1);
  EXPECT_TRUE(Entry(summer250).Has("achieved")) << "the milestone of 250 stars";
  EXPECT_EQ(Entry(summer), Parse("{'id': 258, 'progress': 40, 'registered': true, 'starsEarned': 250,"
                                 " 'currentStreak': 0, 'starsRequired': 750, 'streakRequired': 0}"));
  EXPECT_EQ(Entry(summer500),
            Parse("{'id': 315, 'progress': 50, 'registered': true, 'starsEarned': 250,"
                  " 'currentStreak': 0, 'starsRequired': 500, 'streakRequired': 0, 'milestone': true}"));

  const char* completed = "{'registered': true, 'starsEarned': 300, 'progress': 40, 'completed': true}";
  EXPECT_EQ(ReceiveSummerProgress(completed), 1);
  EXPECT_EQ(Entry(summer).Get("progress", 0), 100);
  EXPECT_TRUE(Entry(summer).Get("recentlyAchieved", false));
  EXPECT_EQ(ReceiveSummerProgress(completed), 0);

  VisitOn(MakeDateTime(2026, 3, 20));
  EXPECT_TRUE(Entry(summer).Has("achieved")) << "an earned badge is never lost";
  EXPECT_TRUE(Entry(summer500).IsNull());
}

TEST_F(BadgeChallengesTest, ChallengesRestartFromZeroEveryYear) {
  VisitOn(MakeDateTime(2030, 7, 20));
  ReceiveSummerProgress("{'registered': true, 'starsEarned': 100}");
  EXPECT_EQ(Entry(summer500).Get("progress", noEntry), 20);

  Clock::SetUtc(MakeDateTime(2031, 2, 1));  // the app has been left open since July 2030
  Finish(BadgePages::UpdateBadgeEntries());
  EXPECT_TRUE(Entry(summer500).IsNull());
  EXPECT_FALSE(Entry(backToSchool).IsNull()) << "its dates are those of the new year";

  VisitOn(MakeDateTime(2031, 7, 20));
  EXPECT_EQ(Entry(summer500).Get("progress", noEntry), 0);
}

TEST_F(BadgeChallengesTest, BackToSchoolHasABadgeForEachOfItsTwoSeasons) {
  VisitOn(MakeDateTime(2031, 2, 1));
  EXPECT_FALSE(Entry(backToSchool).IsNull());

  VisitOn(MakeDateTime(2031, 9, 20));
  EXPECT_TRUE(Entry(backToSchool).IsNull());
  EXPECT_FALSE(Entry(backToSchoolInSeptember).IsNull());
}

TEST_F(BadgeChallengesTest, WinterCalendarBadgeOnlyExistsWhileTheCalendarIsOpen) {
  BuildSettings::Instance->enableTestDateForAccessories = false;
  VisitOn(MakeDateTime(2026, 12, 10));
  State::SetJsonProperty(StateKeys::adventDoors, Json::Object({{"9", true}, {"10", true}}));
  EXPECT_EQ(Finish(BadgeManager::UpdateBadgeProgress("WINTERCHALLENGE")), 0);
  EXPECT_GT(Entry(winter).Get("progress", 0), 0);

  VisitOn(MakeDateTime(2027, 3, 10));
  EXPECT_TRUE(Entry(winter).IsNull());
}

TEST_F(BadgeChallengesTest, OnlyRegisteredChildrenKeepAChallengeUntilItEnds) {
  VisitOn(MakeDateTime(2025, 6, 30));
  EXPECT_TRUE(Entry(summer).IsNull()) << "it hasn't begun yet";
  VisitOn(MakeDateTime(2025, 8, 17));
  EXPECT_FALSE(Entry(summer).IsNull());
  VisitOn(MakeDateTime(2025, 8, 19));
  EXPECT_TRUE(Entry(summer).IsNull()) << "it's too late to register";

  ReceiveSummerProgress("{'registered': true, 'progress': 10}");
  VisitOn(MakeDateTime(2025, 8, 31));
  EXPECT_FALSE(Entry(summer).IsNull());
  VisitOn(MakeDateTime(2025, 9, 2));
  EXPECT_TRUE(Entry(summer).IsNull()) << "it's over";
}

TEST_F(BadgeChallengesTest, SummerChallengeDependsOnCountryAndAge) {
  for (auto [country, isOffered] : {std::pair("ni", true), {"usa", false}, {"aus", false}}) {
    State::SetJsonProperty("countryCode", country, "universal");
    VisitOn(MakeDateTime(2025, 7, 20));
    EXPECT_EQ(!Entry(summer).IsNull(), isOffered) << country;
  }

  // Children who are still under eight on 1 September 2025 need fewer stars.
  for (auto [dateOfBirth, stars] : {std::pair("2017-09-02", 600), {"2017-09-01", 750}, {"unknown", 750}}) {
    UserManager::student->date_of_birth = dateOfBirth;
    EXPECT_EQ(BadgeManager::StarsRequiredForSummerChallenge(), stars) << dateOfBirth;
  }
}

TEST_F(BadgeChallengesTest, GuestsOnlySeeBadgesThatTheyCanEarnWithoutAnAccount) {
  State::SetJsonProperty("totalStarsEarned", 100, productSection);
  State::SetJsonProperty("badges", Json::List({Parse("{'id': 313, 'progress': 25}")}), productSection);
  for (const char* token : {" ", "token"}) {
    UserManager::student->api_token = token;
    const bool hasAccount = UserManager::HasAccount();
    for (auto [month, challenge] : {std::pair(7, summer), {10, autumn}}) {
      VisitOn(MakeDateTime(2025, month, 10));
      EXPECT_EQ(!Entry(challenge).IsNull(), hasAccount) << month;
    }
    EXPECT_EQ(Entry(allRounder).Get("progress", noEntry), hasAccount ? 25 : noEntry);
    VisitOn(MakeDateTime(2025, 12, 10));
    EXPECT_FALSE(Entry(winter).IsNull());
  }
}

TEST_F(BadgeChallengesTest, BackToSchoolNeedsBothWeeks) {
  struct Case {
    const char* what;
    int dayInFebruary;
    bool isFirstWeekEarned, isSecondWeekEarned;
    int progress;
  };
  const Case cases[] = {{"during the first week", 2, false, false, 0},
                        {"after missing the first week", 6, false, false, noEntry},
                        {"during the second week", 6, true, false, 50},
                        {"after missing the second week", 12, true, false, noEntry},
                        {"after both weeks", 12, true, true, 100}};
  for (const auto& [what, dayInFebruary, isFirstWeekEarned, isSecondWeekEarned, progress] : cases) {
    SCOPED_TRACE(what);
    State::SetJsonProperty("badges", Json::List({Parse("{'id': 318, 'progress': 0}")}), productSection);
    State::SetJsonProperty("backToSchoolJan2026Earned", isFirstWeekEarned, productSection);
    State::SetJsonProperty("backToSchoolFeb2026Earned", isSecondWeekEarned, productSection);
    Clock::SetUtc(MakeDateTime(2026, 2, dayInFebruary, 12));
    Finish(BadgeManager::UpdateBadgeProgress("BACKTOSCHOOL"));
    Finish(BadgePages::UpdateBadgeEntries());

    EXPECT_EQ(Entry(backToSchool).Get("progress", noEntry), progress);
    EXPECT_EQ(Entry(backToSchool).Has("achieved"), progress == 100);
  }
}

TEST_F(BadgeChallengesTest, BackToSchoolCanStillBeEarnedOnItsLastDay) {
  Clock::SetUtc(MakeDateTime(2026, 2, 12, 12));
  State::SetJsonProperty("backToSchoolJan2026Earned", true, productSection);
  Finish(BadgePages::UpdateBadgeEntries());
  EXPECT_TRUE(Entry(backToSchool).IsNull()) << "the badge page no longer shows it";

  State::SetJsonProperty("backToSchoolFeb2026Earned", true, productSection);
  EXPECT_EQ(Finish(BadgeManager::UpdateBadgeProgress("BACKTOSCHOOL")), 1);
  EXPECT_TRUE(Entry(backToSchool).Has("achieved"));
}

TEST_F(BadgeChallengesTest, BackToSchoolIsClosedToChildrenWhoJoinAfterItsStart) {
  // It starts on 18 September at 23:00.
  Clock::SetUtc(MakeDateTime(2026, 9, 20, 12));
  for (auto [joined, isOpen] : {std::pair("2026-09-18 22:00:00", true), {"2026-09-18 23:30:00", false}}) {
    UserManager::student->created_at = joined;
    EXPECT_EQ(BadgeManager::IsBackToSchoolOpen(), isOpen) << joined;
  }
}
