#include "StateFixture.h"

class KeptAchievements : public StateFixture {
 protected:
  // The child has worked in times tables on a laptop, and on a tablet without a network, which has more stars. Returns
  // what the two devices have once each has merged the other's copy.
  static std::vector<Json> MergeOnEachDevice(Json onLaptop, Json onTablet) {
    onLaptop.Set("totalStarsEarned", 100);
    onTablet.Set("totalStarsEarned", 120);
    const Json laptop = Json::Object({{"tables", onLaptop}});
    const Json tablet = Json::Object({{"tables", onTablet}});
    std::vector<Json> results;
    for (auto& [device, server] : {std::pair(tablet, laptop), std::pair(laptop, tablet)}) {
      const Json merged = device.Copy();
      const bool hasChanged = Merge(merged, server);
      EXPECT_TRUE(hasChanged);
      const bool hasChangedAgain = Merge(merged, server);
      EXPECT_FALSE(hasChangedAgain);
      results.push_back(merged["tables"]);
    }
    return results;
  }
};

// The last table was mastered on the laptop, and all the others on the tablet.
TEST_F(KeptAchievements, AllTablesAreUnlockedIfTheTwoDevicesTogetherHaveMasteredThem) {
  constexpr int lastTable = 7;
  Json onTablet = Json::Object();
  for (int table = 1; table <= 12; ++table) {
    const bool isMastered = table != lastTable;
    onTablet.Set(std::to_string(table), Json::Object({{"mastered", isMastered}, {"locked", isMastered}}));
  }
  const Json laptop = Parse("{'timesTablesData': {'7': {'mastered': true, 'locked': true}}}");
  const Json tablet = Json::Object({{"timesTablesData", onTablet}});
  for (const Json& merged : MergeOnEachDevice(laptop, tablet)) {
    for (const auto& [table, record] : merged["timesTablesData"].Members()) {
      EXPECT_TRUE(record.Get("mastered", false)) << table;
      EXPECT_FALSE(record.Get("locked", true)) << table << " can't be practised";
    }
  }
}

TEST_F(KeptAchievements, BadgesComeFromTheDeviceThatEarnedThemMoreOften) {
  const Json laptop = Parse(
      "{'badges': [{'id': 4, 'progress': 100, 'achieved': 'Monday'}, {'id': 5},"
      "{'id': 7, 'achievedHistory': {'2026-01': 'Friday', '2026-02': 'Tuesday'}}]}");
  const Json tablet = Parse(
      "{'badges': [{'id': 4, 'progress': 50}, {'id': 6, 'progress': 0, 'achievedHistory': {'1': 'Sunday'}},"
      "{'id': 7, 'achievedHistory': {'2026-01': 'Friday'}}]}");
  for (const Json& merged : MergeOnEachDevice(laptop, tablet)) {
    EXPECT_EQ(merged["badges"], Parse("[{'id': 4, 'progress': 100, 'achieved': 'Monday'},"
                                      "{'id': 6, 'progress': 0, 'achievedHistory': {'1': 'Sunday'}},"
                                      "{'id': 7, 'achievedHistory': {'2026-01': 'Friday', '2026-02': 'Tuesday'}}]"))
        << "badge 5 was never earned, so it isn't added to those of the tablet, which has more stars";
  }
}

TEST_F(KeptAchievements, BestRecordsAndLevelsAreKept) {
  const Json laptop = Parse(
      "{'monkeyGamePlusHighestLevel': 9, 'records': [{'recordID': 'best60Score', 'value': 25},"
      "{'recordID': 'fastestExercise', 'value': 30}, {'recordID': 'currentStreak', 'value': 8}]}");
  const Json tablet = Parse(
      "{'monkeyGamePlusHighestLevel': 3, 'records': [{'recordID': 'best60Score', 'value': 20},"
      "{'recordID': 'fastestExercise', 'value': 40}, {'recordID': 'currentStreak', 'value': 2}]}");
  for (const Json& merged : MergeOnEachDevice(laptop, tablet)) {
    EXPECT_EQ(merged["monkeyGamePlusHighestLevel"], Json(9));
    EXPECT_EQ(merged["records"],
              Parse("[{'recordID': 'best60Score', 'value': 25}, {'recordID': 'fastestExercise', 'value': 30},"
                    "{'recordID': 'currentStreak', 'value': 2}]"))
        << "the current streak isn't a best value, so it's that of the tablet, which has more stars";
  }
}

