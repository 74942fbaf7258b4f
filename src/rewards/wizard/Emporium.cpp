#include "rewards/wizard/Emporium.h"

#include "engine/assets/Catalogue.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "rewards/wizard/WizardScene.h"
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
  const Ref<PotionView> potion = potionPlaceholder->object->GetInSubtree<PotionView>();
  if (potion && !potion->IsLocked()) potion->TakeToShelf();  // the child has bought it and left it there
  if (potionPlaceholder->object->ChildCount() == 1) AddPotionToEmporium(*GetPotionOnOffer());
  SlideTo(object->Width(), 0).Then(this, [this] { overlayImage->object->SetActive(false); });
}

// --- The potion on offer

int Emporium::RarityForRandomNumber(int draw) {
  return draw > 72 ? 1 : draw > 48 ? 2 : draw > 28 ? 3 : draw > 14 ? 4 : draw < 5 ? 6 : 5;
}

Ref<PotionView> Emporium::GetPotionOnOffer() {
  const Ref<PotionView> offer =
      wizardScene->ShelfPotion(CurrentStateManager::GetJsonProperty(StateKeys::potionForPurchase));
  return offer && offer->data.family != Potion::transformium ? offer : GetPotionToPurchase();
}

Ref<PotionView> Emporium::GetPotionToPurchase() {
  return GetRandomPotionFromRarity(RarityForRandomNumber(wizardScene->rand.Whole(0, 101)));
}

Ref<PotionView> Emporium::GetRandomPotionFromRarity(int rarity) {
  std::vector<Ref<PotionView>> fitting;
  for (const Ref<PotionView>& potion : wizardScene->potions)
    if (potion->data.rarity == rarity && potion->data.family != Potion::transformium) fitting.push_back(potion);
  if (fitting.empty()) return wizardScene->potions.at(0);
  return fitting[size_t(wizardScene->rand.Whole(0, int(fitting.size())))];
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
  const auto last = CurrentStateManager::GetJsonProperty<std::optional<int64_t>>("potionLastPurchased", "spell");
  return !last || *last <= Days::TodayStart() - Days::length;
}

// --- Buying

int Emporium::PriceOf(const Accessory& accessory) {
  return accessory.accessoryPrice / (accessory.accessoryType == "Potion" && IsPotionOnSale() ? 5 : 1);
}

void Emporium::SetUpLockedOverlay(Ref<Accessory> accessory) {
  const SceneObject& lock = *accessory->lockedOverlay;
  lock.Find("tag/price")->Get<Text>()->SetText(std::to_string(PriceOf(*accessory)));
  lock.Get<Button>()->onClick.RemoveAllListeners();
  lock.Get<Button>()->onClick.Add(accessory.Get(), [this, accessory] { OpenUnlockAccessoryPopup(accessory); });
}

void Emporium::OpenUnlockAccessoryPopup(Ref<Accessory> accessory) {
  const Ref<PotionView> potion = accessory->object->Get<PotionView>();
  std::string message =
      Format(Terms::wizardBuyAccessory(), PriceOf(*accessory), potion ? potion->data.name : accessory->accessoryType);
  if (const std::string warning = accessory->CannotHoldMessage(); !warning.empty()) message = warning + "\n" + message;
  wizardScene->audioManager->popupNotification->Play();
  buyAccessoryOverlay->ShowPopup({.title = Terms::petBuyAccessoryHeader(),
                                  .message = message,
                                  .primaryLabel = Terms::buttonYes(),
                                  .secondaryLabel = Terms::buttonNo(),
                                  .icon = potion ? potion->data.artwork : "wizard/" + accessory->object->name,
                                  .primaryButtonOnClick = {this, [this, accessory] { BuyAccessory(accessory); }}});
}

void Emporium::BuyAccessory(Ref<Accessory> accessory) {
  using State = CurrentStateManager;
  if (!accessory->IsLocked()) return;
  const int price = PriceOf(*accessory);
  if (!SpendStars("spell", price)) return wizardScene->OpenPopupMessage(Terms::wizardCantBuyAccessory());

  if (const Ref<PotionView> potion = accessory->object->Get<PotionView>()) {
    potion->AddUses(usesPerPurchase);
    State::SetJsonProperty("potionLastPurchased", Days::TodayStart(), "spell");
    State::SetJsonProperty(StateKeys::potionsPurchasedCount,
                           State::GetJsonProperty(StateKeys::potionsPurchasedCount) + 1);
    // Choose the next offer now. The child may leave before the shop closes, and this potion mustn't be offered again.
    State::SetJsonProperty(StateKeys::potionForPurchase, GetPotionToPurchase()->data.key);
    saleImage->SetActive(false);
  } else {
    WizardScene::Store("accessoriesPurchased", accessory->object->name, true);
  }
  accessory->Unlock();
  wizardScene->audioManager->purchaseSuccessful->Play();
  wizardScene->starsHUD->RemoveStarsFromHUD(price);
  Tweens::PunchRotation(*accessory->object, 12, 1.2f, 5);
  AnalyticsManager::LogStarsSpent("my_wizard", price);
}
