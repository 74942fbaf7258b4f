#include <set>

#include "engine/drawing/graphics/Image.h"
#include "flow/menu/MainMenuNavigation.h"
#include "travels/TravellingChild.h"

namespace {

class Journeys : public TravellingChild {
 protected:
  // After a flight, chooses this pin, collects the stamp, and closes the passport.
  void ChoosePin(const std::string& colour) {
    Tap("pinSelection/Pins/" + colour);
    Tap("confirmPinButton");
    Ok();
    Tap("passport/panel/closeButton");
  }
};

// Each 64.1 units on the map cost 10 stars. The total is rounded to tens.
TEST(FlightCosts, GrowWithTheDistanceBetweenLimits) {
  constexpr int minCost = 20, maxCost = 150;
  const std::pair<float, int> cases[] = {{0, minCost}, {100, minCost}, {160, minCost}, {160.25f, 30},
                                         {500, 80},    {929, 140},     {930, maxCost}, {2000, maxCost}};
  for (auto [distance, cost] : cases) EXPECT_EQ(Travels::FlightCost(distance), cost) << distance;
}

TEST_F(Journeys, StartInTheCountryOfTheCurriculum) {
  const char* unknownCode = "xyz";
  const std::string today = "10/3/2026";
  for (auto [code, country] : {std::pair("roi", "ireland"), {"nz", "newZealand"}, {unknownCode, "UK"}}) {
    Begin(fmt::format(R"("countryCode": "{}")", code));
    EXPECT_EQ(Stored("currentCountry"), Json(country));
    EXPECT_TRUE(Stored("countriesVisited")[country].Has("pinColour"));
    EXPECT_TRUE(IsShown(std::string("Map/Pins/") + country));

    Ok();
    app->Wait(1.5);
    Ref<SceneObject> stamp = Scene()->passport->FindStamp(country)->Find("Stamp");
    EXPECT_TRUE(stamp->IsActive());
    EXPECT_EQ(stamp->Scale(), Vec2(1, 1));
    EXPECT_EQ(stamp->GetInSubtree<Text>()->GetText(), today);
  }
}

TEST_F(Journeys, AreOnlyPaidForOnArrival) {
  BeginInUK(55);
  app->PictureInAllShapes("travels-map");
  Tap("mapCountries/france");
  Yes();
  app->Wait(4);
  app->Picture("travels-flight");
  EXPECT_EQ(StarBalance(), 55) << "an interrupted flight costs nothing";
  app->Wait(4);
  EXPECT_EQ(StarBalance(), 35) << "the flight costs 20";
  EXPECT_EQ(Stored("currentCountry"), Json("france"));
}

TEST_F(Journeys, GiveAPinAndAStamp) {
  BeginInUK(20);
  FlyTo("france");

  app->Drag("pinSelection/Pins/red", "pinSelection/Pins/orange");
  Tap("confirmPinButton");
  ASSERT_TRUE(IsShown("pinSelection")) << "the red pin is still on the tray, so the child hasn't chosen any";

  const Vec2 ontoMap = {900, 700};
  app->Drag("pinSelection/Pins/green", ontoMap);
  app->Wait(1);
  const Vec2 bluePin = app->Find("pinSelection/Pins/blue")->CanvasCentre();
  app->Drag("pinSelection/Pins/blue", bluePin + Vec2(20, 0));  // a tap during which the finger slides
  app->Wait(0.5);
  app->PictureInAllShapes("travels-pins");
  Tap("confirmPinButton");
  EXPECT_EQ(Stored("countriesVisited")["france"]["pinColour"], Json("blue")) << "it has replaced the green pin";
  EXPECT_EQ(Saved()["english"]["countriesVisited"], Stored("countriesVisited"));

  Ok();
  app->Wait(1.5);
  app->PictureInAllShapes("travels-passport");
  EXPECT_TRUE(Scene()->passport->FindStamp("france")->Find("Stamp")->IsActive());
  Tap("passport/panel/closeButton");
  EXPECT_TRUE(IsShown("TargetGauge"));
}

TEST_F(Journeys, BackToAVisitedCountryKeepItsFirstDateAndPin) {
  BeginInUK(40);
  FlyTo("france");
  ChoosePin("blue");
  for (int i = 0; i < 4; ++i) Tap("zoomOutButton");
  FlyTo("UK");
  EXPECT_EQ(StarBalance(), 0);
  EXPECT_FALSE(IsShown("pinSelection"));
  EXPECT_EQ(Stored("countriesVisited")["UK"], Json::Object({{"date", firstVisitToUK}, {"pinColour", "red"}}));
}

TEST_F(Journeys, EarnBadgesForTwoCountriesAndTheFirstSouvenir) {
  BeginInUK(35);
  FlyTo("france");
  ChoosePin("blue");
  Tap("suitcaseIcon");
  Tap("beret/Blank");
  Yes();
  EXPECT_EQ(StarBalance(), 0) << "the flight costs 20, and the beret 15";
  EXPECT_EQ(Stored("souvenirsPurchased"), Json::Object({{"beret", 1}}));
  app->Wait(5);
  EXPECT_EQ(Scene()->starsHUD->pointsText->GetText(), "0");
  app->PictureInAllShapes("travels-suitcase");
  Tap("suitcase/panel/closeButton");

  Tap("backButton");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  std::set<int> earnedBadges;
  for (const Json& entry : Stored("badges").Items())
    if (entry.Has("achieved")) earnedBadges.insert(entry.Get("id", 0));
  constexpr int twoCountries = 471, firstSouvenir = 477;
  EXPECT_TRUE(earnedBadges.contains(twoCountries)) << Stored("badges").Write();
  EXPECT_TRUE(earnedBadges.contains(firstSouvenir)) << Stored("badges").Write();
}

TEST_F(Journeys, AreRestoredAtTheNextStart) {
  Open("english");
  Tap("getStartedButton");
  Next();
  WaitForLoad();
  State::SetJsonProperty("points", 40, "english");
  State::UpdateTodaysWorkRecordForGames(1, 0);  // the travels only open after the day's work
  Stage::Scene().GetInSubtree<MainMenuNavigation>()->drawer->Show();
  app->Wait(1);
  Tap("starsMenuButton");
  app->Wait(0.5);
  Tap("petButton");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MyTravels");
  Ok();
  Tap("passport/panel/closeButton");

  FlyTo("ireland");
  ChoosePin("green");

  Tap("suitcaseIcon");
  Tap("harp/Blank");
  Yes();
  app->MoveToBackground();  // the star counter doesn't show the purchase yet
  CloseFor(std::chrono::hours(1));

  Open("english");
  SceneParameters::LoadScene("MyTravels");
  WaitForLoad();
  EXPECT_EQ(Message(), "");
  EXPECT_EQ(StarBalance(), 10) << "20 of the 40 stars went on the flight, and 10 on the harp";
  EXPECT_EQ(Scene()->plane->LocalPosition(), app->Find("mapCountries/ireland")->LocalPosition());
  EXPECT_EQ(app->Get<Image>("Map/Pins/ireland")->GetPicture().name, "pinGreen");
  EXPECT_TRUE(app->Find("harp/Souvenir")->ActiveSelf());
}

TEST_F(Journeys, NeedEnoughStarsAndConfirmation) {
  BeginInUK(19);
  Tap("mapCountries/france");
  EXPECT_TRUE(Message().starts_with("France: the flight costs 20 stars."));

  BeginInUK(20);
  Tap("mapCountries/france");
  app->Tap(Scene()->yesOrNoPopup->noButton);
  app->Wait(8);
  EXPECT_EQ(StarBalance(), 20);
  EXPECT_EQ(Stored("currentCountry"), Json("UK"));
}

TEST_F(Journeys, AreCancelledIfTheStarsWereSpentElsewhere) {
  BeginInUK(20);
  Tap("mapCountries/france");
  Yes();
  State::SetJsonProperty("points", 5, "english");
  app->Wait(8);
  EXPECT_TRUE(Message().starts_with("France: the flight costs 20 stars."));
  EXPECT_EQ(Stored("currentCountry"), Json("UK"));
  EXPECT_EQ(Scene()->starsHUD->pointsText->GetText(), "5");
  EXPECT_TRUE(IsShown("TargetGauge") && IsShown("suitcaseIcon"));
}

TEST_F(Journeys, PauseWhileTheAppIsInTheBackground) {
  BeginInUK(20);
  Tap("mapCountries/france");
  Yes();
  app->Wait(3);
  Platform::onFocusChanged.Call(false);
  app->Wait(6);
  EXPECT_EQ(Stored("currentCountry"), Json("UK"));
  Platform::onFocusChanged.Call(true);
  app->Wait(6);
  EXPECT_EQ(Stored("currentCountry"), Json("france"));
}

TEST_F(Journeys, HaveSnowAndSantaButNoNorthPoleInDecember) {
  Clock::SetUtc(MakeDateTime(2026, 12, 24, 9));
  const std::string lastWintersDoorsWereRemoved = R"("adventRemoved2026": true)";  // or these would be, too
  for (const int openDoorCount : {23, 24}) {
    Json openDoors = Json::Object();
    for (int door = 1; door <= openDoorCount; ++door) openDoors.Set(std::to_string(door), true);
    Begin(fmt::format(R"("currentCountry": "northPole", {}, "adventDoors": {})", lastWintersDoorsWereRemoved,
                      openDoors.Write()));
    EXPECT_EQ(Stored("currentCountry"), Json("UK"));
    EXPECT_FALSE(IsShown("mapCountries/northPole"));
    EXPECT_TRUE(IsShown("snowGenerator"));

    const bool hasOpenedAllDoors = openDoorCount == 24;
    EXPECT_EQ(IsShown("santa"), hasOpenedAllDoors);
    EXPECT_EQ(IsShown("plane"), !hasOpenedAllDoors);
  }
  app->Picture("travels-december");
}

TEST_F(Journeys, OfferTheWinterCalendarInDecember) {
  Clock::SetUtc(MakeDateTime(2026, 12, 24, 9));
  BeginInUK(0);
  Tap("winterCalendarIcon");
  EXPECT_TRUE(Scene()->winterCalendar->panel->IsVisible());
  app->PictureInAllShapes("travels-calendar");
}

TEST_F(Journeys, SkipInvalidDataWithoutDeletingIt) {
  const std::string visits = R"({"atlantis": {"date": 5}, "spain": 7, "italy": {"date": "soon", "pinColour": "tartan"},
                                 "peru": {"date": 9223372036854775807, "pinColour": "red"}})";
  Begin(R"("currentCountry": "atlantis", "souvenirsPurchased": {"moon": 1}, "countriesVisited": )" + visits);
  EXPECT_EQ(Stored("currentCountry"), Json("UK"));
  for (const auto& [key, visit] : Json::Parse(visits).Members()) {
    EXPECT_EQ(Stored("countriesVisited")[key], visit);
    const Ref<SceneObject> slot = Scene()->passport->FindStamp(key);
    if (slot) EXPECT_FALSE(slot->Find("Stamp")->ActiveSelf());
  }
  EXPECT_FALSE(IsShown("Map/Pins/italy"));

  for (const char* name : {"atlantis", "spain", "tartan", "peru", "moon"}) {
    const bool isLogged = std::ranges::any_of(app->log, [&](const std::string& line) { return line.contains(name); });
    EXPECT_TRUE(isLogged) << name;
  }
}

