// Tests who can open the friends' pages, and what is the same on all of them.
#include "FriendsFixture.h"
#include "localisation/Terms.h"
#include "social/lists/Leaderboards.h"
#include "state/progress/Days.h"

using testing::HasSubstr;

class FriendsTest : public FriendsFixture {
 protected:
  // Sets what the page's lock depends on, and updates the lock.
  void UpdateLock(int starsToday, bool isPlaced, bool targetApplies) {
    const Json today = Json::Object({{"unixTimestamp", Days::TodayStart()}, {"points", starsToday}});
    Set("workDuringWeek", Json::List({today}));
    State::SetJsonProperty(StateKeys::starsThisWeek, starsToday);
    Set("assessmentDone", isPlaced);
    Set("applyTarget", targetApplies);
    button->message.clear();
    button->Refresh();
    app->Wait(0.1);
  }
};

TEST_F(FriendsTest, LockDependsOnTodaysWorkThePlacementTestAndTheTarget) {
  Begin();
  struct Case {
    std::string what;
    int starsToday;
    bool isPlaced, targetApplies;
    bool isLocked, canBeUnlocked;
    std::string message;
  };
  const Case cases[] = {{"no work today", 0, true, false, true, false, Terms::messagePageLockedNoWorkToday()},
                        {"no work today, and a target", 0, true, true, true, false,
                         Format(Terms::messageMustBeInGreenZoneToUnlockX(), "Friends")},
                        {"target reached", 500, true, true, false, false, ""},
                        {"target not reached", 1, true, true, true, true, ""},
                        {"no placement test", 500, false, true, true, false, Terms::messagePressBaseline()}};
  for (const auto& [what, starsToday, isPlaced, targetApplies, isLocked, canBeUnlocked, message] : cases) {
    SCOPED_TRACE(what);
    UpdateLock(starsToday, isPlaced, targetApplies);
    EXPECT_EQ(button->locked, isLocked);
    EXPECT_EQ(button->unlockable, canBeUnlocked);
    EXPECT_EQ(button->message, message);
    EXPECT_EQ(button->padlock->ActiveSelf(), isLocked);
  }
}

TEST_F(FriendsTest, LockedPageSaysWhatIsMissing) {
  Begin();
  UpdateLock(/*starsToday=*/500, /*isPlaced=*/false, /*targetApplies=*/true);
  TapInDrawer("friendsMenuButton");
  EXPECT_THAT(TextsOn(button->okPopup->object), HasSubstr(Terms::messagePressBaseline()));
  EXPECT_FALSE(friends->object->IsActive());
}

TEST_F(FriendsTest, GrownUpCanOpenThePageBeforeTheTargetIsReached) {
  Begin();
  UpdateLock(/*starsToday=*/1, /*isPlaced=*/true, /*targetApplies=*/true);
  TapInDrawer("friendsMenuButton");
  app->Wait(1);
  EXPECT_FALSE(friends->object->IsActive());
  Tap("pinModal/modal/messages/boxes");
  app->Type("4321");  // the PIN of Kim's teacher
  Tap("pinModal/modal/buttons/primaryButton");
  app->Wait(4);
  EXPECT_TRUE(friends->object->IsActive());
}

TEST_F(FriendsTest, GuestsAreSentStraightToSignUp) {
  OpenMenu("maths");
  EXPECT_TRUE(app->Get<FriendsMenuButton>("friendsMenuButton")->Refresh().IsDone());
  TapInDrawer("friendsMenuButton");
  EXPECT_TRUE(app->Find("signUp/baseView")->IsActive());
  EXPECT_FALSE(app->Find("FriendsView")->IsActive());
  EXPECT_THAT(backend->ReceivedBodies("getevents"), testing::IsEmpty());
}

TEST_F(FriendsTest, VisitingThePageCountsTowardsABadgeOnceADay) {
  Begin();
  for (int visit = 0; visit < 2; ++visit) {
    OpenFriends();
    EXPECT_EQ(DaysOf("hawkeye"), 1);
  }
}

TEST_F(FriendsTest, OfflineMessageReplacesNoFriendsMessage) {
  Begin();
  BuildSettings::Instance->forceOfflineWorking = true;
  OpenFriends();
  EXPECT_EQ(TextsOn(feed->object), Terms::messageFeatureUnavailableOffline());
  app->PictureInAllShapes("friends-offline");
  Tap("SecretFilesButton");
  EXPECT_EQ(TextsOn(files->object), Terms::messageFeatureUnavailableOffline());
  Tap("LeaderboardsButton");
  EXPECT_EQ(app->Get<Leaderboards>("leaderboards")->messageText->GetText(), Terms::messageFeatureUnavailableOffline());
}

TEST_F(FriendsTest, UnreadableRepliesLeavePagesEmptyUntilTheNextVisit) {
  Begin();
  backend->server.AnswerNext("POST", "/api/getevents", {.body = "<html>"});
  AnswerNext("getleaderboarddata", "7");
  OpenFriends();
  EXPECT_TRUE(feed->noEventsMessage->IsActive());
  app->PictureInAllShapes("no-news");
  Tap("SecretFilesButton");
  EXPECT_EQ(TextsOn(files->object), Terms::labelNoSecretFiles());

  OpenFriends();
  EXPECT_FALSE(feed->noEventsMessage->IsActive());
}

TEST(FriendNames, LastNameIsShortenedToItsInitial) {
  for (auto [lastName, shortName] : {std::pair("Reid", "Mia R"), {" reid", "Mia R"}})
    EXPECT_EQ(Friends::ShortName({.first_name = "Mia", .last_name = lastName}), shortName);
  EXPECT_EQ(Friends::ShortName({.first_name = "梓萱", .last_name = "王"}), "王梓萱");
}

// A child who signed up with a class code has one name, which is stored as both first and last name.
TEST(FriendNames, ChildWithOneNameHasNoInitial) {
  for (const char* lastName : {" ", "Mia"})
    EXPECT_EQ(Friends::ShortName({.first_name = "Mia", .last_name = lastName}), "Mia");
}
