#include "travels/MyTravelsScene.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "engine/assets/Catalogue.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/scenes/Platform.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "rewards/calendar/Winter.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/Days.h"
#include "travels/StartCountries.h"
#include "travels/TravelRecord.h"

COMPONENT(MyTravelsScene)

void MyTravelsScene::Awake() {
  unixTimeOnSceneOpen = Days::Now();
  suitcase->starsHUD = starsHUD;
  suitcase->okPopup = okPopup;
  suitcase->yesOrNoPopup = yesOrNoPopup;
  for (const MyTravelsCountry& data : Travels::World::Load().countries) AddCountryToMap(data);

  winterCalendar->onAllDoorsOpened.Add(this, [this] { DisplaySantaOrPlane(); });
  WirePanels();
  PauseFlightInBackground();
}

// Only the map needs a second finger.
void MyTravelsScene::WirePanels() {
  for (const Ref<View>& panel : {Ref<View>(passport->panel), suitcase->panel, jukebox->panel, winterCalendar->panel}) {
    panel->onShow.Add(this, [this] { DisableMultiTouch(); });
    panel->onHidden.Add(this, [this] { EnableMultiTouch(); });
  }
}

void MyTravelsScene::PauseFlightInBackground() {
  Platform::onFocusChanged.Add(this, [this](bool hasFocus) {
    if (!flyingSequence.IsRunning()) return;
    if (hasFocus) flyingSequence.Resume();
    else flyingSequence.Pause();
  });
}

void MyTravelsScene::AddCountryToMap(const MyTravelsCountry& data) {
  constexpr int kindsOfIslands = 6;
  const size_t islandNumber = countries.size() % kindsOfIslands + 1;
  auto country = Instantiate<CountryInformation>({"travels/Country"}, &*mapCountries->object);
  SceneObject& island = *country->object;
  country->data = data;
  island.name = data.key;
  island.SetLocalPosition(data.place);
  island.Get<Image>()->SetPicture(Assets::LoadPicture(fmt::format("travels/islands/island{}", islandNumber)));
  island.Find("emblem")->Get<Image>()->SetPicture(data.Emblem());
  island.Get<Button>()->onClick.Add(this, [this, country] { CountryClicked(country); });
  countries.push_back(country);
  AddPinToMap(data);
}

// The pin is hidden until the child has visited the country.
void MyTravelsScene::AddPinToMap(const MyTravelsCountry& data) {
  constexpr Vec2 pinBesideEmblem(46, 34);
  Ref<SceneObject> pin = Instantiate({"travels/MapPin"}, &*mapPins);
  pin->name = data.key;
  pin->SetLocalPosition(data.place + pinBesideEmblem);
  pin->SetActive(false);
}

void MyTravelsScene::Start() {
  SetupScene();
  DisplaySantaOrPlane();
  EnableMultiTouch();
}

void MyTravelsScene::SetupScene() {
  WinterCalendar::RemoveWinterContentFromJsonIfRequired();
  activeSeasons = Util::GetActiveSeasons();
  Travels::LogUnknownEntries(Travels::World::Load());
  ShowIntroductionPopupIfRequired();  // must come before GetCurrentCountry, which stores a country on the first visit
  SetUpPinTray();
  currentCountry = GetCurrentCountry();
  suitcase->SetCurrentCountryKey(currentCountry->data.key);
  SetUpJukebox();
  SetUpCountries();

  plane->SetLocalPosition(currentCountry->data.place);
  CentreMapOnPlane();

  winterCalendarIcon->SetActive(IsActive(Constants::Season::Christmas));
  snowGenerator->SetActive(Winter::IsDecember());
  passport->InitialiseStampsFromCurrentState();
}

void MyTravelsScene::SetUpCountries() {
  for (const Ref<CountryInformation>& country : countries) {
    suitcase->countryKeyToName[country->data.key] = country->data.DisplayName();
    const bool isHidden = IsActive(country->data.season);  // the North Pole can't be visited at Christmas
    if (isHidden) country->object->SetActive(false);
    else if (HasCountryBeenVisited(*country)) ShowPinOf(country->data.key);
  }
}

// A narrow window only shows a part of the world.
void MyTravelsScene::CentreMapOnPlane() {
  map->SetDefaultMapScale();
  map->object->SetPositionInWorldUnits(map->PositionCentredOn(currentCountry->data.place, map->defaultMapScale));
}

void MyTravelsScene::ShowIntroductionPopupIfRequired() {
  const bool isFirstVisit = CurrentStateManager::GetJsonProperty(StateKeys::currentCountry.AsStored()).IsNull();
  if (!isFirstVisit) return;

  CurrentStateManager::SetJsonProperty("myTravelsLastUpdateMessageShown", Days::Now(), Travels::section);
  okPopup->ShowPopup({.title = Terms::travelsWelcomeToMyTravels(),
                      .message = Terms::travelsIntroductionMessage(),
                      .okButtonOnClick = {this, [this] { CollectFirstPassportStamp(); }}});
}

