// Buying items and paint with stars, consumables, and their effects.
#include <algorithm>

#include "localisation/Format.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "rewards/pets/room/PetScene.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/KeptAchievements.h"
#include "state/progress/Days.h"

namespace Pets {
namespace {

constexpr int64_t consumableLifetime = Days::length, sparkleLifetime = 7200;

int64_t SecondsSincePurchase(const std::string& key) {
  return Clock::UnixSeconds() - CurrentStateManager::GetJsonProperty<int64_t>(key + "LengthTime", "maths", 0);
}

std::string PurchaseQuestion(const PetAccessory& item) {
  if (!item.isConsumable) return Terms::petBuyAccessoryMessage();
  if (item.name == "Candle") return Terms::messageWouldYouLikeToBuyReplenishableCandle();
  if (item.name == "BubbleMixture") return Terms::messageWouldYouLikeToBuyReplenishableBubble();
  return Terms::messageWouldYouLikeToBuyReplenishable();
}

}  // namespace
}  // namespace Pets

std::string PetScene::GetLocalisedAccessoryName(const std::string& name) {
  const std::string text = ILocalizationManager::GetTranslation("accessory" + name);
  return text.empty() || text.starts_with("[MISSING") ? name : text;
}

bool PetScene::UsesTablesLevel(const PetAccessoryView& view) const {
  return IsPandasHall() && view.data.jsonPropertyName.contains("Belt");
}

bool PetScene::LockedByTablesLevel(const PetAccessoryView& view) const {
  return UsesTablesLevel(view) &&
         CurrentStateManager::GetJsonProperty(StateKeys::timesTablesLevel.In("tables")) < view.data.level;
}

void PetScene::OpenUnlockAccessoryPopup(Ref<PetAccessoryView> view) {
  if (LockedByTablesLevel(*view)) return okPopup->ShowPopup({.message = Terms::pandaTimesTablesRequirement()});

  const PetAccessory& item = view->data;
  const bool isBelt = UsesTablesLevel(*view);
  ShowOffer({.name = item.name,
             .picture = item.WholePictureKey(),
             .price = item.price,
             .question = Pets::PurchaseQuestion(item),
             .refusal = isBelt ? Terms::messageBeltLockedByStars() : Terms::messageYouHaventEarnedEnoughStars(),
             .buy = {view.Get(), [this, view] { BuyAccessory(*view); }}});
}

void PetScene::OpenUnlockAccessoryPopup(Ref<SprayPaint> paint) {
  ShowOffer({.name = paint->data.name,
             .picture = paint->data.PictureKey(),
             .price = paint->data.price,
             .question = Terms::petBuyAccessoryMessage(),
             .refusal = Terms::messageYouHaventEarnedEnoughStars(),
             .buy = {paint.Get(), [this, paint] { BuySprayPaint(*paint); }}});
}

void PetScene::ShowOffer(const Offer& offer) {
  const std::string shownName = GetLocalisedAccessoryName(offer.name);
  const bool isTooDear = StarBalance() < offer.price;
  if (isTooDear) {
    audioManager->popupNotification->Play();
    return messagePopup->ShowPopup(
        {.title = Terms::travelsNotEnoughStars(), .message = Format(offer.refusal, shownName), .icon = offer.picture});
  }
  buyAccessoryPopup->ShowPopup({.title = Terms::petBuyAccessoryHeader(),
                                .message = Format(offer.question, offer.price, shownName),
                                .primaryLabel = Terms::buttonYes(),
                                .secondaryLabel = Terms::buttonNo(),
                                .icon = offer.picture,
                                .primaryButtonOnClick = offer.buy});
}

bool PetScene::TryPurchase(int price, const std::string& key) {
  if (accessoriesPurchased.Has(key)) return false;
  const bool isPaid = SpendStars(price);
  if (!isPaid) return false;

  accessoriesPurchased.Set(key, true);
  CurrentStateManager::SetJsonProperty(StateKeys::accessoriesPurchased, accessoriesPurchased);
  starsHUD->RemoveStarsFromHUD(price);
  audioManager->purchaseSuccessful->Play();
  AnalyticsManager::LogStarsSpent(AnalyticsPage(), price);
  return true;
}

void PetScene::BuyAccessory(PetAccessoryView& view) {
  const std::string& key = view.data.jsonPropertyName;
  const bool isBought = TryPurchase(view.data.price, key);
  if (!isBought) return;

  view.SetLocked(false);
  const bool runsOut = view.data.isConsumable && !Achievements::IsWinterTreat(key);
  if (runsOut) RecordConsumable(key);
}

