#include "../state/StateFixture.h"
#include "badges/BadgeManager.h"
#include "state/progress/RecordManager.h"

class BadgeManagerTest : public StateFixture {
 protected:
  const std::vector<int32_t> allProducts = {1, 2, 3, 4};

  BadgeManagerTest() {
    BadgeManager::badgesEarnedBetweenLZViews = 0;
    SceneParameters::exercise = "";
  }
  ~BadgeManagerTest() { BadgeManager::badges.clear(); }

  // Adds badges of one family with the IDs 1, 2 … Each requires the previous one.
  void UseFamily(const std::string& family, const std::vector<int>& thresholds, int firstId = 1) {
    BadgeManager::badges.clear();
    AddFamily(family, thresholds, firstId);
  }
  void AddFamily(const std::string& family, const std::vector<int>& thresholds, int firstId) {
    const bool isRepeatable = family == "STREAK" || family == "CLEARTRICKYQUESTIONS" || family.ends_with("LEVEL");
    for (int id = firstId; const int threshold : thresholds) {
      Badge badge{.id = id,
                  .typeTag = family,
                  .valueRequired = threshold,
                  .canAchieveMultiple = isRepeatable,
                  .productIds = allProducts};
      if (id > firstId) badge.badgePrerequisites = {id - 1};
      BadgeManager::badges.push_back(badge);
      ++id;
    }
  }
  static Json Entry(int id = 1) {
    for (auto& entry : State::GetJsonPropertyList<Json>("badges", productSection))
      if (entry.Get("id", 0) == id) return entry;
    return {};
  }
  static int Progress(int id = 1) { return Entry(id).Get("progress", -1); }
  static void Set(const char* member, const Json& value, StateSection section = productSection) {
    State::SetJsonProperty(member, value, section);
  }
  static int Update(const char* family) { return Finish(BadgeManager::UpdateBadgeProgress(family)); }
  // Pretends that the child has learned every day for this many days.
  static void SetStreak(int days) {
    int64_t today = Days::Today();
    Json streak = Json::Object({{"currentStreak", days}, {"start", today - days + 1}, {"workLastDone", today}});
    Set("streakMaths", streak, "universal");
  }
};

TEST_F(BadgeManagerTest, OneBadgeOpensTheNext) {
  UseFamily("TOTALSTARSEARNED", {100, 500, 1000, 2000});
  Set("totalStarsEarned", 1200);
  EXPECT_EQ(Update("TOTALSTARSEARNED"), 3);
  EXPECT_EQ(BadgeManager::badgesEarnedBetweenLZViews, 3);
  EXPECT_EQ(Entry(1), Parse("{'id': 1, 'progress': 100, 'achieved': '2026-03-10 15:00:00', 'recentlyAchieved': true}"));
  EXPECT_EQ(Entry(4), Parse("{'id': 4, 'progress': 60}"));
  EXPECT_EQ(Update("TOTALSTARSEARNED"), 0);
  EXPECT_EQ(Update("UNKNOWN"), 0);
}

TEST_F(BadgeManagerTest, NewBadgesAreNotCountedForTheNextChild) {
  UseFamily("TOTALSTARSEARNED", {100, 500, 1000, 2000});
  Set("totalStarsEarned", 1200);
  Update("TOTALSTARSEARNED");
  EXPECT_EQ(BadgeManager::badgesEarnedBetweenLZViews, 3);

  SignIn({.id = 8, .username = "ben", .first_name = "Ben", .api_token = "token"});
  Update("TOTALSTARSEARNED");
  EXPECT_EQ(BadgeManager::badgesEarnedBetweenLZViews, 0) << "the next child would see them as new";
}

TEST_F(BadgeManagerTest, WithoutACatalogueNothingChanges) {
  BadgeManager::badges.clear();
  Json before = State::currentState.Copy();
  EXPECT_EQ(Update("TOTALSTARSEARNED"), 0);
  Finish(BadgeManager::UpdateAllBadgesProgress());
  EXPECT_EQ(State::currentState, before);
}

