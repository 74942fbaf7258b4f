// One thing of the pet's room. It rests in a list, is carried by a finger, sits on its anchor or lies loose, and the
// child's document follows each change.
#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/physics/Collider.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "engine/widgets/Button.h"
#include "rewards/pets/Pet.h"
#include "rewards/pets/things/Thrown.h"

class PetScene;

class PetAccessoryView : public Component,
                         public HandlesPointerDown,
                         public HandlesPointerUp,
                         public HandlesBeginDrag,
                         public HandlesDrag,
                         public HandlesEndDrag {
 public:
  static constexpr float maxSpeed = 1000;  // the longest last step that counts for a throw
  static constexpr float snapDistance = 50;

  Ref<PetScene> petScene;
  Ref<ScrollView> listScrollView;
  Ref<SceneObject> positionInList, positionInScene;  // its slot; its anchor, if it has one
  PetAccessory data;
  Ref<Image> layerOne, layerTwo, placeholder;  // only robot parts show the second layer
  Ref<Collider> layerOnePolygonCollider, layerTwoPolygonCollider;
  Ref<SceneObject> lockedOverlay;
  Ref<Button> lockedOverlayButton;
  Ref<Image> priceLabel;
  Ref<Text> priceLabelText;
  Ref<RigidBody> rigidBody2D;
  float scrollViewScale = 1;
  bool inList = true, inPosition = false;  // neither: carried or loose

  // --- Look and finger (PetAccessoryView.cpp)
  void SetUp(Vec2 size);  // once the fields above are filled
  void SetLocked(bool locked);
  void LockPressed();
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  // --- From place to place (AccessoryMoves.cpp)
  void InitialiseInPosition();
  void InitialiseInList();
  virtual Task<void> MoveAccessoryIntoPosition();
  Task<void> MoveAccessoryIntoList(bool instant);
  void DropAccessory(bool setVelocity);
  void MoveAccessoryIntoForeground();

  void AddAccessoryIsOnScreen();
  void RemoveAccessoryIsOnScreen();
  void AddAccessoryIsDroppedOnScreen();
  void RemoveAccessoryIsDroppedOnScreen();

  FIELDS(layerOne, layerTwo, layerOnePolygonCollider, layerTwoPolygonCollider, lockedOverlay, lockedOverlayButton,
         priceLabel, priceLabelText, rigidBody2D)
  ACTIONS(LockPressed)

 protected:
  virtual void OnWorn(bool worn) {}  // it has reached its anchor, or leaves it
  // Three turns. True when it was the fifth in quick succession, and the thing flies off instead.
  bool SpinOrFlyOff();
  int numberOfSpins = 0;

 private:
  bool dragStarted = false, hasLeftList = false;  // of the present drag
  Vec2 dragOffset;
  Pets::Swing swing;
  double timeOfLastSpin = 0, timeOfLastCollision = -1;
  int moves = 0;  // a later move takes over from one that is still on its way
  Ref<AudioSource> CurrentAccessoryAudio;

  bool IsCleaner() const { return data.name == "SoapAndSponge" || data.name == "PolishAndCloth"; }
  bool HangsOnTree() const { return data.position.contains("XmasTree"); }
  bool IsOnScreen(const std::string& name) const;
  Ref<PetAccessoryView> Child() const;  // the candle of a holder, while it is in it
  void Lift(const PointerEvent& event);
  void ShouldPartDetach();
  void DropTreeAccessories();
  void Scrub();
  void Release();
  void PlayPlacingSound();
  void OnContactStart();
  void KeepBelowCeiling(const Contact& contact);
  void KeepInRoom();

  void Leave(BodyKind kind, bool collides);
  void SetTouchable(bool on);
  Task<bool> GlideTo(Vec2 place, float angle, float scale);  // false: another move has taken over
  Vec2 PlaceOnAnchor() const;
  void SendOccupantToList();
  void SitOnAnchor();
  void Arrive();
  void AskToFillMachine();
  Ref<SceneObject> NearestLimb() const;
  Task<void> OilLimb(Ref<SceneObject> limb);
  void UseUp();
};