void MyTravelsScene::CollectFirstPassportStamp() {
  PassportClicked();
  passport->UpdateStamp(currentCountry->data.key);
  passport->PlaceStamp(currentCountry->data.key);
}

// --- The current country, and the visited ones

bool MyTravelsScene::IsActive(Constants::Season season) const {
  return season != Constants::Season::None && std::ranges::count(activeSeasons, season) > 0;
}

Ref<CountryInformation> MyTravelsScene::FindCountry(const std::string& key) const {
  const auto found = std::ranges::find_if(countries, [&](const auto& country) { return country->data.key == key; });
  return found == countries.end() ? Ref<CountryInformation>() : *found;
}

Ref<CountryInformation> MyTravelsScene::GetCurrentCountry() {
  const std::string storedKey = CurrentStateManager::GetJsonProperty(StateKeys::currentCountry);
  const Ref<CountryInformation> storedCountry = FindCountry(storedKey);
  if (storedCountry && !IsActive(storedCountry->data.season)) return storedCountry;
  if (!storedCountry && !storedKey.empty()) Log::Warning("The map has no country {}", storedKey);

  const Ref<CountryInformation> startCountry = GoToStartCountry();
  if (!storedCountry) AddCountryVisited(*startCountry);
  return startCountry;
}

Ref<CountryInformation> MyTravelsScene::GoToStartCountry() {
  const std::string key = GetCurrentCountryKeyUsingCountryCode();
  CurrentStateManager::SetJsonProperty(StateKeys::currentCountry, key);
  return FindCountry(key);
}

std::string MyTravelsScene::GetCurrentCountryKeyUsingCountryCode() {
  const std::string countryCode = CurrentStateManager::GetJsonProperty(StateKeys::countryCode);
  const auto& startCountries = Travels::countryCodeToStartingCountry;
  const auto found = startCountries.find(countryCode);
  return found == startCountries.end() ? Travels::defaultStartCountry : found->second;
}

bool MyTravelsScene::HasCountryBeenVisited(const CountryInformation& country) const {
  return Travels::CountriesVisited()[country.data.key].IsObject();
}

void MyTravelsScene::AddCountryVisited(const CountryInformation& country) {
  if (HasCountryBeenVisited(country)) return;
  Json visited = Travels::CountriesVisited();
  visited.Set(country.data.key, Json::Object({{"date", Clock::UnixSeconds()}}));
  CurrentStateManager::SetJsonProperty(StateKeys::countriesVisited, visited);
}

bool MyTravelsScene::IsSantaFlying() const {
  return IsActive(Constants::Season::Christmas) && WinterCalendar::AreAllDoorsOpen();
}

void MyTravelsScene::DisplaySantaOrPlane() {
  if (!IsSantaFlying() || plane == santa) return;
  santa->SetLocalPosition(plane->LocalPosition());
  santa->SetActive(true);
  plane->SetActive(false);
  plane = santa;
}

// --- The icons

// Also enables or disables the zoom buttons, which are among the icons. Doesn't hide the star counter, because it shows
// the price before it disappears by itself. See BeginJourney.
void MyTravelsScene::SetIconVisibility(bool isVisible) {
  if (isVisible) {
    icons->object->SetActive(true);
    starsHUD->object->SetActive(true);
  }
  icons->interactable = isVisible;
  Tweens::StopTweensOf(*icons);
  Tweens::FadeTo(*icons, isVisible ? 1 : 0, 0.4f).Then(this, [=, this] { icons->object->SetActive(isVisible); });

  if (isVisible) {
    map->UpdateZoomButtons();
  } else {
    zoomInButton->SetPressable(false);
    zoomOutButton->SetPressable(false);
  }
}

void MyTravelsScene::SetMapLocked(bool locked) {
  map->interactionEnabled = !locked;
  mapCountries->interactable = !locked;
}

void MyTravelsScene::PassportClicked() { passport->Show(); }

void MyTravelsScene::SuitcaseClicked() {
  suitcase->Show();
  Tweens::Stop(suitcasePulse);
  suitcaseIcon->SetScale(1);
}

void MyTravelsScene::WinterCalendarClicked() { winterCalendar->Show(); }

void MyTravelsScene::BackButtonOnClick() {
  if (isLeaving || SceneParameters::sceneLoading) return;
  Exit();
}

Task<void> MyTravelsScene::Exit() {
  const ScopedFlag leaving(this, isLeaving);
  DisableMultiTouch();
  co_await BadgeManager::UpdateBadgeProgress("COUNTRIESVISITED");
  co_await BadgeManager::UpdateBadgeProgress("SOUVENIRSPURCHASED");
  AnalyticsManager::LogTimeSpentOnPage(Travels::analyticsPage, Days::Now() - unixTimeOnSceneOpen);
  SceneParameters::LoadScene("MainMenu");
}
