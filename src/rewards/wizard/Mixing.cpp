// Mixing potions in the cauldron.
#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "engine/physics/Collider.h"
#include "engine/tasks/ScopedFlag.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "rewards/wizard/WizardScene.h"

void WizardScene::OnCauldronPlaced() {
  cauldronShadow->SetActive(true);
  bubblingEffect = ParticleManager::Copy(*particleManager->bubblingCauldron, *cauldronParticlePosition);
}

void WizardScene::OnCauldronPickedUp() {
  Destroy(bubblingEffect);
  cauldronShadow->SetActive(false);
  SetCauldronCollidersEnabled(false);
  for (const Ref<SceneObject>& potion : insideCauldron->Children()) potion->SetParent(foreground.Get());
}

void WizardScene::SetCauldronCollidersEnabled(bool solid) {
  insideCauldron->Get<Collider>()->SetEnabled(solid);
  cauldronFront->object->Get<Collider>()->SetEnabled(solid);
}

void WizardScene::PlayBubbleEffect() {
  particleManager->CreateParticleEffect(particleManager->bubbling, cauldronParticlePosition, 8);
}

void WizardScene::MixPotions(Ref<PotionView> newPotionToMix) {
  const bool potionsAreFree = BuildSettings::Instance->enableAllPotions;
  newPotionToMix->ResetPotion();
  if (newPotionToMix->Uses() == 0 && !potionsAreFree) return;  // the child has used up this kind in the meantime
  if (newPotionToMix->data.family == Potion::transformium) {
    if (!isTransforming) TransformWizard(newPotionToMix);
    return;
  }
  if (!alreadyMixingPotion) {
    alreadyMixingPotion = newPotionToMix;
    return newPotionToMix->UpdateVisibility();
  }

  const Ref<PotionView> waiting = std::exchange(alreadyMixingPotion, nullptr);
  for (const Ref<PotionView>& potion : {waiting, newPotionToMix}) {
    if (!potionsAreFree) potion->AddUses(-1);
    potion->UpdateVisibility();
  }
  const Potion &one = waiting->data, &two = newPotionToMix->data;
  const bool match = one.combinesToMake == two.combinesToMake && one.key != two.key && ShelfPotion(one.combinesToMake);
  if (match) SuccessfulPotionMix(one, two);
  else if (one.family == two.family) PlayUnsuccessfulPotionEffect();
  else PlaySuccessfulPotionEffect();
}

Task<void> WizardScene::TransformWizard(Ref<PotionView> potion) {
  ScopedFlag busy(this, isTransforming);
  PlayBubbleEffect();
  potion->AddUses(-1);
  potion->UpdateVisibility();
  Ref<WizardView> next;
  for (const Ref<WizardView>& wizard : wizards)
    if (wizard->data.key == potion->data.key) next = wizard;
  co_await next->ChangeWizard(currentWizardView);
}

Routine WizardScene::SuccessfulPotionMix(Potion potionOne, Potion potionTwo) {
  const auto hold = cauldronInteractable.Hold();
  const Ref<PotionView> copy = ShelfPotion(potionOne.combinesToMake)->CopyTo(*newPotionPosition);
  const Potion made = copy->data;
  copy->AddUses(1);
  PlayBubbleEffect();
  audioManager->newPotionCreated->Play();
  particleManager->CreateParticleEffect(particleManager->newPotionEffect, newPotionPosition, 5);

  const Ref<Image> picture = copy->object->Get<Image>();
  picture->SetOpacity(0);
  picture->catchesTouches = false;  // until it's fully visible
  copy->object->SetScale(0);
  Tweens::FadeTo(*picture, 1, 5);
  co_await Tweens::ScaleTo(*copy->object, 2, 5);
  picture->catchesTouches = true;

  audioManager->mixingSuccess->Play();
  mixPotionPopup->OpenPopup(Assets::LoadPicture(potionOne.artwork), Assets::LoadPicture(potionTwo.artwork),
                            Assets::LoadPicture(made.artwork),
                            Format(Terms::wizardMixPotions(), potionOne.name, potionTwo.name, made.name));
}

Routine WizardScene::PlayUnsuccessfulPotionEffect() {
  const auto hold = cauldronInteractable.Hold();
  PlayBubbleEffect();
  co_await Seconds(2);
  OpenPopupMessage(ILocalizationManager::GetTranslation("wizardSameFamilyMix" + std::to_string(rand.Whole(1, 14))));
  co_await Seconds(6);
}

Routine WizardScene::PlaySuccessfulPotionEffect() {
  const auto hold = cauldronInteractable.Hold();
  const size_t effect = size_t(rand.Whole(0, int(particleManager->successfulEffects.size())));
  particleManager->CreateParticleEffect(particleManager->successfulEffects[effect], cauldronParticlePosition, 8);
  audioManager->potionEffects.at(effect)->Play();
  co_await Seconds(5);
  OpenPopupMessage(ILocalizationManager::GetTranslation("wizardPotionEffect" + std::to_string(effect + 1)));
  co_await Seconds(3);
}
