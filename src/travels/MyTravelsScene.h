// The reward world of the English app: the child spends stars to fly from country to country, and gets a pin and a
// stamp for each new one. MyTravelsScene.cpp has the setup and the icons, Journey.cpp the flights, PinChoice.cpp the
// pins, and jukebox/JukeboxOffer.cpp the sale of the jukebox.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Group.h"
#include "rewards/TargetGauge.h"
#include "rewards/calendar/WinterCalendar.h"
#include "travels/World.h"
#include "travels/jukebox/MyTravelsJukebox.h"
#include "travels/map/Map.h"
#include "travels/passport/Passport.h"
#include "travels/suitcase/Suitcase.h"
#include "ui/dialogs/OkPopup.h"
#include "ui/dialogs/YesOrNoPopup.h"

class MyTravelsScene : public Component {
 public:
  Ref<AudioSource> planeFlyingSound, sleighFlyingSound, arrivalSound, pinSound;
  Ref<Button> zoomInButton, zoomOutButton, confirmPinButton;
  Ref<Group> icons, mapCountries;
  Ref<SceneObject> pinSelection, pinTray, snowGenerator, mapPins, suitcaseIcon, winterCalendarIcon;
  std::vector<Ref<SceneObject>> pinsInTray;
  Ref<SceneObject> plane;  // the one that flies, so it's the sleigh once DisplaySantaOrPlane has replaced the plane
  Ref<SceneObject> santa;  // the sleigh
  Ref<MyTravelsJukebox> jukebox;
  Ref<WinterCalendar> winterCalendar;
  Ref<Map> map;
  Ref<Passport> passport;
  Ref<Suitcase> suitcase;
  Ref<TargetGauge> starsHUD;
  Ref<OkPopup> okPopup;
  Ref<YesOrNoPopup> yesOrNoPopup;

  // Returns the stored country. If there is none, or it's hidden for its season, the child first goes to their start
  // country.
  Ref<CountryInformation> GetCurrentCountry();
  void CountryClicked(Ref<CountryInformation> country);
  void AddSelectedPinToCurrentCountry();
  void DisplaySantaOrPlane();
  void PassportClicked();
  void SuitcaseClicked();
  void WinterCalendarClicked();
  void JukeboxClicked();
  void BackButtonOnClick();
  void EnableMultiTouch() { Input::AllowSecondFinger(true); }
  void DisableMultiTouch() { Input::AllowSecondFinger(false); }

  void Awake() override;
  void Start() override;

  FIELDS(planeFlyingSound, sleighFlyingSound, arrivalSound, pinSound, zoomInButton, zoomOutButton, confirmPinButton,
         icons, mapCountries, pinSelection, pinTray, pinsInTray, snowGenerator, mapPins, plane, santa, suitcaseIcon,
         map, passport, suitcase, starsHUD, okPopup, yesOrNoPopup, winterCalendarIcon, jukebox, winterCalendar)
  ACTIONS(AddSelectedPinToCurrentCountry, PassportClicked, SuitcaseClicked, WinterCalendarClicked, BackButtonOnClick,
          EnableMultiTouch, DisableMultiTouch)

 private:
  // A pin from the tray.
  struct Pin {
    Ref<SceneObject> object;
    Vec2 startingPosition;  // in the tray
  };
  static constexpr char suitcasePulse[] = "PulsingSuitcase";

  std::vector<Ref<CountryInformation>> countries;
  Ref<CountryInformation> currentCountry;
  std::vector<Constants::Season> activeSeasons;
  std::map<std::string, Picture> pinSprites;  // keyed by the name that is stored for a pin
  Pin selectedPin;
  Vec2 pinDragOffset;
  Tween flyingSequence;
  int64_t unixTimeOnSceneOpen = 0;
  bool isLeaving = false;

  void WirePanels();
  void PauseFlightInBackground();
  void AddCountryToMap(const MyTravelsCountry& data);
  void AddPinToMap(const MyTravelsCountry& data);
  void SetupScene();
  void SetUpCountries();
  void CentreMapOnPlane();
  void ShowIntroductionPopupIfRequired();
  void CollectFirstPassportStamp();
  Ref<CountryInformation> GoToStartCountry();  // without a flight
  static std::string GetCurrentCountryKeyUsingCountryCode();
  Ref<CountryInformation> FindCountry(const std::string& key) const;  // null if it isn't on the map
  bool IsActive(Constants::Season season) const;
  bool IsSantaFlying() const;
  bool HasCountryBeenVisited(const CountryInformation& country) const;
  void AddCountryVisited(const CountryInformation& country);
  void SetIconVisibility(bool isVisible);
  void SetMapLocked(bool locked);
  Task<void> Exit();

  void BeginJourney(Ref<CountryInformation> country, int cost);
  float CloseUpScale(const CountryInformation& country) const;
  void TravelToCountry(Ref<CountryInformation> country, int cost);
  void AddPlanesMoves(TweenSequence& flight, Vec2 start, Vec2 destination);
  void PlayPlaneAnimation(const std::string& name);
  void ArrivedInCountry(Ref<CountryInformation> country, int cost);  // pays for the flight, and stores the visit
  void StoreArrival(Ref<CountryInformation> country);
  void CollectPinFor(const CountryInformation& country);
  void RefuseLanding(Ref<CountryInformation> country);
  void PulseSuitcaseIfSouvenirIsForSale();

  void SetUpJukebox();
  void UpdateJukeboxIcon();
  void WiggleJukeboxIfSomethingIsForSale(bool isJukeboxBought);
  void StopJukeboxWiggle();
  void ActivateJukebox(int price);

  void SetUpPinTray();
  void ListenToPin(const Pin& pin);
  void TapPin(const Pin& pin);
  void ChooseRandomPin(Json visit) const;
  void ShowPinOf(const std::string& countryKey);
  void StoreSelectedPin();
  void DropPin(const Pin& pin, bool onTheMap);
  void PlaceOnMap(const Pin& pin);
  void ReturnToTray(const Pin& pin);
  void SelectPin(const Pin& pin);
  void HidePinTray();
};