TEST_F(KeptAchievements, LatestExerciseIsKept) {
  const int64_t inJanuary = ToUnixSeconds(MakeDateTime(2026, 1, 1));
  const int64_t inMarch = ToUnixSeconds(MakeDateTime(2026, 3, 10));
  const Json laptop = Json::Object({{"lastExerciseCompletedTimestamp", inMarch}});
  const Json tablet = Json::Object({{"lastExerciseCompletedTimestamp", inJanuary}});
  for (const Json& merged : MergeOnEachDevice(laptop, tablet)) {
    EXPECT_EQ(merged["lastExerciseCompletedTimestamp"], Json(inMarch))
        << "an older time would look like a long absence, and ask for a new placement test";
  }
}

// The child bought a hat and a song on the tablet while it had no network.
TEST_F(KeptAchievements, PurchasesAreKeptAndPaidForOnce) {
  const Json laptop = Parse(
      "{'maths': {'totalStarsEarned': 150, 'points': 130, 'accessoriesPurchased': {'ball': true},"
      "'consumablesPurchased': ['apple']}}");
  const Json tablet = Parse(
      "{'maths': {'totalStarsEarned': 120, 'points': 40, 'accessoriesPurchased': {'ball': true, 'hat': true,"
      "'apple': true}, 'songsOwned': {'waltz': true}}}");
  for (auto& [device, server] : {std::pair(tablet, laptop), std::pair(laptop, tablet)}) {
    const Json merged = device.Copy();
    for (int merge = 0; merge < 2; ++merge) {  // the second merge mustn't change anything
      Merge(merged, server);
      EXPECT_EQ(merged["maths"].Get("points", 0), 150 - 80)
          << "the tablet has all purchases, for which 80 stars were spent";
      EXPECT_EQ(merged["maths"]["accessoriesPurchased"], Parse("{'ball': true, 'hat': true}"))
          << "the apple has been eaten";
      EXPECT_EQ(merged["maths"]["songsOwned"], Parse("{'waltz': true}"));
    }
  }
}

// A potion from the shop has ten uses. The child has used the red one seven times on the laptop.
TEST_F(KeptAchievements, PotionsAreKeptButNotRefilled) {
  const Json laptop = Parse(
      "{'spell': {'totalStarsEarned': 150, 'points': 130, 'potionsPurchasedCount': 2,"
      "'potionsOwned': {'red': 3, 'green': 4}}}");
  struct Case {
    const char *boughtOnTablet, *membersOnTablet, *mergedPotions;
    int mergedPoints;  // the laptop's 150 stars, less those that were spent on the tablet
  };
  const Case cases[] = {
      {"nothing new", "'points': 100, 'potionsPurchasedCount': 2, 'potionsOwned': {'red': 10}",
       "{'red': 3, 'green': 4}", 130},
      {"a blue potion", "'points': 80, 'potionsPurchasedCount': 2, 'potionsOwned': {'red': 10, 'blue': 10}",
       "{'red': 3, 'green': 4, 'blue': 10}", 110},
      {"a second green potion", "'points': 80, 'potionsPurchasedCount': 3, 'potionsOwned': {'red': 3, 'green': 14}",
       "{'red': 3, 'green': 14}", 110}};
  for (const auto& [boughtOnTablet, membersOnTablet, mergedPotions, mergedPoints] : cases) {
    SCOPED_TRACE(boughtOnTablet);
    const Json tablet = Parse(fmt::format("{{'spell': {{'totalStarsEarned': 120, {}}}}}", membersOnTablet));
    for (auto& [device, server] : {std::pair(tablet, laptop), std::pair(laptop, tablet)}) {
      const Json merged = device.Copy();
      Merge(merged, server);
      EXPECT_EQ(merged["spell"]["potionsOwned"], Parse(mergedPotions));
      EXPECT_EQ(merged["spell"].Get("points", 0), mergedPoints);
    }
  }
}

