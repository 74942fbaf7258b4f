// A wizard's figure, from the template "rewards/WizardView". It sways and blinks, and also works outside its room:
//
//   view->ShowWizardOf(friendsDocument["spell"]);
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"
#include "rewards/wizard/Wizard.h"

class Accessory;
class WizardScene;

class WizardView : public Component {
 public:
  Ref<WizardScene> wizardScene;  // null outside the room
  Ref<Image> wizardImage, eyelids;
  // The positions of the hat and the staff. The items there are transparent and only take touches, because the wizard's
  // own picture shows them.
  Ref<SceneObject> hat, staff;
  Wizard data;

  void ShowWizardOf(const Json& spellSection);
  void UpdateWizardSprite(bool hatOn, bool staffOn);

  // --- In the room
  bool CanHaveStaff() const { return bool(staff); }
  bool StaffInEmporium() const;
  void Dress();  // with the hat and the staff, if they're in place
  void InitialiseWizard();
  Task<void> ChangeWizard(Ref<WizardView> oldWizard);
  void PlayWizardParticleEffect();
  void Giggle();

  void OnEnable() override { Live(); }

  FIELDS(wizardImage, eyelids, hat, staff)
  ACTIONS(Giggle)

 private:
  Routine Live();
  void StoreTransformation();
  void TransferHatAndStaff();
  void TransferStaff(Accessory& thing);
  void StepIntoRoom();
};