TEST_F(Journeys, DoubleTapOnCloseButtonDoesntLeaveTheScreen) {
  BeginInUK(0);
  for (const std::string panel : {"passport", "suitcase"}) {
    Tap(panel + "Icon");
    const Vec2 closeButton = app->Find(panel + "/panel/closeButton/face")->Position();
    app->TapAt(closeButton);
    app->Wait(0.35);  // the panel has gone, and the button that leaves the travels is in the same place
    app->TapAt(closeButton);
    WaitForLoad();
    ASSERT_EQ(Scenes::Active(), "MyTravels");
  }
}

// --- The map

TEST_F(Journeys, ShortSlideIsATapAndLongSlideMovesTheMap) {
  BeginInUK(0);
  Tap("zoomInButton");
  const Ref<SceneObject> map = app->Find("Map");
  const Vec2 positionBefore = map->Position();
  const Vec2 egypt = app->Find("mapCountries/egypt")->Position();
  app->Drag(egypt, egypt + Vec2(30, 0));
  app->Wait(0.5);
  EXPECT_EQ(map->Position(), positionBefore);
  EXPECT_TRUE(Message().contains("Egypt"));
  Ok();

  app->Drag(egypt, egypt - Vec2(1100, 500));
  EXPECT_EQ(Message(), "");
  EXPECT_LT(Distance(map->Corners()[2], Stage::Size()), 0.1f) << "the map stops at its edge";
}