TEST_F(BadgeManagerTest, EachFamilyHasItsOwnMeasureOfProgress) {
  struct BadgeToEarn {
    const char* family;
    int threshold;
  };
  struct StoredMember {
    const char *name, *value;
    StateSection section = productSection;
  };
  struct Expected {
    int progress;
    bool isEarned = false;
  };
  struct Case {
    const char* what;
    BadgeToEarn badge;
    StoredMember member;
    Expected expected;
  };
  // Arms with odd numbers are right arms, and those with even numbers are left arms. "potionsOwned" says how much is
  // left of each potion, in tenths. Mixed potions have a C in their names.
  const std::vector<Case> cases = {
      {"99.5 % is rounded up, but isn't enough",
       {"TOTALSTARSEARNED", 200},
       {"totalStarsEarned", "199"},
       {.progress = 100}},
      {"exercises of one kind",
       {"POWERUPSCOMPLETED", 5},
       {"exercisesCompletedByTypeId", "{'14': 4}"},
       {.progress = 80}},
      {"word exercises and word tests without a mistake",
       {"OLYMPICGOLDNEWWORDS", 5},
       {"exercisesCompletedPerfectlyByTypeId", "{'6': 2, '13': 3}"},
       {.progress = 100, .isEarned = true}},
      {"a right arm, and two versions of the left one",
       {"ROBOTBUILDER", 9},
       {"accessoriesPurchased", "{'arms1': 1, 'arms2': 1, 'arms12': 1}", "maths"},
       {.progress = 22}},
      {"an arm, the torso, and a hat, which isn't a part",
       {"ROBOTBUILDER", 9},
       {"accessoriesPurchased", "{'arms12': 1, 'bodyParts3': 1, 'hat': 1}", "maths"},
       {.progress = 22}},
      {"both arms",
       {"ROBOTBUILDER", 2},
       {"accessoriesPurchased", "{'arms12': true, 'arms1': true}", "maths"},
       {.progress = 100, .isEarned = true}},
      {"two accessories, and an arm, which isn't one",
       {"ACCESSORIESMATHS", 4},
       {"accessoriesPurchased", "['hat', 'arms1', 'bow']", "maths"},
       {.progress = 50}},
      {"a potion, two of another, one of them half used, and mixed ones, which don't count",
       {"POTIONSPURCHASED", 4},
       {"potionsOwned", "{'A1': 10, 'B2': 15, 'C3': 30}", "spell"},
       {.progress = 75}},
      {"more doors than necessary",
       {"WINTERCHALLENGE", 2},
       {"adventDoors", "{'1': 1, '2': 1, '3': 1}"},
       {.progress = 150, .isEarned = true}},
      {"the number of questions left, instead of a percentage",
       {"CLEARTRICKYQUESTIONS", 5},
       {"trickyQuestions", "[1, 2, 3, 4, 5, 6]"},
       {.progress = 6}},
      {"a mastered table",
       {"MASTEREDTIMESTABLE", 7},
       {"timesTablesData", "{'7': {'mastered': true}}", "tables"},
       {.progress = 100, .isEarned = true}}};
  for (const auto& [what, badge, member, expected] : cases) {
    SCOPED_TRACE(badge.family + std::string(": ") + what);
    State::currentState = State::GenerateNewCurrentState();
    Set("pet", "RobotHead1", "maths");
    UseFamily(badge.family, {badge.threshold});
    Set(member.name, Parse(member.value), member.section);
    EXPECT_EQ(Update(badge.family), expected.isEarned);
    EXPECT_EQ(Progress(), expected.progress);
  }
}

TEST_F(BadgeManagerTest, AllRounderNeedsAllProducts) {
  UseFamily("ALLROUNDER", {100});
  for (StateSection section : {StateSection("maths"), StateSection("english"), StateSection("tables")})
    Set("totalStarsEarned", 100, section);
  EXPECT_EQ(Update("ALLROUNDER"), 0);
  EXPECT_EQ(Progress(), 75);
  Set("totalStarsEarned", 100, "spell");
  EXPECT_EQ(Update("ALLROUNDER"), 1);
}

// --- Overlapping updates

static std::function<void()> actionDuringUpdate;  // empty once it has run
// Runs an action during the next update, at the moment when it queries the content database. As that's closed here, the
// query writes to the log, which triggers the action.
static void DoDuringUpdate(std::function<void()> action) {
  actionDuringUpdate = std::move(action);
  Log::SetSink([](Log::Level, const std::string&) {
    const std::function<void()> pendingAction = std::exchange(actionDuringUpdate, nullptr);
    if (pendingAction) pendingAction();
  });
}