void PetScene::RecordConsumable(const std::string& key) {
  // In the panda's app, don't update the timestamp of the maths section. This copy of it may be old, and with a new
  // timestamp, it would undo purchases that were made in the maths app.
  const bool updateTimestamp = !IsPandasHall();
  CurrentStateManager::SetJsonProperty(key + "LengthTime", Clock::UnixSeconds(), "maths",
                                       CurrentStateManager::currentState, updateTimestamp);

  auto everBought = CurrentStateManager::GetJsonPropertyList(StateKeys::consumablesPurchased);
  if (std::ranges::count(everBought, key) == 0) everBought.push_back(key);
  CurrentStateManager::SetJsonProperty(StateKeys::consumablesPurchased, everBought);
}

void PetScene::BuySprayPaint(SprayPaint& paint) {
  const bool isBought = TryPurchase(paint.data.price, paint.data.jsonPropertyName);
  if (isBought) paint.SetLocked(false);
}

void PetScene::RemoveAccessory(PetAccessoryView& view) {
  const std::string& key = view.data.jsonPropertyName;
  if (Achievements::IsWinterTreat(key)) return;  // these never run out

  view.SetLocked(true);
  if (!accessoriesPurchased.Has(key)) return;
  accessoriesPurchased.Remove(key);
  CurrentStateManager::SetJsonProperty(StateKeys::accessoriesPurchased, accessoriesPurchased);
}

void PetScene::JukeboxClicked() {
  Tweens::Stop(Jukebox::iconAnimation);
  jukebox->jukeboxIconTab->icon->object->SetRotation(180);  // upright, because the tab is upside down
  const JukeboxStatus status = jukebox->GetJukeboxStatus();
  if (status == JukeboxStatus::Active) return jukebox->jukeboxIconTab->ExpandOrReset();

  const bool isPurchase = status == JukeboxStatus::Unpurchased;
  const int balance = StarBalance();
  const int price = isPurchase ? jukebox->price : jukebox->activationPrice;
  if (balance < price) {
    const std::string text =
        isPurchase ? Terms::messageStarsRequiredToBuyJukebox() : Terms::messageStarsRequiredToTurnJukeboxOnRobot();
    return okPopup->ShowPopup({.title = Terms::travelsNotEnoughStars(), .message = Format(text, price)});
  }

  const std::string question = isPurchase ? Format(Terms::messageOfferJukeboxForPurchase(), price)
                                          : Format(Terms::messageSpendStarsToActivateJukebox(), balance, price);
  const auto activate = [this, isPurchase, price] { ActivateJukebox(isPurchase, price); };
  yesOrNoPopup->ShowPopup({.message = question, .yesButtonOnClick = {{this, activate}}});
}

// Buying the jukebox also turns it on for the day.
void PetScene::ActivateJukebox(bool isPurchase, int price) {
  const bool isPaid = SpendStars(price);
  if (!isPaid) return;

  starsHUD->RemoveStarsFromHUD(price);
  if (isPurchase) {
    accessoriesPurchased.Set("jukebox", true);
    CurrentStateManager::SetJsonProperty(StateKeys::accessoriesPurchased, accessoriesPurchased);
  }
  CurrentStateManager::SetJsonProperty(StateKeys::dayJukeboxActivated, Days::Today());
  UpdateJukeboxIcon();
  jukebox->Show(/*justActivated=*/true);
}

void PetScene::UpdateJukeboxIcon() {
  const JukeboxStatus status = jukebox->GetJukeboxStatus();
  SceneObject& icon = *jukebox->jukeboxIconTab->icon->object;
  Tweens::Stop(Jukebox::iconAnimation);
  icon.SetRotation(180);  // upright, because the tab is upside down
  if (status == JukeboxStatus::Unpurchased) Pets::WiggleForever(icon, 2).Id(Jukebox::iconAnimation);
  jukebox->jukeboxIconTab->SetActiveStatus(status == JukeboxStatus::Active);
}

void PetScene::ShowStarsToSpendModal() {
  starsToSpendModal->Show();
  starsToSpendModal->messageText->object->SetActive(true);
  starsToSpendModal->messageText->SetText(StarsToSpendMessage());
}

std::string PetScene::StarsToSpendMessage() const {
  if (IsPandasHall()) return Terms::messageBuyAccessoriesForPanda();
  const std::string pet = currentPet ? currentPet->data.name : "";
  switch (KindOfPet(pet)) {
    case PetKind::Coach: return Terms::messageBuyAccessoriesForCoach();
    case PetKind::Robot: return Terms::messageBuyAccessoriesForRobot();
    default: return Terms::messageBuyAccessoriesForPet();
  }
}

