// The booklet with a stamp for each country that a child has been to. It needs nothing of the travels scene:
//
//   <use template="travels/Passport" name="passport"/>
//   passport->InitialiseStampsFromCurrentState(friendsDocument["english"]["countriesVisited"]);
//   passport->Show();
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/objects/Layouts.h"
#include "engine/ui/View.h"
#include "engine/values/Json.h"
#include "travels/World.h"

class Passport : public Component {
 public:
  Optional<AudioSource> stampPlacing, pageTurning;
  Ref<SceneObject> pages, seasonalStampsContainer;
  Optional<SceneObject> pageLeft, pageRight, pageLeftSide, pageRightSide;
  Optional<View> panel;
  Template blankPage = {"travels/PassportPage"};
  std::vector<MyTravelsCountry> seasonalStamps;  // in the order in which they get a slot
  int currentPage = 0;

  // None: the signed-in child's. It is done within the call, so that two rebuilds never meet.
  void InitialiseStampsFromCurrentState(std::optional<Json> visited = std::nullopt);
  void UpdateStamp(const std::string& countryKey);  // at once, from the signed-in child's document
  void PlaceStamp(const std::string& countryKey);   // it comes down when the passport is open
  Ref<SceneObject> FindStamp(const std::string& countryKey) const;

  void OpenAtFirstStamp();  // a friend may have been nowhere on the first page
  void Show();
  void Hide();
  void CloseClicked() { Hide(); }  // in the layout, "Hide" is the panel's own
  void ChangePage(int direction);

  void Awake() override;

  FIELDS(stampPlacing, pageTurning, pages, seasonalStampsContainer, pageLeft, pageRight, pageLeftSide, pageRightSide,
         panel, blankPage)
  ACTIONS(Show, CloseClicked, ChangePage)

 private:
  Json countriesVisited;

  void ShowCurrentPage();
  void ResetPassport();
  std::vector<Ref<SceneObject>> InstantiateRequiredSeasonalStamps();
  void UpdateSlot(SceneObject& slot);
  Routine AnimateStampPlacement(Ref<SceneObject> slot);
};
