// The wizard's shop, which slides in from the right: hat, staffs, cauldron, and one potion at a time.
#pragma once

#include "engine/drawing/graphics/Group.h"
#include "engine/ui/ScrollView.h"
#include "rewards/wizard/Accessory.h"
#include "ui/dialogs/ChoiceModal.h"

class Emporium : public Component {
 public:
  static constexpr int usesPerPurchase = 10;

  Ref<WizardScene> wizardScene;
  Ref<Graphic> overlayImage;
  Ref<Image> potionPlaceholder;  // has one permanent child; a second one is the potion on offer
  Ref<ScrollView> emporiumScrollView;
  Ref<SceneObject> potionLockedOverlay, saleImage;
  Ref<ChoiceModal> buyAccessoryOverlay;
  bool emporiumIsOpen = false;

  void OpenEmporium();
  void CloseEmporium();

  static int RarityForRandomNumber(int draw);  // returns a potion's rarity for a random number from 0 to 100
  Ref<PotionView> GetPotionOnOffer();          // returns the stored offer, or else a new one
  Ref<PotionView> GetPotionToPurchase();       // returns the shelf's potion of a random kind
  Ref<PotionView> GetRandomPotionFromRarity(int rarity);
  void AddPotionToEmporium(const PotionView& kind);  // offers a copy of this potion
  static bool IsPotionOnSale();                      // true until the first potion purchase of the day

  // Makes the lock show the price, and offer the item when it's tapped.
  void SetUpLockedOverlay(Ref<Accessory> accessory);
  void OpenUnlockAccessoryPopup(Ref<Accessory> accessory);
  void BuyAccessory(Ref<Accessory> accessory);

  FIELDS(overlayImage, potionPlaceholder, emporiumScrollView, potionLockedOverlay, saleImage, buyAccessoryOverlay)
  ACTIONS(OpenEmporium, CloseEmporium)

 private:
  void RestockPotion();
  static int PriceOf(const Accessory& accessory);
  void RecordPotionPurchase(PotionView& potion);
  Tween SlideTo(float x, float overlayOpacity);
};
