// The reward world of the spelling app: a wizard to dress, a shelf of potions, and a cauldron to mix them in. Every
// change is stored straight away, in the "spell" section of the child's document.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Layouts.h"
#include "engine/values/Random.h"
#include "rewards/HoldableFlag.h"
#include "rewards/TargetGauge.h"
#include "rewards/wizard/Accessory.h"
#include "rewards/wizard/Emporium.h"
#include "rewards/wizard/Scrolls.h"
#include "rewards/wizard/WizardEffects.h"
#include "rewards/wizard/WizardView.h"

class WizardScene : public Component {
 public:
  Ref<Emporium> emporium;
  Ref<ChoiceModal> firstLoadPopup;
  Ref<MixPotionScroll> mixPotionPopup;
  Ref<PotionInfoScroll> potionInfoScroll;
  Ref<SceneObject> foreground, popupMessage, emporiumSign, newPotionPosition;
  Ref<ScrollView> potionsScrollView;
  Ref<Accessory> broom, cauldron, longStaff, magicStaff, wizardHat;
  Ref<SceneObject> cauldronShadow, insideCauldron, cauldronParticlePosition;
  Ref<Image> cauldronBack, cauldronFront;
  Ref<SceneObject> wizardPositionInScene, wizardPositionOutOfScene, wizardShadow;
  Ref<TargetGauge> starsHUD;
  Ref<WizardAudioManager> audioManager;
  Ref<ParticleManager> particleManager;
  Template wizardTemplate, potionTemplate, shelfTemplate;

  std::vector<Ref<PotionView>> potions;  // one of each kind
  std::vector<Ref<WizardView>> wizards;
  Ref<WizardView> currentWizardView;
  Ref<PotionView> alreadyMixingPotion;  // in the cauldron, waiting for a second potion
  HoldableFlag interactable;            // held by moves, transformations and the potion's scroll
  HoldableFlag cauldronInteractable;    // held by the effect of a mix
  RandomGenerator rand;

  // Changes one member of a stored object such as "potionsOwned". The other members stay, even unknown ones.
  static void Store(const char* property, const std::string& name, const Json& value);
  static Json Stored(const char* property);
  static Tween ScrollIntoView(ScrollView& view, SceneObject& child);

  Ref<Accessory> StaffNamed(const std::string& name) const;
  Ref<PotionView> ShelfPotion(const std::string& key) const;  // null if the key is unknown
  void OpenPopupMessage(const std::string& message);
  void OpenShop();
  void Exit();

  // --- The cauldron (Mixing.cpp)
  void OnCauldronPlaced();
  void OnCauldronPickedUp();
  void SetCauldronCollidersEnabled(bool solid);
  void MixPotions(Ref<PotionView> newPotionToMix);

  void Start() override;

  FIELDS(emporium, firstLoadPopup, mixPotionPopup, potionInfoScroll, foreground, popupMessage, emporiumSign,
         newPotionPosition, potionsScrollView, broom, cauldron, longStaff, magicStaff, wizardHat, cauldronShadow,
         insideCauldron, cauldronParticlePosition, cauldronBack, cauldronFront, wizardPositionInScene,
         wizardPositionOutOfScene, wizardShadow, starsHUD, audioManager, particleManager, wizardTemplate,
         potionTemplate, shelfTemplate)
  ACTIONS(OpenShop, Exit)

 private:
  int64_t openedAt = 0;
  bool isTransforming = false;
  Ref<SceneObject> bubblingEffect;
  Routine popupRoutine;
  Tween signPulse;

  void SetupScene();
  void SetUpAccessories();
  void SetUpWizards();
  void SetUpShelf();
  void AddToShelf(const Potion& kind, const Ref<SceneObject>& board, const Ref<SceneObject>& position);
  void LogInvalidPotions() const;
  void ShowFirstVisitGreeting();
  Routine SlideMessageInAndOut();

  bool CanMakeNewPotion(const Potion& first, const Potion& second) const;
  void CombinePotions(const Ref<PotionView>& first, const Ref<PotionView>& second);
  void PlayBubbleEffect();
  Task<void> TransformWizard(Ref<PotionView> potion);
  Routine SuccessfulPotionMix(Potion potionOne, Potion potionTwo);
  Routine PlayUnsuccessfulPotionEffect();
  Routine PlaySuccessfulPotionEffect();
};
