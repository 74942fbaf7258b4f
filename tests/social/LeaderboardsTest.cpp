#include "FriendsFixture.h"
#include "social/lists/Leaderboards.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

class LeaderboardsTest : public FriendsFixture {
 protected:
  static constexpr int eve = 108, evesClass = 42;

  std::vector<std::string> LeaderboardRows() {
    return RowsOf(app->Get<Leaderboards>("leaderboards")->leaderboardContent);
  }
};

// Dot had a streak of nine days, but hasn't worked since the day before yesterday.
TEST_F(LeaderboardsTest, LeaderboardRanksTheClassAndIgnoresStreaksThatEnded) {
  constexpr char currentStreaks[] = "pages/tab2", longestStreaks[] = "pages/tab3";
  Begin();
  OpenFriends();
  Tap("LeaderboardsButton");
  app->PictureInAllShapes("leaderboard");
  Tap(currentStreaks);
  const std::vector<std::string> rows = LeaderboardRows();
  const std::string cy = "<b>Cy L|0";  // he has typed "<b>" in front of his name
  EXPECT_THAT(rows, UnorderedElementsAre("Ann B|4", "Bo|2", "Dot F|0", cy, "Kim R|0"));
  EXPECT_EQ(rows.at(0), "Ann B|4");
  Tap(longestStreaks);
  EXPECT_EQ(LeaderboardRows().at(0), "Dot F|9");
}

TEST_F(LeaderboardsTest, EqualScoresShareARank) {
  Begin();
  Json friendsData = Json::List();
  for (const int stars : {3, 12, 1, 12, 5, 3, 12})
    friendsData.Add(Json::Object({{"first_name", "A"}, {"last_name", " "}, {"seven_days_stars", stars}}));
  AnswerNext("getleaderboarddata", friendsData.Write());
  OpenFriends();
  Tap("LeaderboardsButton");
  EXPECT_THAT(LeaderboardRows(), ElementsAre("A|12", "A|12", "A|12", "A|5", "A|3", "A|3", "4|A|1"));

  const auto board = app->Get<Leaderboards>("leaderboards");
  auto medalOfRow = [&](size_t row) {
    return board->leaderboardContent->Child(row)->Get<LeaderboardRow>()->numberImage->GetPicture();
  };
  EXPECT_TRUE(medalOfRow(2) == board->goldMedal);
  EXPECT_TRUE(medalOfRow(3) == board->silverMedal);
  EXPECT_TRUE(medalOfRow(5) == board->bronzeMedal);
}

// Eve's teacher has closed the leaderboards, but not the secret files.
TEST_F(LeaderboardsTest, ClassIsOnlyHiddenWhereTheTeacherTurnedItOff) {
  Begin("maths", eve, evesClass);
  OpenFriends();
  EXPECT_EQ(backend->ReceivedBodies("getleaderboarddata").size(), 2u) << "one list must be without the class";
  Tap("LeaderboardsButton");
  EXPECT_THAT(LeaderboardRows(), ElementsAre(testing::StartsWith("Eve W|")));
  Tap("SecretFilesButton");
  EXPECT_EQ(files->folderElements.size(), 2u) << "Eve's own folder, and her classmate Fay's";
}

TEST_F(LeaderboardsTest, HiddenClassDoesntAppearIfTheListWithoutItIsMissing) {
  Begin("maths", eve, evesClass);
  OpenFriends();
  button->myFriendsInitialData->filteredLeaderboardData.clear();  // as if the request for this list had failed
  Tap("LeaderboardsButton");
  EXPECT_THAT(LeaderboardRows(), testing::IsEmpty());
}
