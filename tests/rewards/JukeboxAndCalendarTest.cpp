#include "rewards/RewardWorld.h"
#include "rewards/calendar/WinterCalendar.h"
#include "state/progress/Days.h"

class WinterRewardWorld : public RewardWorld {
 protected:
  Ref<MyRobotJukebox> jukebox;
  Ref<WinterCalendar> calendar;

  // Replaces the screen with the two widgets, which are in the pet's room in the real app.
  void ShowJukeboxAndCalendar(const std::string& members) {
    Begin("maths", members);
    for (const Ref<SceneObject>& child : Stage::Scene().Children()) child->SetActive(false);
    jukebox = Instantiate<MyRobotJukebox>({"rewards/MyRobotJukebox"}, &Stage::Scene());
    calendar = Instantiate<WinterCalendar>({"rewards/WinterCalendar"}, &Stage::Scene());
    calendar->myRobotJukebox = jukebox;
    app->Frame();
  }
  static void SetDate(int year, int month, int day) { Clock::SetUtc(MakeDateTime(year, month, day, 12)); }
  void TapDoor(int day) {
    Tap("doorContainer/" + std::to_string(day));
    app->Wait(1);
  }
  // Returns the text of the message that it closes.
  std::string CloseMessage() {
    const std::string message = MessageOf("WinterCalendar/okPopup");
    Answer("WinterCalendar/okPopup");
    return message;
  }
};

TEST_F(WinterRewardWorld, SongsCanBeBoughtAndPlayInTurn) {
  ShowJukeboxAndCalendar(R"({"points":25,"accessoriesPurchased":{"jukebox":true}})");
  EXPECT_EQ(jukebox->GetJukeboxStatus(), "Purchased");
  State::SetJsonProperty("dayJukeboxActivated", Days::Today(), "versioned");
  EXPECT_EQ(jukebox->GetJukeboxStatus(), "Active");

  // Each song costs 10 stars, so the child can't pay for the third one.
  jukebox->Show(true);
  app->Wait(2.3);
  app->Picture("jukebox-stars");
  app->Wait(2);
  for (std::string song : {"adventureTime", "basementJazz", "aStarryEvening"}) {
    Tap(song + "/buySongButton");
    app->Picture("jukebox-offer");
    Tap("messageActionButton");
  }
  EXPECT_EQ(Points(), 5);
  EXPECT_EQ(Stored("songsOwned"), Json::Parse(R"({"adventureTime":true,"basementJazz":true})"));

  // The music goes on after the jukebox is closed.
  Tap("playPauseButton");
  app->PictureInAllShapes("jukebox-playing");
  jukebox->RefreshChristmasTracksToDisplay();
  Tap("closeJukebox");
  EXPECT_EQ(jukebox->CurrentSong->myTrack.key, "adventureTime");
  constexpr double untilSongHasEnded = 70;  // seconds
  app->Wait(untilSongHasEnded);
  EXPECT_EQ(jukebox->CurrentSong->myTrack.key, "basementJazz");
  EXPECT_TRUE(jukebox->audioSource->IsPlaying());
  app->Wait(untilSongHasEnded);
  EXPECT_FALSE(jukebox->audioSource->IsPlaying()) << "the child owns no song after this one";
}

TEST_F(WinterRewardWorld, CalendarDoorOpensOnItsDay) {
  ShowJukeboxAndCalendar(R"({"points":50})");
  Clock::SetTimeZone(std::chrono::hours(-11));
  int gifts = 0;
  calendar->onAccessoryGiven.Add(calendar.Get(), [&](const std::string&) { ++gifts; });
  calendar->Show();
  app->Wait(0.5);

  SetDate(2026, 12, 2);
  TapDoor(3);
  EXPECT_EQ(CloseMessage(), "This door opens on the 3rd. Come back then!");

  TapDoor(1);  // was missed yesterday, so it costs 50 stars
  Answer("buyDoorPopup");
  app->Wait(1);
  EXPECT_TRUE(CloseMessage().starts_with("You got a tree!"));
  EXPECT_EQ(Points(), 0);

  // From now on, the child comes every day.
  for (int day = 2; day <= 24; ++day) {
    SetDate(2026, 12, day);
    TapDoor(day);
    CloseMessage();
  }
  app->PictureInAllShapes("calendar-open");
  EXPECT_EQ(gifts, 24);
  EXPECT_EQ(Stored("adventDoors").Size(), 24u);
  EXPECT_FALSE(Stored("accessoriesPurchased").Has("baubleGreen")) << "in maths, its door gives a song";
  EXPECT_EQ(Stored("consumablesPurchased").Size(), 3u) << "three gifts are treats";
  const int64_t candyCaneGiven = ToUnixSeconds(MakeDateTime(2026, 12, 19, 12));
  EXPECT_NEAR(Stored("candyCaneLengthTime").As<int64_t>(0), candyCaneGiven, 60)
      << "in UTC, as the pet's shop stores it";
  EXPECT_TRUE(app->Find("songTrackContainer")->Find("christmasLogo"));
}

TEST_F(WinterRewardWorld, WinterGiftsAreRemovedOnThe31stOfMarch) {
  ShowJukeboxAndCalendar(R"({"adventRemoved2026":true,"adventDoors":{"1":true},
                             "songsOwned":{"groove":true,"christmasLogo":true},
                             "accessoriesPurchased":{"xmasTree":true,"topHat":true}})");
  SetDate(2027, 3, 30);
  WinterCalendar::RemoveWinterContentFromJsonIfRequired();
  EXPECT_EQ(Stored("adventDoors").Size(), 1u);

  SetDate(2027, 3, 31);
  WinterCalendar::RemoveWinterContentFromJsonIfRequired();
  EXPECT_TRUE(Stored("adventDoors").IsNull());
  EXPECT_TRUE(Stored("adventRemoved2026").IsNull());
  EXPECT_EQ(Stored("songsOwned"), Json::Parse(R"({"groove":true})"));
  EXPECT_EQ(Stored("accessoriesPurchased"), Json::Parse(R"({"topHat":true})"));
}
