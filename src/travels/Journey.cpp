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
  if (Travels::Stars() < cost) {
    return okPopup->ShowPopup(
        {.title = Terms::travelsNotEnoughStars(), .message = Format(Terms::travelsNeedXStarsToTravel(), cost, name)});
  }
  yesOrNoPopup->ShowPopup({.message = Format(Terms::travelsTravelToXMessage(), Travels::Stars(), cost, name),
                           .title = Format(Terms::travelsTravelToX(), name),
                           .yesButtonOnClick = {{this, [=, this] { BeginJourney(country, cost); }}}});
  AnalyticsManager::LogStarsSpent(Travels::analyticsPage, cost);
}

void MyTravelsScene::BeginJourney(Ref<CountryInformation> country, int cost) {
  if (!map->interactionEnabled) return;
  SetMapLocked(true);
  SetIconVisibility(false);
  starsHUD->ShowHUDAndRemoveStars(cost, {this, [=, this] { TravelToCountry(country, cost); }}, false);
}

void MyTravelsScene::PlayPlaneAnimation(const std::string& name) { plane->GetInSubtree<PictureSequence>()->Play(name); }

void MyTravelsScene::TravelToCountry(Ref<CountryInformation> country, int cost) {
  using namespace Tweens;
  const Vec2 from = plane->LocalPosition(), to = country->data.place, way = to - from;
  const float facing = way.x > 0 ? -1 : 1;  // the plane is drawn facing left
  const float tilt = way.x == 0 ? (way.y > 0 ? -90 : 90) : std::atan(way.y / way.x) * 57.29578f;
  plane->SetScale(Vec2(facing, 1));

  SceneObject& world = *map->object;
  const Vec2 room = world.Parent()->Size() - Vec2(50, 50), size = country->object->Size();
  const float closeUp = std::min({room.x / size.x, room.y / size.y, map->maxMapScale});
  Ref<AudioSource> sound = IsSantaFlying() ? sleighFlyingSound : planeFlyingSound;

  TweenSequence flight(this);
  flight.Append(ScaleTo(world, map->defaultMapScale, 0.4f))
      .Join(MoveTo(world, map->PositionCentredOn(from + way / 2, map->defaultMapScale), 0.4f))
      .Append(RotateTo(*plane, tilt, 0.3f))
      .Call(this, [this] { PlayPlaneAnimation("Fly"); })
      .Call(this, [sound] { sound->Play(); })
      .Append(MoveLocalTo(*plane, from + way / 3, 1.05f).With(Ease::Linear))
      .Join(ScaleTo(*plane, Vec2(1.5f * facing, 1.5f), 1.05f))
      .Append(MoveLocalTo(*plane, from + way * 2 / 3, 1.4f).With(Ease::Linear))
      .Append(MoveLocalTo(*plane, to, 1.05f).With(Ease::Linear))
      .Join(ScaleTo(*plane, Vec2(facing, 1), 1.05f).With(Ease::OutSine))
      .Append(RotateTo(*plane, 0, 0.3f))
      .Call(this, [this] { plane->SetScale(1); })
      .Wait(0.5f)
      .Append(ScaleTo(world, closeUp, 0.75f))
      .Join(MoveTo(world, map->PositionCentredOn(to, closeUp), 0.75f))
      .Call(this, [=, this] { ArrivedInCountry(country, cost); });
  flyingSequence = flight;
}

void MyTravelsScene::ArrivedInCountry(Ref<CountryInformation> country, int cost) {
  PlayPlaneAnimation("Landed");
  planeFlyingSound->Stop();
  sleighFlyingSound->Stop();
  // The window may have been resized during the flight.
  map->object->SetPositionInWorldUnits(
      map->GetGlobalMapPositionWithinCanvasBounds(map->object->PositionInWorldUnits(), 1));
  if (!SpendStars(Travels::section, cost)) {  // another device has spent the stars in the meantime
    plane->SetLocalPosition(currentCountry->data.place);
    SetMapLocked(false);
    SetIconVisibility(true);
    starsHUD->UpdateHUD();
    return CountryClicked(country);  // says how many stars the flight needs
  }

  const std::string& key = country->data.key;
  currentCountry = country;
  CurrentStateManager::SetJsonProperty(StateKeys::currentCountry, key);
  arrivalSound->Play();
  UpdateJukeboxIcon();
  suitcase->SetCurrentCountryKey(key);
  Tweens::Stop(suitcasePulse);
  suitcaseIcon->SetScale(1);
  if (suitcase->IsSouvenirAvailableForPurchaseForCountryKey(key))
    Tweens::ScaleTo(*suitcaseIcon, 1.1f, 0.5f).Loop(-1, true).Id(suitcasePulse);

  if (HasCountryBeenVisited(*country)) {
    SetMapLocked(false);
    return SetIconVisibility(true);
  }
  AddCountryVisited(*country);
  passport->UpdateStamp(key);
  DisableMultiTouch();
  pinSelection->SetActive(true);
}