TEST_F(Journeys, MapZoomStaysWithinItsLimits) {
  BeginInUK(0);
  Ref<SceneObject> map = app->Find("Map");
  Tap("suitcaseIcon");  // pinching must still work after a panel was open
  Tap("suitcase/panel/closeButton");
  app->Wait(0.5);
  app->Pinch(Vec2(960, 545), /*fromGap=*/200, /*toGap=*/700);
  EXPECT_GT(map->Scale().x, 1.5f);
  EXPECT_EQ(Message(), "");

  for (int i = 0; i < 4; ++i) Tap("zoomInButton");
  EXPECT_EQ(map->Scale().x, 4);
  EXPECT_FALSE(Scene()->zoomInButton->IsPressable());

  for (int i = 0; i < 4; ++i) Tap("zoomOutButton");
  EXPECT_EQ(map->Scale().x, Scene()->map->defaultMapScale);
  EXPECT_FALSE(Scene()->zoomOutButton->IsPressable());
}

TEST_F(Journeys, RubbingTheMapWhileThePlaneLandsChoosesNothing) {
  Begin(R"("points": 50, "currentCountry": "UK", "countriesVisited": {"france": {"date": 1}, "UK": {"date": 1}})");
  Tap("mapCountries/france");
  Yes();
  app->Wait(6.5);
  app->Press(Vec2(360, 545));  // where Ireland will be when the plane has landed
  app->MoveTo(Vec2(800, 545));
  app->Wait(1.5);
  ASSERT_EQ(Stored("currentCountry"), Json("france"));
  app->Release();
  app->Wait(0.5);
  EXPECT_FALSE(Scene()->yesOrNoPopup->object->IsActive());
}

