// The coloured pins that mark the visited countries, and the tray from which the child chooses one.
#include "core/Util.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/values/Log.h"
#include "engine/values/Random.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "travels/MyTravelsScene.h"
#include "travels/TravelRecord.h"

void MyTravelsScene::SetUpPinTray() {
  for (const Ref<SceneObject>& pin : pinsInTray) {
    pinSprites[pin->name] = pin->Get<Image>()->GetPicture();
    ListenToPin({.object = pin, .startingPosition = pin->LocalPosition()});
  }
  SelectPin({});
}

void MyTravelsScene::ListenToPin(const Pin& pin) {
  ListenToPointer(*pin.object, PointerKind::BeginDrag, this, [=, this](const PointerEvent& event) {
    Tweens::StopTweensOf(*pin.object);
    pinDragOffset = pin.object->Position() - event.pressPosition;
  });
  ListenToPointer(*pin.object, PointerKind::Drag, this,
                  [=, this](const PointerEvent& event) { pin.object->SetPosition(event.position + pinDragOffset); });
  ListenToPointer(*pin.object, PointerKind::EndDrag, this, [=, this](const PointerEvent&) {
    const bool isOnMap = !Util::Intersects(*pin.object, *pinTray);
    DropPin(pin, isOnMap);
  });
  ListenToPointer(*pin.object, PointerKind::Click, this, [=, this](const PointerEvent&) { TapPin(pin); });
}

// The youngest children tap a pin instead of dragging it. It replaces the one on the map.
void MyTravelsScene::TapPin(const Pin& pin) {
  if (selectedPin.object == pin.object) return;
  const Pin previousPin = selectedPin;  // a copy, because DropPin changes selectedPin
  if (previousPin.object) DropPin(previousPin, /*onTheMap=*/false);
  DropPin(pin, /*onTheMap=*/true);
}

void MyTravelsScene::SelectPin(const Pin& pin) {
  selectedPin = pin;
  confirmPinButton->SetPressable(bool(pin.object));
}

// Only one pin can be on the map. While there is one, any pin that is dropped goes back into the tray. That's also how
// the child takes it off the map.
void MyTravelsScene::DropPin(const Pin& pin, bool onTheMap) {
  Tweens::StopTweensOf(*pin.object);
  const bool hasMapPin = bool(selectedPin.object);
  if (onTheMap && !hasMapPin) PlaceOnMap(pin);
  else ReturnToTray(pin);
}

void MyTravelsScene::PlaceOnMap(const Pin& pin) {
  const Ref<SceneObject> pinOfCountry = mapPins->Find(currentCountry->data.key);
  DONaturalMove(*pin.object, pinOfCountry->PositionInWorldUnits());
  pinSound->Play();
  SelectPin(pin);
}

void MyTravelsScene::ReturnToTray(const Pin& pin) {
  DONaturalLocalMove(*pin.object, pin.startingPosition);
  if (selectedPin.object == pin.object) SelectPin({});
}

// `visit` is a part of the child's document, not a copy, so this also stores the pin.
void MyTravelsScene::ChooseRandomPin(Json visit) const {
  const int index = Random::Whole(0, int(pinSprites.size()));
  const std::string& colour = std::next(pinSprites.begin(), index)->first;
  visit.Set("pinColour", colour);
}

void MyTravelsScene::ShowPinOf(const std::string& countryKey) {
  const Json visit = Travels::CountriesVisited()[countryKey];
  const bool hasPin = visit.Has("pinColour");
  if (!hasPin) ChooseRandomPin(visit);  // for the first country, or if the child left before choosing

  const std::string colour = visit.Get("pinColour", "");
  if (!pinSprites.contains(colour)) return Log::Warning("The pin {} of {} does not exist", colour, countryKey);

  Ref<SceneObject> pin = mapPins->Find(countryKey);
  pin->Get<Image>()->SetPicture(pinSprites.at(colour));
  pin->SetActive(true);
}

void MyTravelsScene::StoreSelectedPin() {
  // Add the visit again if it's missing. A save since the arrival may have replaced the child's document with a copy
  // that doesn't include it.
  AddCountryVisited(*currentCountry);
  Json visited = Travels::CountriesVisited();
  visited[currentCountry->data.key].Set("pinColour", selectedPin.object->name);
  CurrentStateManager::SetJsonProperty(StateKeys::countriesVisited, visited);
  UserManager::SaveStudentSoon();
}

void MyTravelsScene::AddSelectedPinToCurrentCountry() {
  if (!selectedPin.object) return;
  const std::string key = currentCountry->data.key;
  StoreSelectedPin();
  ShowPinOf(key);
  HidePinTray();

  const auto collectStamp = [=, this] {
    SetIconVisibility(true);
    PassportClicked();
    passport->PlaceStamp(key);
  };
  okPopup->ShowPopup({.title = Format(Terms::travelsWelcomeToX(), currentCountry->data.DisplayName()),
                      .message = Terms::travelsCollectPassportStampOk(),
                      .okButtonOnClick = {this, collectStamp}});
  SetMapLocked(false);
}

// Also puts the selected pin back, so that the tray is complete for the next country.
void MyTravelsScene::HidePinTray() {
  Tweens::StopTweensOf(*selectedPin.object);
  selectedPin.object->SetLocalPosition(selectedPin.startingPosition);
  SelectPin({});
  pinSelection->SetActive(false);
}
