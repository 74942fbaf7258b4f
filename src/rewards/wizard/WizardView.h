// A wizard's figure: the template "rewards/WizardView". It sways and blinks, also outside its room:
//
//   view->ShowWizardOf(friendsDocument["spell"]);
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"
#include "rewards/wizard/Wizard.h"

class WizardScene;

class WizardView : public Component {
 public:
  Ref<WizardScene> wizardScene;  // none outside the room
  Ref<Image> wizardImage, eyelids;
  Ref<SceneObject> hat, staff;  // where the two sit. The picture shows them; the things there are only for the finger
  Wizard data;

  void ShowWizardOf(const Json& spellSection);
  void UpdateWizardSprite(const std::string& whichAccessories);  // see Wizard::Dress

  // --- In the room
  bool CanHaveStaff() const { return bool(staff); }
  bool StaffInEmporium() const;
  void Dress();  // by what is out of the shop
  void InitialiseWizard();
  Task<void> ChangeWizard(Ref<WizardView> oldWizard);
  void PlayWizardParticleEffect();
  void Giggle();

  void OnEnable() override { Live(); }

  FIELDS(wizardImage, eyelids, hat, staff)
  ACTIONS(Giggle)

 private:
  Routine Live();
  void TakeOverHatAndStaff();
  void StepIntoRoom();
};