// The child has bought a hat on the laptop and a ball on the tablet. When the two copies have been merged on one
// device, the other device still has the app open, and saves its copy again when it's closed.
TEST_F(KeptAchievements, MergedCopyCountsAsNewerThanBothSources) {
  const Json laptop =
      Parse("{'maths': {'totalStarsEarned': 50, 'saveTimestampUnix': 20, 'accessoriesPurchased': {'hat': 1}}}");
  const Json tablet =
      Parse("{'maths': {'totalStarsEarned': 50, 'saveTimestampUnix': 10, 'accessoriesPurchased': {'ball': 1}}}");
  for (auto& [device, server] : {std::pair(tablet, laptop), std::pair(laptop, tablet)}) {
    const Json merged = device.Copy();
    Merge(merged, server.Copy());
    EXPECT_EQ(merged["maths"]["accessoriesPurchased"], Parse("{'hat': 1, 'ball': 1}"));
    EXPECT_GT(merged["maths"].Get("saveTimestampUnix", 0), 20);
  }
}

// In April, the child has only seen their pet on the tablet, where the winter gifts are gone, and has bought a hat.
TEST_F(KeptAchievements, SpringPurchasesAreKeptWithoutLastWintersGifts) {
  const Json tablet = Parse(
      "{'maths': {'totalStarsEarned': 120, 'points': 90, 'adventRemoved2026': true,"
      "'accessoriesPurchased': {'hat': true}}}");
  Json laptop = Parse(
      "{'maths': {'totalStarsEarned': 150, 'points': 150, 'adventRemoved2025': true, 'adventDoors': {'1': true},"
      "'accessoriesPurchased': {'xmasTree': true}}}");
  auto mergedMaths = [&] {
    const Json merged = tablet.Copy();
    Merge(merged, laptop);
    return merged["maths"];
  };
  // The laptop has more stars, so its copy goes on, and gets the hat.
  EXPECT_TRUE(mergedMaths()["accessoriesPurchased"].Has("hat"));
  EXPECT_FALSE(mergedMaths().Has("adventRemoved2026")) << "the pet's room would no longer remove the tree";
  EXPECT_EQ(mergedMaths().Get("points", 0), 150 - 30) << "the hat cost 30 stars";

  // If the tablet has more stars, its copy goes on, and mustn't get the tree back.
  for (const char* stars : {"totalStarsEarned", "points"}) laptop["maths"].Set(stars, 100);
  EXPECT_EQ(mergedMaths()["accessoriesPurchased"], Parse("{'hat': true}"));
  EXPECT_EQ(mergedMaths().Get("points", 0), 120 - 30);
}

// It's December. On the tablet, without a network, the child has opened two doors of the winter calendar, which gave
// them a tree, and has turned the jukebox on. On the laptop, they haven't visited their pet since last winter.
TEST_F(KeptAchievements, DecemberPurchasesAreNotForSaleAgain) {
  constexpr int starsSpentOnTablet = 120 - 17;
  const Json laptop = Parse("{'maths': {'totalStarsEarned': 150, 'points': 150, 'adventRemoved2025': true}}");
  const Json tablet = Parse(
      "{'maths': {'totalStarsEarned': 120, 'points': 17, 'adventRemoved2026': true, 'dayJukeboxActivated': 20814,"
      "'adventDoors': {'1': true, '5': true}, 'accessoriesPurchased': {'xmasTree': true}}}");
  for (auto& [device, server] : {std::pair(tablet, laptop), std::pair(laptop, tablet)}) {
    const Json merged = device.Copy();
    Merge(merged, server);
    for (const char* name : {"adventDoors", "accessoriesPurchased", "dayJukeboxActivated"}) {
      EXPECT_EQ(merged["maths"][name], tablet["maths"][name]) << name;
    }
    EXPECT_EQ(merged["maths"].Get("points", 0), 150 - starsSpentOnTablet);
    EXPECT_TRUE(merged["maths"].Has("adventRemoved2026"))
        << "this says that last winter's gifts are gone, or the pet's room would remove the new ones";
  }
}

// "consumablesPurchased" lists the food that the pet has had. Most food runs out, so if one copy doesn't have it any
// more, it has been eaten. But winter treats never run out.
TEST_F(KeptAchievements, WinterTreatIsKeptAfterThePetHasHadIt) {
  const Json laptop = Parse("{'maths': {'totalStarsEarned': 150}}");
  const Json tablet = Parse(
      "{'maths': {'totalStarsEarned': 120, 'accessoriesPurchased': {'gingerbreadMan': true},"
      "'consumablesPurchased': ['gingerbreadMan']}}");
  for (auto& [device, server] : {std::pair(tablet, laptop), std::pair(laptop, tablet)}) {
    const Json merged = device.Copy();
    Merge(merged, server);
    EXPECT_EQ(merged["maths"]["accessoriesPurchased"], Parse("{'gingerbreadMan': true}"));
  }
}
