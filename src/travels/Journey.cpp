// Flights, from the tap on a country to the arrival. They're only paid for and stored on arrival, so an interrupted
// flight is free.
#include <algorithm>
#include <cmath>

#include "engine/animation/PictureSequence.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "rewards/SpendStars.h"
#include "state/document/CurrentStateManager.h"
#include "travels/MyTravelsScene.h"
#include "travels/TravelRecord.h"

void MyTravelsScene::CountryClicked(Ref<CountryInformation> country) {
  if (!map->interactionEnabled || country == currentCountry) return;

  const int cost = Travels::FlightCost(Distance(currentCountry->data.place, country->data.place));
  const std::string name = country->data.DisplayName();
  const int stars = StarBalance();
  if (stars < cost) {
    return okPopup->ShowPopup(
        {.title = Terms::travelsNotEnoughStars(), .message = Format(Terms::travelsNeedXStarsToTravel(), cost, name)});
  }

  const auto travel = [=, this] { BeginJourney(country, cost); };
  yesOrNoPopup->ShowPopup({.message = Format(Terms::travelsTravelToXMessage(), stars, cost, name),
                           .title = Format(Terms::travelsTravelToX(), name),
                           .yesButtonOnClick = {{this, travel}}});
  AnalyticsManager::LogStarsSpent(Travels::analyticsPage, cost);  // counts the offer, whatever the child answers
}

void MyTravelsScene::BeginJourney(Ref<CountryInformation> country, int cost) {
  if (!map->interactionEnabled) return;
  SetMapLocked(true);
  SetIconVisibility(false);
  const auto takeOff = [=, this] { TravelToCountry(country, cost); };
  starsHUD->ShowHUDAndRemoveStars(cost, {this, takeOff}, /*keep=*/false);  // only changes the number on the screen
}

void MyTravelsScene::PlayPlaneAnimation(const std::string& name) { plane->GetInSubtree<PictureSequence>()->Play(name); }

// Returns the plane's angle while it flies along the route. It's never steeper than 90 degrees, because the plane is
// mirrored for flights to the right.
static float PlaneTilt(Vec2 route) {
  constexpr float degreesPerRadian = 57.29578f;
  if (route.x == 0) return route.y > 0 ? -90 : 90;
  return std::atan(route.y / route.x) * degreesPerRadian;
}

// Returns the map's largest scale at which the whole country fits in the window.
float MyTravelsScene::CloseUpScale(const CountryInformation& country) const {
  const Vec2 availableSize = map->object->Parent()->Size() - Vec2(50, 50);
  const Vec2 countrySize = country.object->Size();
  return std::min({availableSize.x / countrySize.x, availableSize.y / countrySize.y, map->maxMapScale});
}

static float PlaneFacing(Vec2 route) { return route.x > 0 ? -1 : 1; }  // as a scale; the plane is drawn facing left

void MyTravelsScene::TravelToCountry(Ref<CountryInformation> country, int cost) {
  using namespace Tweens;
  const Vec2 start = plane->LocalPosition();
  const Vec2 destination = country->data.place;
  const Vec2 route = destination - start;
  plane->SetScale(Vec2(PlaneFacing(route), 1));

  SceneObject& world = *map->object;
  const float closeUp = CloseUpScale(*country);
  const Ref<AudioSource> sound = IsSantaFlying() ? sleighFlyingSound : planeFlyingSound;
  TweenSequence flight(this);

  // Zoom out to the middle of the route, and turn the plane.
  flight.Append(ScaleTo(world, map->defaultMapScale, 0.4f))
      .Join(MoveTo(world, map->PositionCentredOn(start + route / 2, map->defaultMapScale), 0.4f))
      .Append(RotateTo(*plane, PlaneTilt(route), 0.3f))
      .Call(this, [this] { PlayPlaneAnimation("Fly"); })
      .Call(this, [sound] { sound->Play(); });

  AddPlanesMoves(flight, start, destination);

  // Show the new country.
  flight.Append(ScaleTo(world, closeUp, 0.75f))
      .Join(MoveTo(world, map->PositionCentredOn(destination, closeUp), 0.75f))
      .Call(this, [=, this] { ArrivedInCountry(country, cost); });
  flyingSequence = flight;
}

// The plane grows as it climbs, and shrinks as it sinks.
void MyTravelsScene::AddPlanesMoves(TweenSequence& flight, Vec2 start, Vec2 destination) {
  using namespace Tweens;
  const Vec2 route = destination - start;
  const float facing = PlaneFacing(route);
  flight.Append(MoveLocalTo(*plane, start + route / 3, 1.05f).With(Ease::Linear))
      .Join(ScaleTo(*plane, Vec2(1.5f * facing, 1.5f), 1.05f))
      .Append(MoveLocalTo(*plane, start + route * 2 / 3, 1.4f).With(Ease::Linear))
      .Append(MoveLocalTo(*plane, destination, 1.05f).With(Ease::Linear))
      .Join(ScaleTo(*plane, Vec2(facing, 1), 1.05f).With(Ease::OutSine))
      .Append(RotateTo(*plane, 0, 0.3f))
      .Call(this, [this] { plane->SetScale(1); })
      .Wait(0.5f);
}

void MyTravelsScene::ArrivedInCountry(Ref<CountryInformation> country, int cost) {
  PlayPlaneAnimation("Landed");
  planeFlyingSound->Stop();
  sleighFlyingSound->Stop();
  // The window may have been resized during the flight.
  map->object->SetPositionInWorldUnits(
      map->GetGlobalMapPositionWithinCanvasBounds(map->object->PositionInWorldUnits()));

  const bool isPaid = SpendStars(cost);
  if (!isPaid) return RefuseLanding(country);  // another device has spent the stars in the meantime
  StoreArrival(country);
  if (!HasCountryBeenVisited(*country)) return CollectPinFor(*country);
  SetMapLocked(false);
  SetIconVisibility(true);
}

// Also updates what depends on the current country.
void MyTravelsScene::StoreArrival(Ref<CountryInformation> country) {
  const std::string& key = country->data.key;
  currentCountry = country;
  CurrentStateManager::SetJsonProperty(StateKeys::currentCountry, key);
  arrivalSound->Play();
  UpdateJukeboxIcon();
  suitcase->SetCurrentCountryKey(key);
  PulseSuitcaseIfSouvenirIsForSale();
}

// Stores the first visit, and lets the child choose a pin. The map stays locked until then.
void MyTravelsScene::CollectPinFor(const CountryInformation& country) {
  AddCountryVisited(country);
  passport->UpdateStamp(country.data.key);
  DisableMultiTouch();
  pinSelection->SetActive(true);
}

// Puts the plane back where it started.
void MyTravelsScene::RefuseLanding(Ref<CountryInformation> country) {
  plane->SetLocalPosition(currentCountry->data.place);
  SetMapLocked(false);
  SetIconVisibility(true);
  starsHUD->UpdateHUD();
  CountryClicked(country);  // says how many stars the flight needs
}

void MyTravelsScene::PulseSuitcaseIfSouvenirIsForSale() {
  Tweens::Stop(suitcasePulse);
  suitcaseIcon->SetScale(1);
  const bool isForSale = suitcase->IsSouvenirAvailableForPurchaseForCountryKey(currentCountry->data.key);
  if (isForSale) Tweens::ScaleTo(*suitcaseIcon, 1.1f, 0.5f).Loop(-1, /*pingPong=*/true).Id(suitcasePulse);
}
