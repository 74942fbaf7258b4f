// The open suitcase on its table, with a slot for each souvenir. Souvenirs are only sold in their own country.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/objects/Layouts.h"
#include "engine/ui/View.h"
#include "rewards/TargetGauge.h"
#include "travels/suitcase/Souvenir.h"
#include "ui/dialogs/OkPopup.h"
#include "ui/dialogs/YesOrNoPopup.h"

class Suitcase : public Component {
 public:
  Ref<AudioSource> twinkle, pageTurning;
  Ref<View> panel;
  Ref<SceneObject> pages, pageLeft, pageRight, seasonalSouvenirsContainer;
  Ref<SceneObject> souvenirsOutOfSuitcase, foreground, animationCanvas;
  Ref<SceneObject> animations;  // each souvenir takes its animation from here
  Template blankPage = {"travels/SuitcasePage"};

  // Set by MyTravelsScene.
  Ref<TargetGauge> starsHUD;
  Ref<YesOrNoPopup> yesOrNoPopup;
  Ref<OkPopup> okPopup;
  std::map<std::string, std::string> countryKeyToName;

  int currentPage = 0;

  void SetCurrentCountryKey(const std::string& countryKey);
  bool IsSouvenirAvailableForPurchaseForCountryKey(const std::string& countryKey) const;
  bool IsSouvenirOwnedForKey(const std::string& souvenirKey) const;
  void BlankSouvenirClicked(Ref<Souvenir> clickedSouvenir);

  void Show() { panel->Show(); }
  void Hide();
  void CloseClicked() { Hide(); }
  void ChangePage(int direction);
  void PutSouvenirsBackInSuitcase();

  void Awake() override;
  void Start() override { InitialiseSouvenirs(); }

  FIELDS(twinkle, pageTurning, panel, pages, pageLeft, pageRight, seasonalSouvenirsContainer, souvenirsOutOfSuitcase,
         foreground, animationCanvas, animations, blankPage)
  ACTIONS(Show, CloseClicked, ChangePage, PutSouvenirsBackInSuitcase)

 private:
  std::string currentCountryKey;
  std::vector<SouvenirInformation> seasonalSouvenirs;
  std::vector<Ref<Souvenir>> souvenirs;  // in the order of their slots, even if they're out of the suitcase

  Ref<SouvenirSlot> CreateSlot(const SouvenirInformation& data, const MyTravelsCountry& country);
  void AddSouvenir(SouvenirSlot& slot, const SouvenirInformation& data);
  void TakeAnimation(const std::string& name, SceneObject& souvenir);
  void InitialiseSouvenirs();
  void AddOwnedSeasonalSouvenirs();
  void UpdateSuitcaseForCurrentCountry();
  void StopPulses();
  void ShowAsOwned(Souvenir& souvenir);
  void Buy(Ref<Souvenir> souvenir);
  void SouvenirPurchased(Souvenir& souvenir);
  void ShowCurrentPage();
};
