#include "travels/MyTravelsScene.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "engine/assets/Catalogue.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/scenes/Platform.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/Days.h"
#include "travels/StartCountries.h"
#include "travels/TravelRecord.h"

COMPONENT(MyTravelsScene)

void MyTravelsScene::Awake() {
  constexpr int kindsOfIslands = 6;
  constexpr Vec2 pinBesideEmblem(46, 34);
  unixTimeOnSceneOpen = Days::Now();
  suitcase->starsHUD = starsHUD;
  suitcase->okPopup = okPopup;
  suitcase->yesOrNoPopup = yesOrNoPopup;
  for (const MyTravelsCountry& data : Travels::World::Load().countries) {
    auto country = Instantiate<CountryInformation>({"travels/Country"}, &*mapCountries->object);
    SceneObject& island = *country->object;
    country->data = data;
    island.name = data.key;
    island.SetLocalPosition(data.place);
    island.Get<Image>()->SetPicture(
        Assets::LoadPicture(fmt::format("travels/islands/island{}", countries.size() % kindsOfIslands + 1)));
    island.Find("emblem")->Get<Image>()->SetPicture(data.Emblem());
    island.Get<Button>()->onClick.Add(this, [this, country] { CountryClicked(country); });
    countries.push_back(country);

    Ref<SceneObject> pin = Instantiate({"travels/MapPin"}, &*mapPins);
    pin->name = data.key;
    pin->SetLocalPosition(data.place + pinBesideEmblem);
    pin->SetActive(false);
  }
  winterCalendar->onAllDoorsOpened.Add(this, [this] { DisplaySantaOrPlane(); });
  for (const Ref<View>& panel : {Ref<View>(passport->panel), suitcase->panel, jukebox->panel, winterCalendar->panel}) {
    panel->onShow.Add(this, [this] { DisableMultiTouch(); });
    panel->onHidden.Add(this, [this] { EnableMultiTouch(); });
  }
  Platform::onFocusChanged.Add(this, [this](bool hasFocus) {
    if (!flyingSequence.IsRunning()) return;
    if (hasFocus) flyingSequence.Resume();
    else flyingSequence.Pause();
  });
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

  for (const Ref<CountryInformation>& country : countries) {
    suitcase->countryKeyToName[country->data.key] = country->data.DisplayName();
    if (IsActive(country->data.season)) country->object->SetActive(false);
    else if (HasCountryBeenVisited(*country)) ShowPinOf(country->data.key);
  }
  plane->SetLocalPosition(currentCountry->data.place);
  // A narrow window only shows a part of the world, so move the map to the child's country.
  map->SetDefaultMapScale();
  map->object->SetPositionInWorldUnits(map->PositionCentredOn(currentCountry->data.place, map->defaultMapScale));

  winterCalendarIcon->SetActive(IsActive(Constants::Season::Christmas));
  snowGenerator->SetActive(Travels::Today().month == 12);
  passport->InitialiseStampsFromCurrentState();
}

void MyTravelsScene::ShowIntroductionPopupIfRequired() {
  if (!CurrentStateManager::GetJsonProperty(StateKeys::currentCountry.AsStored()).IsNull()) return;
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

Ref<CountryInformation> MyTravelsScene::GetCurrentCountry() {
  auto find = [this](const std::string& key) {
    auto found = std::ranges::find_if(countries, [&](const auto& country) { return country->data.key == key; });
    return found == countries.end() ? Ref<CountryInformation>() : *found;
  };
  const std::string key = CurrentStateManager::GetJsonProperty(StateKeys::currentCountry);
  Ref<CountryInformation> stored = find(key);
  if (stored && !IsActive(stored->data.season)) return stored;
  if (!stored && !key.empty()) Log::Warning("The map has no country {}", key);

  Ref<CountryInformation> start = find(GetCurrentCountryKeyUsingCountryCode());
  if (!stored) AddCountryVisited(*start);
  return start;
}

std::string MyTravelsScene::GetCurrentCountryKeyUsingCountryCode() {
  const auto& table = Travels::countryCodeToStartingCountry;
  auto found = table.find(CurrentStateManager::GetJsonProperty(StateKeys::countryCode));
  const std::string key = found == table.end() ? Travels::defaultStartCountry : found->second;
  CurrentStateManager::SetJsonProperty(StateKeys::currentCountry, key);
  return key;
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
  return IsActive(Constants::Season::Christmas) &&
         CurrentStateManager::GetJsonProperty(StateKeys::adventDoors).Size() > 23;
}

void MyTravelsScene::DisplaySantaOrPlane() {
  if (!IsSantaFlying() || plane == santa) return;
  santa->SetLocalPosition(plane->LocalPosition());
  santa->SetActive(true);
  plane->SetActive(false);
  plane = santa;
}

// --- The icons

void MyTravelsScene::SetIconVisibility(bool isVisible) {
  if (isVisible) icons->object->SetActive(true);
  if (isVisible) starsHUD->object->SetActive(true);
  icons->interactable = isVisible;
  Tweens::StopTweensOf(*icons);
  Tweens::FadeTo(*icons, isVisible ? 1 : 0, 0.4f).Then(this, [=, this] { icons->object->SetActive(isVisible); });
  zoomInButton->SetPressable(false);
  zoomOutButton->SetPressable(false);
  if (isVisible) map->UpdateZoomButtons();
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
  if (!std::exchange(isLeaving, true)) Exit();
}

Task<void> MyTravelsScene::Exit() {
  DisableMultiTouch();
  co_await BadgeManager::UpdateBadgeProgress("COUNTRIESVISITED");
  co_await BadgeManager::UpdateBadgeProgress("SOUVENIRSPURCHASED");
  AnalyticsManager::LogTimeSpentOnPage(Travels::analyticsPage, Days::Now() - unixTimeOnSceneOpen);
  SceneParameters::LoadScene("MainMenu");
  isLeaving = false;  // if the load fails, this scene goes on
}