// --- The passport

TEST_F(Journeys, ToASeasonalCountryGiveItsStampAtOnce) {
  BeginInUK(150);
  FlyTo("northPole");
  ASSERT_TRUE(Scene()->passport->FindStamp("northPole"));
  Tap("pinSelection/Pins/blue");
  Tap("confirmPinButton");
  Ok();
  app->Wait(1.5);
  EXPECT_TRUE(Scene()->passport->FindStamp("northPole")->Find("Stamp")->IsActive());
  app->Picture("travels-passport-seasonal");
}

class Passports : public TravellingChild {
 protected:
  Ref<Passport> passport;

  Passports() {
    BeginInUK(0);
    passport = Instantiate<Passport>({"travels/Passport"}, &Stage::Scene());
  }
  bool HasStamp(const std::string& country) { return passport->FindStamp(country)->Find("Stamp")->ActiveSelf(); }
};

TEST_F(Passports, CanShowAnotherChildsStamps) {
  passport->InitialiseStampsFromCurrentState(Json::Parse(R"({"peru": {"date": 0}})"));
  EXPECT_TRUE(HasStamp("peru"));
  EXPECT_FALSE(HasStamp("UK")) << "this is the child's own stamp";
  passport->InitialiseStampsFromCurrentState(Json::Object());
  EXPECT_FALSE(HasStamp("peru"));
}

TEST_F(Passports, ShowTheSameDateInEveryTimeZone) {
  Clock::SetTimeZone(std::chrono::hours(5));  // where it was already 6 March
  passport->InitialiseStampsFromCurrentState(Json::Object({{"UK", Json::Object({{"date", firstVisitToUK}})}}));
  EXPECT_EQ(passport->FindStamp("UK")->Find("Stamp/band/date")->Get<Text>()->GetText(), "5/3/2024");
}

TEST_F(Passports, OnlyHaveAnExtraPageWhileSeasonalStampsNeedIt) {
  const size_t pageCount = passport->pages->ChildCount();
  passport->seasonalStamps.push_back(passport->seasonalStamps.front());  // one more than fits on the pages
  for (int rebuild = 0; rebuild < 2; ++rebuild) {
    passport->InitialiseStampsFromCurrentState(Json::Parse(R"({"northPole": {"date": 0}})"));
    ASSERT_EQ(passport->pages->ChildCount(), pageCount + 1);
    EXPECT_EQ(passport->pages->Child(pageCount)->name, fmt::format("Page{}", pageCount + 1));
  }

  passport->InitialiseStampsFromCurrentState(Json::Object());
  EXPECT_EQ(passport->pages->ChildCount(), pageCount);
  EXPECT_FALSE(passport->FindStamp("northPole"));
}

}  // namespace
