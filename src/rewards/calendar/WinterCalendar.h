// The calendar of 24 doors. Today's door opens for nothing, a missed one for stars.
//
//   <use template="rewards/WinterCalendar" name="winterCalendar" starsHUD="starsHUD" myRobotJukebox="jukebox"/>
//   WinterCalendar::RemoveWinterContentFromJsonIfRequired();   // first of all in the scene's set-up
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
  using Gifts = std::map<int, std::vector<std::string>>;  // by door
  static constexpr int doorPrice = 50;

  Event<std::string> onAccessoryGiven;  // maths: it is stored already
  Event<> onAllDoorsOpened;             // english: Santa takes over from the plane

  Ref<View> panel;
  Ref<SceneObject> doorContainer, windows;  // 24 children each, in the order of the days
  Ref<SceneObject> door22ImageReplacement, door9ImageReplacement, fairyDustParticles;
  Optional<MyRobotJukebox> myRobotJukebox;
  Ref<ChoiceModal> buyDoorPopup, okPopup;
  Ref<AudioSource> doorOpeningSound, menuClick;
  Optional<TargetGauge> starsHUD;

  static Gifts Accessories();
  static Gifts JukeboxSongs();  // of this product
  static std::string TypeOfPet();
  static void RemoveWinterContentFromJsonIfRequired();  // once for each winter, from 31 March on

  void Show();
  void Hide();
  void CloseClicked() { Hide(); }  // in the layout, "Hide" is the panel's own
  void OpenDoor(Ref<SceneObject> door);

  FIELDS(panel, doorContainer, windows, door22ImageReplacement, door9ImageReplacement, fairyDustParticles,
         myRobotJukebox, buyDoorPopup, okPopup, doorOpeningSound, menuClick, starsHUD)
  ACTIONS(Show, CloseClicked, OpenDoor)

 private:
  void LoadDoorState();
  void ShowGift(int day);
  void OfferPurchaseOfPastDayForDoor(Ref<SceneObject> door);
  void UnlockAccessory(int day);
  Task<void> ActivateDoor(Ref<SceneObject> door);
  void ShowDoorOpenPopup(int day);
  void Say(const std::string& message, const std::string& picture);
};
