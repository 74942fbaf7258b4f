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

// Called when a potion falls into the cauldron. A Transformium works by itself, and other potions in pairs.
void WizardScene::MixPotions(Ref<PotionView> newPotionToMix) {
  newPotionToMix->ResetPotion();  // it goes back to the shelf in any case
  const bool isUsedUp = newPotionToMix->Uses() == 0 && !BuildSettings::Instance->enableAllPotions;
  if (isUsedUp) return;  // while this potion was falling, the child has used the last one of its kind

  if (newPotionToMix->data.family == Potion::transformium) {
    if (!isTransforming) TransformWizard(newPotionToMix);
    return;
  }
  if (!alreadyMixingPotion) {
    alreadyMixingPotion = newPotionToMix;
    return newPotionToMix->UpdateVisibility();
  }

  const Ref<PotionView> waitingPotion = std::exchange(alreadyMixingPotion, nullptr);
  CombinePotions(waitingPotion, newPotionToMix);
}

bool WizardScene::CanMakeNewPotion(const Potion& first, const Potion& second) const {
  const bool belongTogether = first.combinesToMake == second.combinesToMake && first.key != second.key;
  return belongTogether && ShelfPotion(first.combinesToMake);
}

// Two potions that belong together make a new one. Otherwise, two of the same family only bubble, and two of different
// families make smoke, sparks or the like.
void WizardScene::CombinePotions(const Ref<PotionView>& first, const Ref<PotionView>& second) {
  for (const Ref<PotionView>& potion : {first, second}) {
    if (!BuildSettings::Instance->enableAllPotions) potion->AddUses(-1);
    potion->UpdateVisibility();
  }

  const Potion& firstKind = first->data;
  const Potion& secondKind = second->data;
  const bool isSameFamily = firstKind.family == secondKind.family;
  if (CanMakeNewPotion(firstKind, secondKind)) SuccessfulPotionMix(firstKind, secondKind);
  else if (isSameFamily) PlayUnsuccessfulPotionEffect();
  else PlaySuccessfulPotionEffect();
}

// Uses up the potion, like any other, even if the child's wizard already is the one that it brings.
Task<void> WizardScene::TransformWizard(Ref<PotionView> potion) {
  ScopedFlag busy(this, isTransforming);
  PlayBubbleEffect();
  potion->AddUses(-1);
  potion->UpdateVisibility();
  // Another bottle of this kind may still float above the cauldron. Both share one count, so it may be used up, too.
  for (const Ref<PotionView>& floating : newPotionPosition->GetAllInSubtree<PotionView>()) floating->UpdateVisibility();

  Ref<WizardView> nextWizard;
  for (const Ref<WizardView>& wizard : wizards)
    if (wizard->data.key == potion->data.key) nextWizard = wizard;
  co_await nextWizard->ChangeWizard(currentWizardView);
}

Routine WizardScene::SuccessfulPotionMix(Potion potionOne, Potion potionTwo) {
  const auto hold = cauldronInteractable.Hold();
  const Ref<PotionView> newPotion = ShelfPotion(potionOne.combinesToMake)->CopyTo(*newPotionPosition);
  const Potion newKind = newPotion->data;
  newPotion->AddUses(1);
  PlayBubbleEffect();
  audioManager->newPotionCreated->Play();
  particleManager->CreateParticleEffect(particleManager->newPotionEffect, newPotionPosition, 5);

  const Ref<Image> picture = newPotion->object->Get<Image>();
  picture->SetOpacity(0);
  picture->catchesTouches = false;  // until it's fully visible
  newPotion->object->SetScale(0);
  Tweens::FadeTo(*picture, 1, 5);
  co_await Tweens::ScaleTo(*newPotion->object, 2, 5);
  picture->catchesTouches = true;

  audioManager->mixingSuccess->Play();
  const std::string message = Format(Terms::wizardMixPotions(), potionOne.name, potionTwo.name, newKind.name);
  mixPotionPopup->OpenPopup(Assets::LoadPicture(potionOne.artwork), Assets::LoadPicture(potionTwo.artwork),
                            Assets::LoadPicture(newKind.artwork), message);
}

Routine WizardScene::PlayUnsuccessfulPotionEffect() {
  const auto hold = cauldronInteractable.Hold();
  PlayBubbleEffect();
  co_await Seconds(2);

  const int messageNumber = rand.Whole(1, 14);
  OpenPopupMessage(ILocalizationManager::GetTranslation("wizardSameFamilyMix" + std::to_string(messageNumber)));
  co_await Seconds(6);
}

// The effects, their sounds and their messages are in the same order.
Routine WizardScene::PlaySuccessfulPotionEffect() {
  const auto hold = cauldronInteractable.Hold();
  const auto& effects = particleManager->successfulEffects;
  const size_t index = size_t(rand.Whole(0, int(effects.size())));
  particleManager->CreateParticleEffect(effects[index], cauldronParticlePosition, 8);
  audioManager->potionEffects.at(index)->Play();
  co_await Seconds(5);

  OpenPopupMessage(ILocalizationManager::GetTranslation("wizardPotionEffect" + std::to_string(index + 1)));
  co_await Seconds(3);
}
