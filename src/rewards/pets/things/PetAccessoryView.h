// An item in the pet's room. It's either in a list, dragged by a finger, on its anchor, or loose. Every change is
// stored in the child's document.
#pragma once

#include <optional>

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
  static constexpr float maxSpeed = 1000;  // despite its name, the longest final finger movement that affects a throw
  static constexpr float snapDistance = 50;

  Ref<PetScene> petScene;
  Ref<ScrollView> listScrollView;
  Ref<SceneObject> positionInList, positionInScene;  // its slot in the list, and its anchor if it has one
  PetAccessory data;
  Ref<Image> layerOne, layerTwo, placeholder;  // only robot parts show the second layer
  Ref<Collider> layerOnePolygonCollider, layerTwoPolygonCollider;
  Ref<SceneObject> lockedOverlay;
  Ref<Button> lockedOverlayButton;
  Ref<Image> priceLabel;
  Ref<Text> priceLabelText;
  Ref<RigidBody> rigidBody2D;
  float scrollViewScale = 1;
  bool inList = true, inPosition = false;  // if both are false, it's loose or being dragged
  std::optional<int> paintIndex;           // of a robot part that has been painted

  // --- Look and touches (PetAccessoryView.cpp)
  void SetUp(Vec2 size);  // call this after setting the fields above
  void SetLocked(bool locked);
  void LockPressed();
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  // --- Moving (AccessoryMoves.cpp)
  void InitialiseInPosition();
  void InitialiseInList();
  virtual Task<void> MoveAccessoryIntoPosition();
  Task<void> MoveAccessoryIntoList(bool instant);
  void DropAccessory(bool setVelocity);
  void MoveAccessoryIntoForeground();

  // The first two store in the child's document whether the item is on its anchor, the others whether it lies around.
  void AddAccessoryIsOnScreen();
  void RemoveAccessoryIsOnScreen();
  void AddAccessoryIsDroppedOnScreen();
  void RemoveAccessoryIsDroppedOnScreen();

  FIELDS(layerOne, layerTwo, layerOnePolygonCollider, layerTwoPolygonCollider, lockedOverlay, lockedOverlayButton,
         priceLabel, priceLabelText, rigidBody2D)
  ACTIONS(LockPressed)

 protected:
  virtual void OnWornChanged(bool worn) {}  // called when it reaches or leaves its anchor
  // Spins the item three times. But if the child has already spun it four times, the last time less than half a second
  // ago, lets it fly off and returns true.
  bool SpinOrFlyOff();
  int numberOfSpins = 0;

 private:
  bool dragStarted = false, hasLeftList = false;  // in the current drag
  Vec2 dragOffset;
  Pets::VelocityTracker velocityTracker;
  double timeOfLastSpin = 0, timeOfLastCollision = -1;
  int moves = 0;  // counts moves, so that a new one can replace one that is still running
  Ref<AudioSource> CurrentAccessoryAudio;

  void SetUpPriceLabel();
  void SetUpPhysics();
  bool IsCleaner() const { return data.name == "SoapAndSponge" || data.name == "PolishAndCloth"; }
  bool HangsOnTree() const { return data.position.contains("XmasTree"); }
  bool IsAnchorOccupied(const std::string& name) const;
  Ref<PetAccessoryView> Child() const;  // returns the item on this one, such as the candle in this holder, or null
  void PickUp(const PointerEvent& event);
  void DetachOthers(bool wasInPosition);
  void ShouldPartDetach();  // drops what can't stay on without this part
  void DropTreeAccessories();
  void Spin();
  void FlyOff();
  void PlayCleaningEffect();
  void FinishCleaning();
  void StopCleaningEffect();
  void PutBackUnused();
  void PopPartyPopper();
  bool IsAtList() const;
  bool IsAtAnchor() const;
  void Release();
  void DropOrPutAway(bool setVelocity);
  void PlayPlacingSound();
  void OnContactStart();
  void PlayPartSound();
  void PlayCollisionSound();
  void KeepBelowCeiling(const Contact& contact);

  void BeginMove(BodyKind kind, bool collides);
  void SetTouchable(bool on);
  Task<bool> GlideTo(Vec2 place, float angle, float scale);  // returns false if another move has taken over
  Vec2 PositionOnAnchor() const;
  void SendOccupantToList();
  void ForgetStoredRivals();
  void AttachToAnchor();
  void OnArrivedAtAnchor();
  void UseChild();
  void UpdateWornPositions();
  void AskToFillBubbleMachine();
  Ref<SceneObject> NearestLimb() const;
  Task<void> UseUp(Ref<SceneObject> limbToOil);
  Task<void> OilLimb(Ref<SceneObject> limb);
  Task<bool> FlyToList();  // returns false if another move has taken over
  void StorePlaces();
  void Consume();
  void SwallowAndAnswer();
};
