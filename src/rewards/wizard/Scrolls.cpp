#include "rewards/wizard/Scrolls.h"

#include "engine/assets/Catalogue.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "rewards/wizard/WizardScene.h"

COMPONENT(MixPotionScroll)
COMPONENT(PotionInfoScroll)

void MixPotionScroll::OpenPopup(const Picture& one, const Picture& two, const Picture& three,
                                const std::string& message) {
  potionOneImage->SetPicture(one);
  potionTwoImage->SetPicture(two);
  potionThreeImage->SetPicture(three);
  mixPotionMessage->SetText(message);
  object->Get<View>()->Show();
}

void PotionInfoScroll::Describe(const Potion& potion, int uses, const std::optional<Wizard>& wizard) {
  potionImage->SetPicture(Assets::LoadPicture(potion.artwork));
  potionNameText->SetText(potion.name);
  potionRarityText->SetText(Format(Terms::wizardPotionRarity(), potion.GetRarityName()));
  potionTypeText->SetText(Format(Terms::wizardPotionType(), potion.GetFamilyName()));
  potionUsesText->SetText(Format(Terms::wizardPotionUses(), uses));
  potionDescriptionText->SetText(ILocalizationManager::GetTranslation(potion.description));
  potionTransformiumText->object->SetActive(bool(wizard));
  if (wizard) potionTransformiumText->SetText(Format(Terms::wizardTransform(), potion.name, wizard->name));
}

Task<void> PotionInfoScroll::OpenPopup(Potion potion, int uses, std::optional<Wizard> wizard) {
  const auto hold = wizardScene->interactable.Hold();
  Describe(potion, uses, wizard);

  const Vec2 unrolledSize = scrollImageMiddle->Child(0)->Size();
  const Vec2 rolledUpSize(unrolledSize.x, 0);
  scrollImageMiddle->SetSize(rolledUpSize);
  group->SetOpacity(0);
  object->SetActive(true);
  co_await Tweens::FadeTo(*group, 1, 1);
  wizardScene->audioManager->openScroll->Play();
  co_await Tweens::SizeTo(*scrollImageMiddle, unrolledSize, 0.5f);

  isOpen = true;  // earlier taps are ignored, because children often tap twice
  co_await Until([this] { return !isOpen; });

  wizardScene->audioManager->closeScroll->Play();
  co_await Tweens::SizeTo(*scrollImageMiddle, rolledUpSize, 0.5f);
  co_await Tweens::FadeTo(*group, 0, 1);
  object->SetActive(false);
}