// --- Effects

void PetScene::InitialiseAnimations() {
  for (const Ref<PetAccessoryView>& view : accessoryViews) {
    const bool isInHolder = !view->data.parent.empty();
    if (isInHolder) InitialiseConsumable(*view);
  }
  if (!IsPandasHall()) SparkleAfterPolishing();
}

// For two hours after the child has bought polish, the pet sparkles. The sparkles appear in the first five seconds of a
// visit, and stay until the two hours are over.
void PetScene::SparkleAfterPolishing() {
  const int64_t secondsLeft = Pets::sparkleLifetime - Pets::SecondsSincePurchase("polishAndCloth");
  if (secondsLeft < 0) return;

  polishSparkle = Duplicate(*Animation("SparkleLoad")->object);
  polishSparkle->SetPosition(petPosition->Position());
  const Ref<Emitter> effect = polishSparkle->Get<Emitter>();
  effect->SetParticleLifetime(float(std::max<int64_t>(secondsLeft, 1)));
  After(5, &*effect, [effect] { effect->Stop(); });
}

// Sets up a candle or a bubble mixture. They are used in a holder or a machine, and run out after a day.
void PetScene::InitialiseConsumable(PetAccessoryView& view) {
  const int64_t elapsed = Pets::SecondsSincePurchase(view.data.jsonPropertyName);
  if (elapsed > Pets::consumableLifetime) {
    view.MoveAccessoryIntoList(/*instant=*/true);
    return RemoveAccessory(view);
  }

  const auto holder = std::ranges::find(AllAccessories(), view.data.parent, &PetAccessory::name);
  const bool hasHolder = holder != AllAccessories().end() && accessoriesOnScreen.Has(holder->jsonPropertyName);
  const bool isInUse = view.inPosition && hasHolder;
  SetAnimations(view);
  if (!isInUse) HideAnimations(view);

  if (view.data.name == "Candle") {
    ShowBurntCandle(view, std::max<int64_t>(elapsed, 0), isInUse);
  } else if (view.inPosition) {
    ShowPouredMixture(view, isInUse);
  }
}

// In its machine, only the bubbles of the mixture are visible.
void PetScene::ShowPouredMixture(PetAccessoryView& mixture, bool isBubbling) {
  mixture.layerOne->object->SetActive(false);
  mixture.object->SetActive(isBubbling);
  if (isBubbling) audioManager->Play("BubbleMixture");
}

// The wax shrinks towards the holder, and the flame follows it. At the end, a third of the candle is left.
void PetScene::ShowBurntCandle(PetAccessoryView& candle, int64_t secondsBurnt, bool isLit) {
  const float fullHeight = candle.object->Height();
  const float burntHeight = fullHeight * float(secondsBurnt) / Pets::consumableLifetime / 1.5f;
  candle.layerOne->catchesTouches = !isLit;
  candle.layerOne->SetKeepAspect(false);
  candle.layerOne->object->SetOffsetsFromAnchors({.top = burntHeight});
  const Ref<SceneObject> flame = candle.object->Find("Fire");
  if (flame) flame->SetLocalPosition({0, fullHeight / 2 - burntHeight});
}

Ref<Emitter> PetScene::Animation(const std::string& name) const {
  const Ref<SceneObject> effect = name.empty() ? Ref<SceneObject>() : animations->Find(name);
  return effect ? effect->Get<Emitter>() : Ref<Emitter>();
}

void PetScene::SetAnimations(PetAccessoryView& part) {
  const Ref<Emitter> pattern = Animation(part.data.animation);
  if (!pattern) return;
  const Ref<SceneObject> existingCopy = part.object->Find(part.data.animation);
  if (existingCopy) return existingCopy->SetActive(true);

  const Ref<SceneObject> copy = Duplicate(*pattern->object, &*part.object);
  copy->name = part.data.animation;
  copy->SetScale(1);
  copy->SetLocalPosition({0, part.object->Height() / 2});  // at the candle's wick, or the bubble machine's funnel
}

void PetScene::HideAnimations(PetAccessoryView& part) {
  if (part.data.animation.empty()) return;
  const Ref<SceneObject> copy = part.object->Find(part.data.animation);
  if (copy) copy->SetActive(false);
}

void PetScene::TemporaryAnimation(PetAccessoryView& part, float duration) {
  const Ref<Emitter> pattern = Animation(part.data.animation);
  if (!pattern) return;
  const Ref<SceneObject> copy = Duplicate(*pattern->object);
  copy->SetPosition(part.object->Position());
  After(duration, this, [copy] { Destroy(copy); });
}
