#include "rewards/wizard/WizardView.h"

#include <algorithm>
#include <map>

#include "engine/assets/Catalogue.h"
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

void WizardView::UpdateWizardSprite(const std::string& whichAccessories) {
  if (whichAccessories != "Both" && whichAccessories != "Hat" && whichAccessories != "Staff" &&
      whichAccessories != "None")
    return;
  wizardImage->SetPicture(data.Sprite(whichAccessories));
  eyelids->SetPicture(data.Sprite("Blink"));
}

Routine WizardView::Live() {
  for (float lean = 1.2f;; lean = -lean) {
    eyelids->object->SetActive(false);
    co_await Tweens::RotateTo(*wizardImage->object, lean, 2.6f).With(Ease::InOutSine);
    eyelids->object->SetActive(bool(eyelids->GetPicture()));
    co_await Seconds(0.14);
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
  UpdateWizardSprite(
      Wizard::Dress(wizardScene->wizardHat->IsPlaced(), wizardScene->StaffNamed(data.staff)->IsPlaced()));
}

// A staff that this wizard can't hold goes back to the shop.
void WizardView::TransferHatAndStaff() {
  wizardScene->wizardHat->positionInScene = hat;
  if (!wizardScene->wizardHat->inEmporium) wizardScene->wizardHat->PutInScene();
  for (const Ref<Accessory>& thing : {wizardScene->broom, wizardScene->magicStaff, wizardScene->longStaff}) {
    thing->positionInScene = staff;
    if (thing->inEmporium) continue;
    if (CanHaveStaff() && thing == wizardScene->StaffNamed(data.staff)) thing->PutInScene();
    else thing->PutInEmporium();
  }
  Dress();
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
  using State = CurrentStateManager;
  if (oldWizard == this) co_return wizardScene->OpenPopupMessage(Terms::wizardAlreadyTransformed());
  const auto hold = wizardScene->interactable.Hold();

  // Store the change now, because the potion is already used up, and the child may leave before the animation ends.
  auto known = State::GetJsonPropertyList<std::string>("wizardsTransformedInto", "spell");
  if (std::ranges::count(known, data.key) == 0) known.push_back(data.key);
  State::SetJsonProperty("wizardsTransformedInto", known, "spell");
  State::SetJsonProperty(StateKeys::currentWizard, data.key);
  UserManager::SaveStudentSoon();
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

void WizardView::PlayWizardParticleEffect() {
  struct Show {
    float seconds;
    Vec2 offset;
  };
  static const std::map<std::string, Show> shows = {{"C1", {1, {0, 10}}}, {"C2", {6, {0, 20}}}, {"C3", {8, {0, 20}}},
                                                    {"C4", {9, {}}},      {"C5", {6, {}}},      {"C6", {8, {5, 50}}},
                                                    {"C7", {6, {}}},      {"C8", {8, {}}},      {"C9", {6, {}}},
                                                    {"C10", {6, {}}},     {"C11", {6, {0, 5}}}, {"C12", {6, {0, 50}}}};
  const bool isKnown = shows.contains(data.key);
  const std::string key = isKnown ? data.key : "C1";
  const Show show = isKnown ? shows.at(key) : Show{1, {}};
  wizardScene->audioManager->transformations->Find(key)->Get<AudioSource>()->Play();
  ParticleManager& effects = *wizardScene->particleManager;
  effects.CreateParticleEffect(effects.transformations->Find(key), wizardScene->wizardShadow, show.seconds,
                               wizardScene->foreground, show.offset);
}
