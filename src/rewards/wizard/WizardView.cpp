#include "rewards/wizard/WizardView.h"

#include <algorithm>
#include <map>

#include "engine/tasks/Waits.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "rewards/wizard/WizardScene.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(WizardView)

// --- The figure

void WizardView::ShowWizardOf(const Json& spellSection) {
  data = Wizard::FromKey(spellSection.Get("currentWizard", "C1"));
  wizardImage->SetPicture(Wizard::PictureOf(spellSection));
  eyelids->SetPicture(data.Sprite("Blink"));
}

void WizardView::UpdateWizardSprite(bool hatOn, bool staffOn) {
  wizardImage->SetPicture(data.Sprite(Wizard::Dress(hatOn, staffOn)));
  eyelids->SetPicture(data.Sprite("Blink"));
}

// Sways from side to side, and blinks each time it changes direction.
Routine WizardView::Live() {
  float lean = 1.2f;
  while (true) {
    eyelids->object->SetActive(false);
    co_await Tweens::RotateTo(*wizardImage->object, lean, 2.6f).With(Ease::InOutSine);

    eyelids->object->SetActive(bool(eyelids->GetPicture()));
    co_await Seconds(0.14);
    lean = -lean;
  }
}

void WizardView::Giggle() {
  if (!wizardScene || !wizardScene->interactable || Tweens::IsTweening(*object)) return;
  wizardScene->audioManager->menuPop->Play();
  Tweens::PunchRotation(*object, 6, 0.7f, 6);
}

// --- In the room

bool WizardView::StaffInEmporium() const {
  return wizardScene->broom->inEmporium && wizardScene->magicStaff->inEmporium && wizardScene->longStaff->inEmporium;
}

void WizardView::Dress() {
  const bool hatOn = wizardScene->wizardHat->IsPlaced();
  const bool staffOn = wizardScene->StaffNamed(data.staff)->IsPlaced();
  UpdateWizardSprite(hatOn, staffOn);
}

// Gives this wizard the hat and the staff that are in the room.
void WizardView::TransferHatAndStaff() {
  const Ref<Accessory> wizardHat = wizardScene->wizardHat;
  wizardHat->positionInScene = hat;
  if (!wizardHat->inEmporium) wizardHat->PutInScene();

  for (const Ref<Accessory>& thing : {wizardScene->broom, wizardScene->magicStaff, wizardScene->longStaff})
    TransferStaff(*thing);
  Dress();
}

// A staff that this wizard can't hold goes back to the shop.
void WizardView::TransferStaff(Accessory& thing) {
  thing.positionInScene = staff;
  if (thing.inEmporium) return;
  const bool canHold = CanHaveStaff() && &thing == wizardScene->StaffNamed(data.staff).Get();
  if (canHold) thing.PutInScene();
  else thing.PutInEmporium();
}

void WizardView::StepIntoRoom() {
  object->SetParent(wizardScene->wizardPositionInScene.Get(), SceneObject::Keep::LocalTransform);
  object->SetPosition(wizardScene->wizardShadow->Position());
  object->SetActive(true);
}

void WizardView::InitialiseWizard() {
  wizardScene->currentWizardView = this;
  TransferHatAndStaff();
  StepIntoRoom();
}

Task<void> WizardView::ChangeWizard(Ref<WizardView> oldWizard) {
  if (oldWizard == this) co_return wizardScene->OpenPopupMessage(Terms::wizardAlreadyTransformed());
  const auto hold = wizardScene->interactable.Hold();

  // Store the change now, because the potion is already used up, and the child may leave before the animation ends.
  StoreTransformation();
  wizardScene->currentWizardView = this;
  TransferHatAndStaff();

  co_await Tweens::ScaleTo(*oldWizard->object, 0, 2);
  PlayWizardParticleEffect();
  oldWizard->object->SetActive(false);
  oldWizard->object->SetParent(wizardScene->wizardPositionOutOfScene.Get(), SceneObject::Keep::LocalTransform);
  object->SetScale(0);
  StepIntoRoom();
  co_await Tweens::ScaleTo(*object, 1, 3);
}

void WizardView::StoreTransformation() {
  using State = CurrentStateManager;
  auto knownWizards = State::GetJsonPropertyList<std::string>("wizardsTransformedInto", "spell");
  if (std::ranges::count(knownWizards, data.key) == 0) knownWizards.push_back(data.key);
  State::SetJsonProperty("wizardsTransformedInto", knownWizards, "spell");
  State::SetJsonProperty(StateKeys::currentWizard, data.key);
  UserManager::SaveStudentSoon();
}

void WizardView::PlayWizardParticleEffect() {
  struct Timing {
    float seconds;
    Vec2 offset;
  };
  static const std::map<std::string, Timing> timings = {
      {"C1", {1, {0, 10}}}, {"C2", {6, {0, 20}}}, {"C3", {8, {0, 20}}}, {"C4", {9, {}}},
      {"C5", {6, {}}},      {"C6", {8, {5, 50}}}, {"C7", {6, {}}},      {"C8", {8, {}}},
      {"C9", {6, {}}},      {"C10", {6, {}}},     {"C11", {6, {0, 5}}}, {"C12", {6, {0, 50}}}};
  const bool isKnown = timings.contains(data.key);
  const std::string key = isKnown ? data.key : "C1";
  const Timing timing = isKnown ? timings.at(key) : Timing{1, {}};

  wizardScene->audioManager->transformations->Find(key)->Get<AudioSource>()->Play();
  ParticleManager& effects = *wizardScene->particleManager;
  effects.CreateParticleEffect(effects.transformations->Find(key), wizardScene->wizardShadow, timing.seconds,
                               wizardScene->foreground, timing.offset);
}
