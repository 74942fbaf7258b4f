// The items that the child can drag in the wizard's room: hat, staffs, cauldron and potions.
#pragma once

#include <string>

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/physics/RigidBody.h"
#include "engine/tasks/Task.h"
#include "engine/tweens/Tween.h"
#include "rewards/wizard/Wizard.h"

class WizardScene;

// The object's name is also its key in the child's document, except for potions.
class Accessory : public Component, public HandlesBeginDrag, public HandlesDrag, public HandlesEndDrag {
 public:
  Ref<WizardScene> wizardScene;
  OptionalRef<SceneObject> positionInEmporium, positionInScene;
  OptionalRef<SceneObject> lockedOverlay;  // shown until the item has been bought
  int accessoryPrice = 0;
  std::string accessoryType;  // "Hat", "Staff", "Cauldron" or "Potion"
  bool inEmporium = true, isBeingDragged = false;

  bool IsLocked() const { return inEmporium && lockedOverlay && lockedOverlay->ActiveSelf(); }
  bool IsPlaced() const { return !inEmporium && !isBeingDragged; }
  void Unlock();
  std::string CannotHoldMessage() const;  // returns a message if the current wizard can't hold this staff, or else ""
  // These move the item without an animation, and store the change.
  void PutInScene();
  void PutInEmporium();

  void Start() override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override { Release(/*isInterrupted=*/event.isCancelled); }

  FIELDS(positionInEmporium, positionInScene, lockedOverlay, accessoryPrice, accessoryType)

 protected:
  virtual void PickUp();
  // `isInterrupted` means that the child hasn't let go: the app has lost the focus, or the device has cancelled the
  // touch.
  virtual void OnDropped(bool isInterrupted) { MoveToDesiredLocation(); }
  void AttachTo(SceneObject& place);

 private:
  Vec2 dragOffset;
  bool isHeld = false;  // by the finger; isBeingDragged stays true until it has settled

  bool IsCauldron() const { return accessoryType == "Cauldron"; }
  bool IsAtShop() const;
  void SetOpacity(float opacity);
  Task<void> Release(bool isInterrupted);
  void MoveAccessoryIntoForeground();
  void MoveToDesiredLocation();
  Task<void> MoveAccessoryIntoEmporium();
  Task<void> MoveAccessoryIntoPosition();
  Tween FlyTo(const SceneObject& place);
};

// The shelf has one potion of each kind. The shop and the cauldron make copies. All potions of a kind share one count.
class PotionView : public Accessory, public HandlesPointerClick {
 public:
  Ref<SceneObject> shelfParent, potionPosition;  // the shelf's board for this potion, and the position on it
  Potion data;
  bool inShelf = true;  // or still where it was copied to, in the shop or above the cauldron; false once it's picked up

  int Uses() const;
  void AddUses(int change);
  void UpdateVisibility();
  Ref<PotionView> CopyTo(SceneObject& place) const;

  void TakeToShelf();  // from the shop
  Task<void> MovePotionIntoShelf();
  void DropPotion();
  void ResetPotion();  // puts it on the shelf without an animation
  void OnContactStart(const Contact& contact);

  void Start() override;
  void OnPointerClick(const PointerEvent& event) override;

 protected:
  void PickUp() override;
  void OnDropped(bool isInterrupted) override;

 private:
  Ref<AudioSource> currentGlassChinkPlaying;

  void SetFalling(bool falls);
  void MoveIntoRoom();
  void AimAtCauldron();
  void PlayGlassChink();
  void ReplacePotion();
};