class BadgeOverlapTest : public BadgeManagerTest {
 protected:
  BadgeOverlapTest() {
    SceneObject::Create("content", &Stage::Scene())->Add<QuestionDAO>();
    UseFamily("TOTALSTARSEARNED", {10, 20});
    AddFamily("MASTEREDTIMESTABLE", {7}, 10);
    Set("totalStarsEarned", 20);
    Set("timesTablesData", Parse("{'7': {'mastered': true}}"), "tables");
  }
  ~BadgeOverlapTest() { Log::SetSink({}); }
};

TEST_F(BadgeOverlapTest, UpdatesKeepEachOthersBadges) {
  DoDuringUpdate([] { EXPECT_EQ(Update("TOTALSTARSEARNED"), 2); });
  EXPECT_EQ(Update("MASTEREDTIMESTABLE"), 1);
  EXPECT_FALSE(actionDuringUpdate);
  for (int id : {1, 2, 10}) EXPECT_TRUE(Entry(id).Has("achieved")) << id;
}

TEST_F(BadgeOverlapTest, UpdateGivesNoBadgesToTheNextChild) {
  DoDuringUpdate([this] { SignIn({.id = 8, .username = "ben", .first_name = "Ben", .api_token = "token"}); });
  EXPECT_EQ(Update("MASTEREDTIMESTABLE"), 0);
  EXPECT_FALSE(actionDuringUpdate);
  EXPECT_TRUE(State::GetJsonProperty("badges", productSection).IsNull());
}

// --- Days

TEST_F(BadgeManagerTest, TimeOfDayBadgesCountEachDayOnce) {
  UseFamily("EARLYBIRD", {1, 5});
  AddFamily("NOONTIDE", {1}, 10);
  auto addStarsAt = [](int day, int hour, int minute) {
    Clock::SetUtc(MakeDateTime(2026, 3, day, hour, minute));
    State::AddStars(1);
  };
  for (int minute : {0, 1, 59}) addStarsAt(10, 11, minute);
  EXPECT_EQ(Number("earlyBirdDayCountMaths"), 1);
  EXPECT_TRUE(Entry(1).Has("achieved"));
  EXPECT_EQ(Number("noontideDayCountMaths"), 0);

  addStarsAt(10, 12, 0);
  addStarsAt(10, 18, 0);  // too late for afternoon tea
  addStarsAt(10, 5, 59);  // too early for the early bird
  EXPECT_EQ(Number("noontideDayCountMaths"), 1);
  EXPECT_EQ(Number("afternoonTeaDayCountMaths"), 0);
  EXPECT_EQ(BadgeManager::GetDayWhenBadgeProgressed("earlyBird"), Days::Today());

  addStarsAt(9, 8, 0);  // the clock has been set back
  EXPECT_EQ(Number("earlyBirdDayCountMaths"), 1);
  addStarsAt(11, 8, 0);
  EXPECT_EQ(Number("earlyBirdDayCountMaths"), 2);
  EXPECT_EQ(Progress(2), 40);
}

// --- Days in a row

TEST_F(BadgeManagerTest, StreakBadgeCanBeEarnedAgain) {
  UseFamily("STREAK", {7});
  SetStreak(7);
  EXPECT_EQ(Update("STREAK"), 1);
  EXPECT_EQ(Update("STREAK"), 0);

  SetStreak(2);
  EXPECT_EQ(Update("STREAK"), 0);
  EXPECT_FALSE(Entry().Has("achieved"));
  EXPECT_EQ(Progress(), 29) << "two of seven days";

  SetStreak(8);
  EXPECT_EQ(Update("STREAK"), 1);
  EXPECT_EQ(Entry()["achievedHistory"].Size(), 2u);
}

// The child had this streak before the app had badges.
TEST_F(BadgeManagerTest, OldStreakRecordCountsAsAnEarlierBadge) {
  UseFamily("STREAK", {7});
  RecordManager::UpdateRecord("longestStreak", 14, false, productSection);
  SetStreak(3);
  EXPECT_EQ(Update("STREAK"), 1) << "one streak earns one badge, however long it was";
  EXPECT_EQ(Entry()["achievedHistory"]["1"].As<std::string>(), "2026-03-10 15:00:00");
  EXPECT_FALSE(Entry().Has("achieved"));
  EXPECT_EQ(Progress(), 43) << "three of seven days";
  EXPECT_EQ(BadgeManager::badgesEarnedBetweenLZViews, 0) << "it isn't new, so the learning zone mustn't announce it";
}

