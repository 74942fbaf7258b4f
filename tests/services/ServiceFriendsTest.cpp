#include <fmt/ranges.h>

#include "ServiceTest.h"

class ServiceFriends : public ServiceTest {
 protected:
  Json Friends(const char* operation, int child, int product = maths, bool withClass = true) {
    return Data(operation, As(child, product) + fmt::format(R"(,"with_family":true,"with_class":{})", withClass));
  }
  Json Rows(int child, bool withClass = true) { return Friends("getleaderboarddata", child, maths, withClass); }
};

TEST_F(ServiceFriends, LeaderboardShowsTheWholeClassByFirstName) {
  const struct {
    std::string name;
    int stars, streak;
  } class3[] = {{"<b>Cy", 55, 0}, {"Ann", 180, 4}, {"Bo", 120, 2}, {"Dot", 30, 9}, {"Kim", 0, 0}};
  const Json rows = Rows(kim);
  ASSERT_EQ(rows.Size(), std::size(class3));
  for (size_t i = 0; i < rows.Size(); ++i) {
    EXPECT_EQ(rows[i].Get("first_name", ""), class3[i].name);
    EXPECT_EQ(rows[i].Get("all_time_stars", -1), class3[i].stars) << class3[i].name;
    EXPECT_EQ(rows[i].Get("current_streak", -1), class3[i].streak) << class3[i].name;
  }
}

TEST_F(ServiceFriends, LeaderboardOnlyCountsTheStarsOfTheLastSevenDays) {
  // <b>Cy earned 55 stars three days ago, Ann 120 today and 60 ten days ago, Bo 120 yesterday, and Dot 30 the day
  // before. Kim has none.
  Clock::Skip(std::chrono::days(3));
  EXPECT_EQ(Each(Rows(kim), "seven_days_stars"), "55 120 120 30 0");
  Clock::Skip(std::chrono::days(1));
  EXPECT_EQ(Each(Rows(kim), "seven_days_stars"), "0 120 120 30 0");
}

TEST_F(ServiceFriends, LeaderboardOfTheFamilyOnlyShowsItsChildren) {
  EXPECT_EQ(Each(Rows(kim, /*withClass=*/false), "first_name"), "Kim") << "pupils without a family don't form one";
  EXPECT_EQ(Each(Rows(sam), "first_name"), "Sam") << "parents aren't listed";
}

TEST_F(ServiceFriends, LeaderboardShowsTheStreakFromTheOtherProduct) {
  auto saveStreak = [&](int product, const char* section, int streak) {
    const std::string record = fmt::format(R"({{"recordID":"currentStreak","value":{0},"date":{0}}})", streak);
    Save(sam, product, fmt::format(R"({{"{}":{{"records":[{}]}}}})", section, record));
  };
  saveStreak(tables, "tables", 4);
  saveStreak(maths, "maths", 5);
  for (int product : {maths, tables}) {
    const Json row = Friends("getleaderboarddata", sam, product)[size_t(0)];
    EXPECT_EQ(row.Get("current_streak", 0), 5);
    EXPECT_EQ(Each(row["records"], "date"), "5");  // the app uses this date to see whether the streak has ended
  }
}

TEST_F(ServiceFriends, LeaderboardShowsTheCharacterButNothingPrivate) {
  Save(sam, maths, R"({"universal":{"token":"token-101"},"maths":{"pet":"Cat","robotHeadColour":3,"note":"private",
      "accessoryIsOnScreen":{"hat":true},"badges":[7,{"id":1}],"records":"odd"}})");
  const Json row = Rows(sam)[size_t(0)];
  EXPECT_EQ(row["mathsLeaderboardData"],
            Json::Parse(R"({"currentPet":"Cat","robotHeadColour":3,"accessoryIsOnScreen":{"hat":true}})"));
  EXPECT_EQ(row["badges"].Write() + row["records"].Write(), R"([{"id":1}][])");
  EXPECT_THAT(row.Write(), testing::Not(testing::ContainsRegex("token|private|sam7|2018")));
}

TEST_F(ServiceFriends, ClassOnlySeesTheFirstLetterOfALastName) {
  service->Change([](Database& store) {  // Ann only gave one name, which is stored as both
    store.Execute("UPDATE Account SET last_name = first_name WHERE first_name = 'Ann'");
    store.Execute("UPDATE Account SET last_name = ' Öztürk' WHERE first_name = 'Dot'");
  });
  std::string names;
  for (const Json& row : Rows(kim).Items()) names += row.Get("first_name", "") + "/" + row.Get("last_name", "") + " ";
  EXPECT_EQ(names, "<b>Cy/L Ann/ Bo/ Dot/Ö Kim/R ");
}

