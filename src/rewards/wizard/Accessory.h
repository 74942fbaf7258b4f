// What the child drags about in the wizard's room: hat, staffs, cauldron, and potions.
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

// Its object's name is the one that the child's document knows it by.
class Accessory : public Component, public HandlesBeginDrag, public HandlesDrag, public HandlesEndDrag {
 public:
  Ref<WizardScene> wizardScene;
  Optional<SceneObject> positionInEmporium, positionInScene;
  Optional<SceneObject> lockedOverlay;  // shown until it is bought
  int accessoryPrice = 0;
  std::string accessoryType;  // "Hat", "Staff", "Cauldron" or "Potion"
  bool inEmporium = true, isBeingDragged = false;

  bool IsLocked() const { return inEmporium && lockedOverlay && lockedOverlay->ActiveSelf(); }
  bool IsPlaced() const { return !inEmporium && !isBeingDragged; }
  void Unlock();
  std::string WhoElseHoldsIt() const;  // told of a staff that the present wizard can't hold; else empty
  // At once, and stored.
  void PutInScene();
  void PutInEmporium();

  void Start() override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent&) override { LetGo(false); }

  FIELDS(positionInEmporium, positionInScene, lockedOverlay, accessoryPrice, accessoryType)

 protected:
  virtual void Lift();
  virtual void Settle(bool lostFocus) { MoveToDesiredLocation(); }
  void SitIn(SceneObject& place);

 private:
  Vec2 dragOffset;
  bool isHeld = false;  // by the finger; it counts as dragged until it has settled

  bool IsCauldron() const { return accessoryType == "Cauldron"; }
  void SetOpacity(float opacity);
  Task<void> LetGo(bool lostFocus);
  void MoveAccessoryIntoForeground();
  void MoveToDesiredLocation();
  Task<void> MoveAccessoryIntoEmporium();
  Task<void> MoveAccessoryIntoPosition();
  Tween FlyTo(const SceneObject& place);
};

// One for each kind stands on the shelf; the shop and the cauldron make copies. All of a kind share one count.
class PotionView : public Accessory, public HandlesPointerClick {
 public:
  Ref<SceneObject> shelfParent, potionPosition;  // its row of the shelf, and its place there
  Potion data;
  bool inShelf = true;

  int Uses() const;
  void AddUses(int more);
  void ShowIfOwned();
  Ref<PotionView> CopyTo(SceneObject& place) const;

  void TakeToShelf();  // out of the shop
  Task<void> MovePotionIntoShelf();
  void DropPotion();
  void ResetPotion();  // onto the shelf, at once
  void Touched(const Contact& contact);

  void Start() override;
  void OnPointerClick(const PointerEvent& event) override;

 protected:
  void Lift() override;
  void Settle(bool lostFocus) override;

 private:
  Ref<AudioSource> currentGlassChinkPlaying;

  void SetFalling(bool falls);
  void ReplacePotion();
};