TEST_F(BadgeManagerTest, FirstWeekAndWeekendBadgesGrowDayByDay) {
  enum DayInMarch { Wednesday = 11, Friday = 13, Saturday = 14, Sunday = 15 };
  struct Case {
    const char *what, *family;
    int firstId;
    DayInMarch day;
    int streak, progress;
  };
  const Case cases[] = {{"Monday to Wednesday", "WEEKDAYSTREAK", 140, Wednesday, 3, 60},
                        {"Monday is missing", "WEEKDAYSTREAK", 140, Wednesday, 2, 0},
                        {"the weekdays are over", "WEEKDAYSTREAK", 140, Saturday, 6, 0},
                        {"all five weekdays", "WEEKDAYSTREAK", 140, Friday, 5, 100},
                        {"half of the weekend", "WEEKENDSTREAK", 135, Saturday, 1, 50},
                        {"the whole weekend", "WEEKENDSTREAK", 135, Sunday, 2, 100},
                        {"the weekend hasn't begun", "WEEKENDSTREAK", 135, Friday, 5, 0}};
  for (const auto& [what, family, firstId, day, streak, progress] : cases) {
    State::currentState = State::GenerateNewCurrentState();
    UseFamily(family, {1}, firstId);
    Clock::SetUtc(MakeDateTime(2026, 3, day, 15));
    SetStreak(streak);
    EXPECT_EQ(Update(family), progress == 100) << what;
    EXPECT_EQ(Progress(firstId), progress) << what;
  }
}

// All badges of a family share the counter, and an update checks each badge several times. The week must count once.
TEST_F(BadgeManagerTest, WeekCountsOnceForAllBadgesOfAFamily) {
  UseFamily("WEEKDAYSTREAK", {1, 2, 4}, 140);
  constexpr int badgeForFourWeeks = 142;
  for (Badge& badge : BadgeManager::badges) badge.badgePrerequisites.clear();

  Clock::SetUtc(MakeDateTime(2026, 3, 13, 15));  // a Friday
  SetStreak(5);
  Update("WEEKDAYSTREAK");
  Update("WEEKDAYSTREAK");
  EXPECT_EQ(Number("weekdayStreakCount"), 1);
  EXPECT_EQ(Progress(badgeForFourWeeks), 25);

  PassDays(7);
  SetStreak(12);
  EXPECT_EQ(Update("WEEKDAYSTREAK"), 1);
  EXPECT_EQ(Number("weekdayStreakCount"), 2);
  EXPECT_EQ(Progress(badgeForFourWeeks), 50);
}

// --- Exercises and games

TEST_F(BadgeManagerTest, TrickyQuestionsBadgeCanBeEarnedOnceAMonth) {
  UseFamily("CLEARTRICKYQUESTIONS", {5});
  auto updateWithQuestionsLeft = [](int count) {
    Json trickyQuestions = Json::List();
    for (int i = 0; i < count; ++i) trickyQuestions.Add(i);
    Set("trickyQuestions", trickyQuestions);
    return Update("CLEARTRICKYQUESTIONS");
  };
  EXPECT_EQ(updateWithQuestionsLeft(8), 0);
  EXPECT_EQ(updateWithQuestionsLeft(5), 0) << "the exercise wasn't about tricky questions";

  EXPECT_EQ(updateWithQuestionsLeft(8), 0);
  SceneParameters::exercise = "trickyQuestions";
  EXPECT_EQ(updateWithQuestionsLeft(5), 1);
  EXPECT_EQ(updateWithQuestionsLeft(8), 0);
  EXPECT_EQ(updateWithQuestionsLeft(4), 0) << "only once a month";
  EXPECT_EQ(Progress(), 5) << "until next month, the badge keeps the number with which it was earned";

  PassDays(31);
  EXPECT_EQ(updateWithQuestionsLeft(8), 0);
  EXPECT_FALSE(Entry().Has("achieved"));
  EXPECT_EQ(updateWithQuestionsLeft(5), 1);
}

TEST_F(BadgeManagerTest, GameLevelBadgeCanBeEarnedForEachOperation) {
  UseFamily("BAKERYBLASTLEVEL", {10});
  Set("cakeGamePlusHighestLevel", 12, "maths");
  Set("cakeGameMinusHighestLevel", 4, "maths");
  EXPECT_EQ(Update("BAKERYBLASTLEVEL"), 1);
  EXPECT_EQ(Update("BAKERYBLASTLEVEL"), 0);

  Set("cakeGameMinusHighestLevel", 10, "maths");
  EXPECT_EQ(Update("BAKERYBLASTLEVEL"), 1);
  EXPECT_TRUE(Entry()["achievedHistory"].Has("plus") && Entry()["achievedHistory"].Has("minus"));
}

