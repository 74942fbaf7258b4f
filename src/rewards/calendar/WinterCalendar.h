// The calendar with 24 doors. Today's door is free, and missed ones cost stars.
//
//   <use template="rewards/WinterCalendar" name="winterCalendar" starsHUD="starsHUD" myRobotJukebox="jukebox"/>
//   WinterCalendar::RemoveWinterContentFromJsonIfRequired();   // call this first in the scene's set-up
//   winterCalendar->onAccessoryGiven.Add(this, [this](const std::string& name) { AddAccessory(name); });
//   winterCalendar->Show();
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/values/DateTime.h"
#include "rewards/TargetGauge.h"
#include "rewards/jukebox/MyRobotJukebox.h"
#include "ui/dialogs/ChoiceModal.h"

class WinterCalendar : public Component {
 public:
  using Gifts = std::map<int, std::vector<std::string>>;  // keyed by door
  static constexpr int doorPrice = 50;

  Event<std::string> onAccessoryGiven;  // only in the maths app; the accessory is already stored
  Event<> onAllDoorsOpened;             // only in the English app; Santa then replaces the plane

  Ref<View> panel;
  Ref<SceneObject> doorContainer, windows;                         // 24 children each, in the order of the days
  Ref<SceneObject> door22ImageReplacement, door9ImageReplacement;  // shown in the maths app, where these have songs
  Ref<SceneObject> fairyDustParticles;
  OptionalRef<MyRobotJukebox> myRobotJukebox;
  Ref<ChoiceModal> buyDoorPopup, okPopup;
  Ref<AudioSource> doorOpeningSound, menuClick;
  OptionalRef<TargetGauge> starsHUD;

  static Gifts Accessories();
  static Gifts JukeboxSongs();                          // of this product
  static std::string TypeOfPet();                       // returns the word for the child's pet, such as "robot"
  static void RemoveWinterContentFromJsonIfRequired();  // once per winter, from 31 March
  static bool AreAllDoorsOpen();

  void Show();
  void Hide();
  void CloseClicked() { Hide(); }
  void OpenDoor(Ref<SceneObject> door);

  FIELDS(panel, doorContainer, windows, door22ImageReplacement, door9ImageReplacement, fairyDustParticles,
         myRobotJukebox, buyDoorPopup, okPopup, doorOpeningSound, menuClick, starsHUD)
  ACTIONS(Show, CloseClicked, OpenDoor)

 private:
  void LoadDoorState();
  void ShowGift(int day);
  void OfferPurchaseOfPastDayForDoor(Ref<SceneObject> door);
  void BuyDoor(Ref<SceneObject> door);
  void UnlockAccessory(int day);
  void UnlockSongs(int day);
  Task<void> ActivateDoor(Ref<SceneObject> door);  // opens it, and gives the child what is behind it
  void ShowDoorOpenPopup(int day);
  std::string DoorOpenMessage(int day) const;
  void ShowMessage(const std::string& message, const std::string& picture);
};
