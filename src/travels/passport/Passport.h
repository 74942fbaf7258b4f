// A passport with a stamp for each country that a child has visited. It also works outside the travels scene:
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
  OptionalRef<AudioSource> stampPlacing, pageTurning;
  Ref<SceneObject> pages;
  Ref<SceneObject> seasonalStampsContainer;  // new slots of any kind wait here until they get a page
  OptionalRef<SceneObject> pageLeft, pageRight, pageLeftSide, pageRightSide;
  OptionalRef<View> panel;
  Template blankPage = {"travels/PassportPage"};
  std::vector<MyTravelsCountry> seasonalStamps;  // in the order of their slots
  int currentPage = 0;

  // By default, shows the signed-in child's visits. Everything happens within this call, so two rebuilds can't overlap.
  void InitialiseStampsFromCurrentState(std::optional<Json> visited = std::nullopt);
  void UpdateStamp(const std::string& countryKey);  // without an animation, from the signed-in child's document
  void PlaceStamp(const std::string& countryKey);   // animates the stamp once the passport is open
  Ref<SceneObject> FindStamp(const std::string& countryKey) const;

  void OpenAtFirstStamp();  // a friend may not have visited any country on the first page
  void Show();
  void Hide();
  void CloseClicked() { Hide(); }
  void ChangePage(int direction);

  void Awake() override;

  FIELDS(stampPlacing, pageTurning, pages, seasonalStampsContainer, pageLeft, pageRight, pageLeftSide, pageRightSide,
         panel, blankPage)
  ACTIONS(Show, CloseClicked, ChangePage)

 private:
  Json countriesVisited;

  void ShowCurrentPage();
  void ResetPassport();
  void RemoveEmptyPages();
  std::vector<Ref<SceneObject>> InstantiateRequiredSeasonalStamps();
  void UpdateSlot(SceneObject& slot);
  Routine AnimateStampPlacement(Ref<SceneObject> slot);
};