// The badge for six questions a day is earned when the child gets seven.
TEST_F(BadgeManagerTest, XADayBadgeCountsConceptsUntilTheChildMovesOn) {
  OpenDatabases();  // concepts for ages 6.5, 6.75 and 7, at which there are six questions a day
  constexpr int forSixADay = 1, forSevenADay = 2;
  UseFamily("MOVEXADAY", {6, 7}, /*firstId=*/forSixADay);
  Set("kelvraAge", "6.8");
  EXPECT_EQ(Update("MOVEXADAY"), 0);
  EXPECT_EQ(Progress(forSixADay), 67) << "two of three concepts";
  EXPECT_TRUE(Entry(forSevenADay).IsNull());

  Set("kelvraAge", "8.12");  // from here on, there are seven
  EXPECT_EQ(Update("MOVEXADAY"), 1);
}

TEST_F(BadgeManagerTest, TimesTableBadgeCountsQuestionsAndAccuracy) {
  OpenDatabases();  // the 12 times table has 20 questions
  UseFamily("MASTEREDTIMESTABLE", {12}, 10);
  Set("timesTablesData", Parse("{'12': {'question': 10, 'accuracyLearn': {'correct': 19, 'answered': 20}}}"), "tables");
  Update("MASTEREDTIMESTABLE");
  EXPECT_EQ(Progress(10), 45 + 10) << "half of the 90 % for the questions, and 10 % for accurate answers";
}

// --- Which badges are open

TEST_F(BadgeManagerTest, BadgeIsOpenIfItsConditionsAreMet) {
  Set("kelvraAge", "12.5");  // at this age, there are ten questions a day
  Set("badges", Parse("[{'id': 3, 'achievedHistory': {'1': '2026-01-01 10:00:00'}}, {'id': 4, 'progress': 99}]"));
  struct Case {
    const char* what;
    Badge badge;
    bool isOpen;
  };
  const Case cases[] = {
      {"of another product", {.typeTag = "STREAK", .productIds = {2}}, false},
      {"needs a lost badge", {.typeTag = "STREAK", .productIds = allProducts, .badgePrerequisites = {3}}, true},
      {"needs an unfinished badge", {.typeTag = "STREAK", .productIds = allProducts, .badgePrerequisites = {4}}, false},
      {"begins today", {.typeTag = "STREAK", .productIds = allProducts, .startDate = "2026-03-10"}, true},
      {"begins tomorrow", {.typeTag = "STREAK", .productIds = allProducts, .startDate = "2026-03-11"}, false},
      {"ended yesterday", {.typeTag = "STREAK", .productIds = allProducts, .endDate = "2026-03-09"}, false},
      {"for nine questions a day", {.typeTag = "MOVEXADAY", .valueRequired = 9, .productIds = allProducts}, false},
      {"for ten questions a day", {.typeTag = "MOVEXADAY", .valueRequired = 10, .productIds = allProducts}, true},
      {"for robots, but the pet isn't one", {.typeTag = "ROBOTBUILDER", .productIds = allProducts}, false}};
  for (const auto& [what, badge, isOpen] : cases)
    EXPECT_EQ(BadgeManager::AreBadgePrerequisitesMet(badge, /*ignorePrerequisites=*/false), isOpen) << what;
}

TEST_F(BadgeManagerTest, AClosedBadgeKeepsItsProgress) {
  UseFamily("TOTALSTARSEARNED", {100, 100});
  BadgeManager::badges[1].badgePrerequisites.clear();
  Finish(BadgeManager::CreateAllRequiredBadgeEntries());
  Set("badges", Parse("[{'id': 1, 'progress': 0}, {'id': 2, 'progress': 40}]"));

  for (Badge& badge : BadgeManager::badges) badge.endDate = "2026-01-01";
  EXPECT_FALSE(BadgeManager::CreateRequiredBadgeJsonEntries(BadgeManager::badges));
  EXPECT_TRUE(Entry(1).IsNull());
  EXPECT_EQ(Progress(2), 40);
}
