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
  void OpenJukebox() {
    State::SetJsonProperty("dayJukeboxActivated", Days::Today(), productSection);
    jukebox->Show(/*justActivated=*/true);
    app->Wait(2.3);
    app->Picture("jukebox-stars");
    app->Wait(2);
  }
  void OpenCalendar() {
    calendar->Show();
    app->Wait(0.5);
  }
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

TEST_F(WinterRewardWorld, JukeboxIsActiveOnTheDayItWasTurnedOn) {
  ShowJukeboxAndCalendar(R"({"accessoriesPurchased":{"jukebox":true}})");
  EXPECT_EQ(jukebox->GetJukeboxStatus(), JukeboxStatus::Purchased);
  State::SetJsonProperty("dayJukeboxActivated", Days::Today(), productSection);
  EXPECT_EQ(jukebox->GetJukeboxStatus(), JukeboxStatus::Active);
}

TEST_F(WinterRewardWorld, SongsCanBeBoughtWhileTheChildHasEnoughStars) {
  ShowJukeboxAndCalendar(R"({"points":25,"accessoriesPurchased":{"jukebox":true}})");
  OpenJukebox();
  for (std::string song : {"adventureTime", "basementJazz", "aStarryEvening"}) {
    Tap(song + "/buySongButton");
    app->Picture("jukebox-offers-" + song);
    Tap("messageActionButton");
  }
  EXPECT_EQ(Points(), 5) << "two songs cost 10 stars each, and there aren't enough for the third";
  EXPECT_EQ(Stored("songsOwned"), Json::Parse(R"({"adventureTime":true,"basementJazz":true})"));
}

TEST_F(WinterRewardWorld, SongsPlayInTurnEvenAfterTheJukeboxIsClosed) {
  ShowJukeboxAndCalendar(R"({"accessoriesPurchased":{"jukebox":true},
                             "songsOwned":{"adventureTime":true,"basementJazz":true}})");
  OpenJukebox();
  Tap("playPauseButton");
  app->PictureInAllShapes("jukebox-playing");
  jukebox->RefreshChristmasTracksToDisplay();  // as when the calendar gives a song, which mustn't stop the music
  Tap("closeJukebox");
  EXPECT_EQ(jukebox->CurrentSong->myTrack.key, "adventureTime");

  constexpr double untilSongHasEnded = 70;  // seconds
  app->Wait(untilSongHasEnded);
  EXPECT_EQ(jukebox->CurrentSong->myTrack.key, "basementJazz");
  EXPECT_TRUE(jukebox->audioSource->IsPlaying());
  app->Wait(untilSongHasEnded);
  EXPECT_FALSE(jukebox->audioSource->IsPlaying()) << "the child owns no song after this one";
}

TEST_F(WinterRewardWorld, CalendarDoorOpensOnItsDayOrLaterForStars) {
  ShowJukeboxAndCalendar(R"({"points":50})");
  OpenCalendar();
  SetDate(2026, 12, 2);
  TapDoor(3);
  EXPECT_EQ(CloseMessage(), "This door opens on the 3rd. Come back then!");

  TapDoor(1);  // was missed yesterday, so it costs 50 stars
  Answer("buyDoorPopup");
  app->Wait(1);
  EXPECT_TRUE(CloseMessage().starts_with("You got a tree!"));
  EXPECT_EQ(Points(), 0);

  TapDoor(2);
  CloseMessage();
  EXPECT_EQ(Stored("adventDoors"), Json::Parse(R"({"1":true,"2":true})"));
}

TEST_F(WinterRewardWorld, CalendarGivesThingsTreatsAndSongs) {
  ShowJukeboxAndCalendar("{}");
  int things = 0;
  calendar->onAccessoryGiven.Add(calendar.Get(), [&](const std::string&) { ++things; });
  OpenCalendar();
  for (int day = 1; day <= 24; ++day) {
    SetDate(2026, 12, day);
    TapDoor(day);
    CloseMessage();
  }
  app->PictureInAllShapes("calendar-open");
  EXPECT_EQ(Stored("adventDoors").Size(), 24u);
  EXPECT_EQ(things, 24) << "two doors give two things each, and two others give a song";
  EXPECT_FALSE(Stored("accessoriesPurchased").Has("baubleGreen")) << "in maths, its door gives a song";
  EXPECT_TRUE(app->Find("songTrackContainer")->Find("christmasLogo"));
  EXPECT_EQ(Stored("consumablesPurchased").Size(), 3u) << "three things are treats";
}

TEST_F(WinterRewardWorld, GiftBehindTheFreeDoorIsSavedStraightAway) {
  ShowJukeboxAndCalendar("{}");
  UserManager::SaveStudentOnDevice();
  OpenCalendar();
  SetDate(2026, 12, 3);
  Tap("doorContainer/3");
  app->Frame();
  EXPECT_EQ(Saved()["maths"]["adventDoors"], Json::Parse(R"({"3":true})"));
  EXPECT_EQ(Saved()["maths"]["accessoriesPurchased"], Json::Parse(R"({"skiLeft":true,"skiRight":true})"));
}

TEST_F(WinterRewardWorld, TreatIsStoredWithItsTimeInUtc) {
  ShowJukeboxAndCalendar("{}");
  Clock::SetTimeZone(std::chrono::hours(-11));
  OpenCalendar();
  SetDate(2026, 12, 19);
  TapDoor(19);  // gives a candy cane
  const int64_t noonInUtc = ToUnixSeconds(MakeDateTime(2026, 12, 19, 12));
  EXPECT_NEAR(Stored("candyCaneLengthTime").As<int64_t>(0), noonInUtc, 60);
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