TEST_F(ServiceFriends, SaveCreatesOneEventForEachIncreasedNumber) {
  // Exercises of type 1 are the daily questions, type 2 teaches something new, type 15 is the placement test, and type
  // 17 is an assignment.
  const struct {
    const char* what;
    std::string members, newTags;
  } saves[] = {
      {"a badge isn't finished yet, and a single day isn't a streak",
       R"("badges":[{"id":1,"progress":40}],"records":[{"recordID":"currentStreak","value":1}])", ""},
      {"two badges at once", R"("badges":[{"id":1,"achieved":"x"},{"id":2,"achieved":"x"}])", "EARNEDBADGE"},
      {"the same badges", R"("badges":[{"id":1,"achieved":"x"},{"id":2,"achieved":"x"}])", ""},
      {"a streak, nine daily exercises at once, and the placement test, which isn't news",
       R"("records":[{"recordID":"currentStreak","value":5}],"exercisesCompletedByTypeId":{"1":9,"15":1})",
       "NDAYSTREAK COMPLETEDXADAY"},
      {"a lesson and an assignment", R"("exercisesCompletedByTypeId":{"1":9,"2":1,"17":1})",
       "COMPLETEDADDEDEXTRA COMPLETEDNTW"},
      {"a purchase and a journey", R"("accessoriesPurchased":{"hat":true},"countriesVisited":{"fr":true})",
       "TRAVELLEDTOCOUNTRY BOUGHTACCESSORY"},
      {"records in two games",
       R"("records":[{"recordID":"bakeryGameLevel","value":2},{"recordID":"muddleHighestPointsEasy","value":9}])",
       "NEWHIGHSCORE NEWHIGHLEVEL"}};
  std::string allTags;  // the latest first
  for (const auto& [what, members, newTags] : saves) {
    Save(sam, maths, R"({"maths":{)" + members + "}}");
    const bool needsSpace = !newTags.empty() && !allTags.empty();
    allTags = newTags + (needsSpace ? " " : "") + allTags;
    EXPECT_EQ(Each(Friends("getevents", sam), "tag"), allTags) << what;
  }
  EXPECT_EQ(Friends("getevents", sam).Items().back().Get("message", ""), "Sam has earned a new badge");
  EXPECT_EQ(Friends("getevents", sam, english).Size(), 0u);
}

TEST_F(ServiceFriends, EventsInTimesTablesAreInTheReadersLanguage) {
  for (const auto& [country, sentence] : {std::pair("esp", "Sam ha practicado 5 días seguidos"),
                                          {"chn", "Sam连续练习5天了"},
                                          {"eng", "Sam is on a streak of 5 days"}}) {
    Save(sam, tables,
         fmt::format(R"({{"universal":{{"countryCode":"{}"}},
        "tables":{{"records":[{{"recordID":"currentStreak","value":5}}]}}}})",
                     country));
    EXPECT_EQ(Friends("getevents", sam, tables).Items()[0].Get("message", ""), sentence);
  }
}

TEST_F(ServiceFriends, GameRecordIsOnlyNewsOnceADay) {
  auto newsAfterReaching = [&](int level) {
    Save(sam, maths, fmt::format(R"({{"maths":{{"records":[{{"recordID":"monkeyGameLevel","value":{}}}]}}}})", level));
    return Each(Friends("getevents", sam), "tag");
  };
  EXPECT_EQ(newsAfterReaching(2), "NEWHIGHLEVEL");
  EXPECT_EQ(newsAfterReaching(3), "NEWHIGHLEVEL");
  Clock::Skip(std::chrono::days(1));
  EXPECT_EQ(newsAfterReaching(4), "NEWHIGHLEVEL NEWHIGHLEVEL");
}

TEST_F(ServiceFriends, NewChallengeRecordIsNewsInTimesTables) {
  Save(sam, tables, R"({"tables":{"records":[{"recordID":"best60Score","value":12}]}})");
  EXPECT_EQ(Each(Friends("getevents", sam, tables), "tag"), "NEWHIGHSCORE");
}

TEST_F(ServiceFriends, SpellingAssignmentOnlyCountsAsFinishedAfterItsTest) {
  // Exercises of type 3 practise the words, and type 11 is the test.
  for (const char* completedExercises : {R"("3":1)", R"("3":4)", R"("3":4,"11":1)"}) {
    EXPECT_EQ(Friends("getevents", sam, spelling).Size(), 0u) << "before " << completedExercises;
    Save(sam, spelling, fmt::format(R"({{"spell":{{"exercisesCompletedByTypeId":{{{}}}}}}})", completedExercises));
  }
  EXPECT_EQ(Each(Friends("getevents", sam, spelling), "tag"), "COMPLETEDADDEDEXTRA");
}

TEST_F(ServiceFriends, FeedShowsTheClassAndTheLatestEventsFirst) {
  constexpr int bo = 103, cy = 106, dot = 107;
  // Ann has a streak and a badge from today, and another badge from ten days ago.
  const std::vector<int> authors = {ann, ann, bo, dot, cy, ann};
  EXPECT_EQ(Each(Friends("getevents", kim), "user_id"), fmt::format("{}", fmt::join(authors, " ")));
}

TEST_F(ServiceFriends, FeedHasTheLatestHundredEvents) {
  for (int days = 2; days <= 120; ++days) {
    Save(kim, maths, fmt::format(R"({{"maths":{{"records":[{{"recordID":"currentStreak","value":{}}}]}}}})", days));
  }
  const Json feed = Friends("getevents", ann);
  EXPECT_EQ(feed.Size(), 100u);
  EXPECT_EQ(feed[size_t(0)].Get("message", ""), "Kim is on a streak of 120 days");
}

TEST_F(ServiceFriends, OnlyFriendsCanLikeAnEventAndOnlyOnce) {
  const std::string annsEvent = R"(,"event_id":)" + Friends("getevents", kim)[size_t(0)]["id"].Write();
  const struct {
    const char* what;
    int child;
    bool isAccepted;
  } likes[] = {{"her own event", ann, false},
               {"from another class", eve, false},
               {"without a class", sam, false},
               {"from a classmate", kim, true},
               {"from the same classmate", kim, false}};
  for (auto [what, child, isAccepted] : likes)
    EXPECT_EQ(Refusal("likeevent", As(child) + annsEvent).empty(), isAccepted) << what;
  EXPECT_EQ(Friends("getevents", ann)[size_t(0)]["likes"].Write(), fmt::format("[{}]", kim));
  EXPECT_EQ(Data("getinitialdata", As(kim)).Get("events_liked", 0), 1);
  EXPECT_EQ(Data("getinitialdata", As(kim, english)).Get("events_liked", 9), 0);
}
