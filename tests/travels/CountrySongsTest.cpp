#include "engine/assets/Catalogue.h"
#include "state/progress/Days.h"
#include "travels/TravellingChild.h"

namespace {

class CountrySongs : public TravellingChild {
 protected:
  // Members of the child's state: they own the jukebox, and have already turned it on today.
  static std::string JukeboxForToday() {
    return fmt::format(R"("jukeboxOwned": true, "dayJukeboxActivated": {})", Days::Today());
  }
  Ref<MyTravelsJukebox> Player() { return Scene()->jukebox; }
  void TapIcon() {
    app->Tap(Player()->jukeboxIconTab->icon);
    app->Wait(0.5);
  }
  // Asks for a song, and returns the jukebox's message.
  std::string AskFor(const std::string& song) {
    Player()->BuySongClicked(app->Get<TrackSelectionRow>("songTrackContainer/" + song));
    app->Wait(0.2);
    return Player()->messageText->GetText();
  }
  void Agree() {
    app->Tap(Player()->messageActionButton);
    app->Wait(0.5);
  }
};

TEST_F(CountrySongs, JukeboxIsBoughtOnceAndTurnedOnEachDay) {
  BeginInUK(149);
  TapIcon();
  EXPECT_TRUE(Message().starts_with("The jukebox costs 150 stars."));
  Ok();

  constexpr int price = 150, pricePerDay = 3;
  BeginInUK(price + pricePerDay);
  TapIcon();
  Yes();
  EXPECT_EQ(StarBalance(), pricePerDay) << "the first day is free";
  EXPECT_EQ(Player()->GetJukeboxStatus(), JukeboxStatus::Active);
  app->Wait(5);
  app->PictureInAllShapes("travels-jukebox");
  Tap("closeJukebox");

  Clock::Skip(std::chrono::days(1));
  TapIcon();
  Yes();
  EXPECT_EQ(StarBalance(), 0) << "each further day has its price";
  EXPECT_EQ(Player()->GetJukeboxStatus(), JukeboxStatus::Active);
}

TEST_F(CountrySongs, MenuOpensTheJukeboxAndClosesWithIt) {
  BeginInUK(0, JukeboxForToday());
  TapIcon();
  app->Picture("travels-jukebox-menu");
  Tap("openJukebox");
  EXPECT_TRUE(Player()->panel->IsVisible());
  Tap("closeJukebox");
  constexpr float closedMenuY = 0;
  EXPECT_EQ(Player()->jukeboxIconTab->jukeboxTab->LocalPosition().y, closedMenuY);
}

TEST_F(CountrySongs, AreOnlySoldInTheirCountryExceptWinterSongs) {
  constexpr int pricePerDay = 3, priceOfHideAndSeek = 10, priceOfByChristmas = 20;
  BeginInUK(pricePerDay + priceOfHideAndSeek + priceOfByChristmas, R"("jukeboxOwned": true)");
  TapIcon();
  Yes();
  app->Wait(5);

  EXPECT_EQ(Player()->SongRows.at(1)->songTitleText->GetText(), "<b>Brazil</b> — Dance with Me");
  Tap("danceWithMe/buySongButton");
  EXPECT_TRUE(Player()->messageText->GetText().contains("Brazil"));
  Agree();
  EXPECT_EQ(StarBalance(), priceOfHideAndSeek + priceOfByChristmas) << "the song from Brazil wasn't sold";

  EXPECT_TRUE(Player()->IsSongAvailableForPurchaseInCountry("UK"));
  EXPECT_TRUE(AskFor("hideAndSeek").contains("Hide and Seek"));
  app->Picture("travels-jukebox-offer");
  Agree();
  AskFor("byChristmas");
  Agree();
  AskFor("christmasBells");  // there are no stars left
  Agree();
  EXPECT_EQ(StarBalance(), 0);
  EXPECT_EQ(Stored("songsOwned"), Json::Object({{"hideAndSeek", true}, {"byChristmas", true}}));
  EXPECT_FALSE(Player()->IsSongAvailableForPurchaseInCountry("UK"));
}

TEST_F(CountrySongs, CanBePlayedAsSoonAsTheyAreBought) {
  BeginInUK(10, JukeboxForToday());
  TapIcon();
  Tap("openJukebox");
  AskFor("hideAndSeek");
  Agree();
  Tap("playPauseButton");
  EXPECT_TRUE(Player()->audioSource->IsPlaying());
}

TEST(CountrySongList, EverySongHasItsRecording) {
  for (const Travels::Song& song : Travels::World::Load().songs)
    EXPECT_TRUE(Assets::Has(Assets::Kind::Sound, "Music/" + song.key)) << song.key;
}

TEST_F(CountrySongs, DoubleTapDoesNothingMore) {
  BeginInUK(10, JukeboxForToday() + R"(, "songsOwned": {"sunrise": true})");
  auto tapTwice = [this](const Ref<SceneObject>& button) {
    const Vec2 position = button->Position();
    app->TapAt(position);
    app->Wait(0.25);
    app->TapAt(position);
    app->Wait(0.5);
  };
  tapTwice(Player()->jukeboxIconTab->icon->object);
  EXPECT_FALSE(Player()->audioSource->IsPlaying()) << "the second tap must not hit the menu that has opened there";

  Tap("openJukebox");
  AskFor("hideAndSeek");
  tapTwice(Player()->messageNoButton->object);
  EXPECT_FALSE(Player()->audioSource->IsLooping()) << "the second tap must not hit the button behind the message";

  tapTwice(Player()->playPauseButton);
  EXPECT_TRUE(Player()->audioSource->IsPlaying());
}

TEST_F(CountrySongs, SlidingTapWorksOnTheIconAndItsMenu) {
  BeginInUK(0, JukeboxForToday());
  auto tapWithSlidingFinger = [this](const Ref<SceneObject>& button) {
    const Vec2 position = button->Position();
    app->Drag(position, position + Vec2(0, 15));
    app->Wait(0.6);
  };
  const Ref<JukeboxIconTab> tab = Player()->jukeboxIconTab;
  tapWithSlidingFinger(tab->icon->object);
  EXPECT_GT(tab->jukeboxTab->LocalPosition().y, 200) << "the menu has opened";
  tapWithSlidingFinger(tab->menu->Find("openJukebox"));
  EXPECT_TRUE(Player()->panel->IsVisible());
}

TEST_F(CountrySongs, WinterSongsAreListedOnlyInWinter) {
  struct Case {
    const char* what;
    int month, day;
    bool isTurnedOff, isListed;
  };
  const Case cases[] = {{"the last day", 3, 30, false, true},
                        {"the day after it", 3, 31, false, false},
                        {"the day before the first", 11, 30, false, false},
                        {"the first day, but Christmas is turned off", 12, 1, true, false}};
  for (const auto& [what, month, day, isTurnedOff, isListed] : cases) {
    Clock::SetUtc(MakeDateTime(2026, month, day, 9));
    BeginInUK(0, fmt::format(R"("christmasHidden": {})", isTurnedOff));
    const Ref<SceneObject> winterSong = Player()->songTrackContainer->Find("byChristmas");
    EXPECT_EQ(bool(winterSong), isListed) << what;
  }
}

}  // namespace
