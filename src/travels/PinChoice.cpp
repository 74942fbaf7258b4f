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
  Ref<SceneObject> bounds = pinSelection->Find("Bounds");
  for (const Ref<SceneObject>& object : pinSelection->Find("Pins")->Children()) {
    pinSprites[object->name] = object->Get<Image>()->GetPicture();
    const Pin pin{object, object->LocalPosition()};
    ListenToPointer(*object, PointerKind::BeginDrag, this, [=, this](const PointerEvent& event) {
      Tweens::StopTweensOf(*object);
      pinDragOffset = object->Position() - event.pressPosition;
    });
    ListenToPointer(*object, PointerKind::Drag, this,
                    [=, this](const PointerEvent& event) { object->SetPosition(event.position + pinDragOffset); });
    ListenToPointer(*object, PointerKind::EndDrag, this,
                    [=, this](const PointerEvent&) { DropPin(pin, !Util::Intersects(*object, *bounds)); });
    // The youngest children tap a pin instead of dragging it.
    ListenToPointer(*object, PointerKind::Click, this, [=, this](const PointerEvent&) {
      if (selectedPin.object == object) return;
      if (selectedPin.object) DropPin(Pin(selectedPin), false);
      DropPin(pin, true);
    });
  }
  SelectPin({});
}

void MyTravelsScene::SelectPin(const Pin& pin) {
  selectedPin = pin;
  confirmPinButton->SetPressable(bool(pin.object));
}

void MyTravelsScene::DropPin(const Pin& pin, bool onTheMap) {
  Tweens::StopTweensOf(*pin.object);
  if (onTheMap && !selectedPin.object) {
    DONaturalMove(*pin.object, mapPins->Find(currentCountry->data.key)->PositionInWorldUnits());
    pinSound->Play();
    return SelectPin(pin);
  }
  DONaturalLocalMove(*pin.object, pin.startingPosition);
  if (selectedPin.object == pin.object) SelectPin({});
}

// A visit without a pin, such as the first one, gets a random pin.
void MyTravelsScene::ShowPinOf(const std::string& countryKey) {
  Json visit = Travels::CountriesVisited()[countryKey];
  if (!visit.Has("pinColour"))
    visit.Set("pinColour", std::next(pinSprites.begin(), Random::Whole(0, int(pinSprites.size())))->first);
  const std::string colour = visit.Get("pinColour", "");
  if (!pinSprites.contains(colour)) return Log::Warning("The pin {} of {} does not exist", colour, countryKey);
  Ref<SceneObject> pin = mapPins->Find(countryKey);
  pin->Get<Image>()->SetPicture(pinSprites.at(colour));
  pin->SetActive(true);
}

void MyTravelsScene::AddSelectedPinToCurrentCountry() {
  if (!selectedPin.object) return;
  const std::string key = currentCountry->data.key;
  // Add the visit again if it's missing. A save since the arrival may have replaced the child's document with a copy
  // that doesn't include it.
  AddCountryVisited(*currentCountry);
  Json visited = Travels::CountriesVisited();
  visited[key].Set("pinColour", selectedPin.object->name);
  CurrentStateManager::SetJsonProperty(StateKeys::countriesVisited, visited);
  UserManager::SaveStudentSoon();
  ShowPinOf(key);

  Tweens::StopTweensOf(*selectedPin.object);
  selectedPin.object->SetLocalPosition(selectedPin.startingPosition);
  SelectPin({});
  pinSelection->SetActive(false);
  okPopup->ShowPopup({.title = Format(Terms::travelsWelcomeToX(), currentCountry->data.DisplayName()),
                      .message = Terms::travelsCollectPassportStampOk(),
                      .okButtonOnClick = {this, [=, this] {
                                            SetIconVisibility(true);
                                            PassportClicked();
                                            passport->PlaceStamp(key);
                                          }}});
  SetMapLocked(false);
}
