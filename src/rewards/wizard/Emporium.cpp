#include "rewards/wizard/Emporium.h"

#include "engine/assets/Catalogue.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "rewards/wizard/WizardScene.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

COMPONENT(Emporium)

// --- Opening and closing

Tween Emporium::SlideTo(float x, float overlayOpacity) {
  Tweens::StopTweensOf(*object);
  Tweens::StopTweensOf(*overlayImage);
  overlayImage->object->Get<Button>()->SetPressable(false);
  Tweens::MoveAnchoredTo(*object, {x, 0}, 0.3f);
  return Tweens::FadeTo(*overlayImage, overlayOpacity, 0.5f);
}

void Emporium::OpenEmporium() {
  if (emporiumIsOpen) return;
  emporiumIsOpen = true;
  wizardScene->audioManager->openScroll->Play();
  overlayImage->object->SetActive(true);
  SlideTo(0, 0.85f).Then(this, [this] { overlayImage->object->Get<Button>()->SetPressable(true); });
}

void Emporium::CloseEmporium() {
  if (!emporiumIsOpen) return;
  emporiumIsOpen = false;
  RestockPotion();
  SlideTo(object->Width(), 0).Then(this, [this] { overlayImage->object->SetActive(false); });
}

// Takes a potion that the child has bought and left in the shop to the shelf. Then offers a new one if there is none.
void Emporium::RestockPotion() {
  const Ref<PotionView> potion = potionPlaceholder->object->GetInSubtree<PotionView>();
  if (potion && !potion->IsLocked()) potion->TakeToShelf();
  const bool hasNoOffer = potionPlaceholder->object->ChildCount() == 1;
  if (hasNoOffer) AddPotionToEmporium(*GetPotionOnOffer());
}

// --- The potion on offer

// The rarer the potions, the smaller their share of the numbers.
int Emporium::RarityForRandomNumber(int draw) {
  if (draw > 72) return 1;
  if (draw > 48) return 2;
  if (draw > 28) return 3;
  if (draw > 14) return 4;
  return draw >= 5 ? 5 : 6;
}

Ref<PotionView> Emporium::GetPotionOnOffer() {
  const std::string storedKey = CurrentStateManager::GetJsonProperty(StateKeys::potionForPurchase);
  const Ref<PotionView> offer = wizardScene->ShelfPotion(storedKey);
  const bool isForSale = offer && offer->data.family != Potion::transformium;
  return isForSale ? offer : GetPotionToPurchase();
}

Ref<PotionView> Emporium::GetPotionToPurchase() {
  const int draw = wizardScene->rand.Whole(0, 101);
  return GetRandomPotionFromRarity(RarityForRandomNumber(draw));
}

Ref<PotionView> Emporium::GetRandomPotionFromRarity(int rarity) {
  std::vector<Ref<PotionView>> candidates;
  for (const Ref<PotionView>& potion : wizardScene->potions) {
    const bool isForSale = potion->data.family != Potion::transformium;
    if (isForSale && potion->data.rarity == rarity) candidates.push_back(potion);
  }
  if (candidates.empty()) return wizardScene->potions.at(0);  // doesn't happen with the packaged potions

  const int index = wizardScene->rand.Whole(0, int(candidates.size()));
  return candidates[size_t(index)];
}

void Emporium::AddPotionToEmporium(const PotionView& kind) {
  const Ref<PotionView> potion = kind.CopyTo(*potionPlaceholder->object);
  potion->object->SetAsFirstSibling();
  potion->object->SetScale(2);
  potion->inEmporium = true;
  potion->lockedOverlay = potionLockedOverlay;

  potionPlaceholder->SetPicture(Assets::LoadPicture(potion->data.placeholder));
  potionLockedOverlay->SetActive(true);
  saleImage->SetActive(IsPotionOnSale());
  SetUpLockedOverlay(potion);
  CurrentStateManager::SetJsonProperty(StateKeys::potionForPurchase, potion->data.key);
}

bool Emporium::IsPotionOnSale() {
  const auto lastPurchaseDay =
      CurrentStateManager::GetJsonProperty<std::optional<int64_t>>("potionLastPurchased", "spell");
  return !lastPurchaseDay || *lastPurchaseDay < Days::TodayStart();
}

// --- Buying

int Emporium::PriceOf(const Accessory& accessory) {
  const bool isOnSale = accessory.accessoryType == "Potion" && IsPotionOnSale();
  return isOnSale ? accessory.accessoryPrice / 5 : accessory.accessoryPrice;
}

void Emporium::SetUpLockedOverlay(Ref<Accessory> accessory) {
  const SceneObject& lock = *accessory->lockedOverlay;
  lock.Find("tag/price")->Get<Text>()->SetText(std::to_string(PriceOf(*accessory)));
  lock.Get<Button>()->onClick.RemoveAllListeners();
  lock.Get<Button>()->onClick.Add(accessory.Get(), [this, accessory] { OpenUnlockAccessoryPopup(accessory); });
}

void Emporium::OpenUnlockAccessoryPopup(Ref<Accessory> accessory) {
  const Ref<PotionView> potion = accessory->object->Get<PotionView>();
  const std::string name = potion ? potion->data.name : accessory->accessoryType;
  const std::string picture = potion ? potion->data.artwork : "wizard/" + accessory->object->name;
  const std::string warning = accessory->CannotHoldMessage();
  std::string message = Format(Terms::wizardBuyAccessory(), PriceOf(*accessory), name);
  if (!warning.empty()) message = warning + "\n" + message;

  wizardScene->audioManager->popupNotification->Play();
  buyAccessoryOverlay->ShowPopup({.title = Terms::petBuyAccessoryHeader(),
                                  .message = message,
                                  .primaryLabel = Terms::buttonYes(),
                                  .secondaryLabel = Terms::buttonNo(),
                                  .icon = picture,
                                  .primaryButtonOnClick = {this, [this, accessory] { BuyAccessory(accessory); }}});
}

void Emporium::BuyAccessory(Ref<Accessory> accessory) {
  if (!accessory->IsLocked()) return;
  const int price = PriceOf(*accessory);
  const bool isPaid = SpendStars(price);
  if (!isPaid) return wizardScene->OpenPopupMessage(Terms::wizardCantBuyAccessory());

  const Ref<PotionView> potion = accessory->object->Get<PotionView>();
  if (potion) RecordPotionPurchase(*potion);
  else WizardScene::Store("accessoriesPurchased", accessory->object->name, true);

  accessory->Unlock();
  wizardScene->audioManager->purchaseSuccessful->Play();
  wizardScene->starsHUD->RemoveStarsFromHUD(price);
  Tweens::PunchRotation(*accessory->object, 12, 1.2f, 5);
  AnalyticsManager::LogStarsSpent("my_wizard", price);
}

void Emporium::RecordPotionPurchase(PotionView& potion) {
  using State = CurrentStateManager;
  potion.AddUses(usesPerPurchase);
  State::SetJsonProperty("potionLastPurchased", Days::TodayStart(), "spell");
  const int purchases = State::GetJsonProperty(StateKeys::potionsPurchasedCount);
  State::SetJsonProperty(StateKeys::potionsPurchasedCount, purchases + 1);

  // Choose the next offer now. If the child left before the shop closes, this potion would be offered again.
  State::SetJsonProperty(StateKeys::potionForPurchase, GetPotionToPurchase()->data.key);
  saleImage->SetActive(false);
}
