// Buying items and paint with stars, consumables, and their effects.
#include "core/Util.h"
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

std::string PurchaseMessage(const Ref<PetAccessoryView>& view) {
  if (!view || !view->data.isConsumable) return Terms::petBuyAccessoryMessage();
  if (view->data.name == "Candle") return Terms::messageWouldYouLikeToBuyReplenishableCandle();
  if (view->data.name == "BubbleMixture") return Terms::messageWouldYouLikeToBuyReplenishableBubble();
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

void PetScene::OpenUnlockAccessoryPopup(int price, const std::string& name, Ref<PetAccessoryView> view,
                                        Ref<SprayPaint> paint) {
  if (view && LockedByTablesLevel(*view)) return okPopup->ShowPopup({.message = Terms::pandaTimesTablesRequirement()});
  const std::string shownName = GetLocalisedAccessoryName(name);
  const std::string picture = view ? view->data.WholePictureKey() : "pets/" + paint->jsonPropertyName;
  if (CurrentStateManager::GetJsonProperty(StateKeys::points) < price) {
    const bool isBelt = view && UsesTablesLevel(*view);
    const std::string text = isBelt ? Terms::messageBeltLockedByStars() : Terms::messageYouHaventEarnedEnoughStars();
    audioManager->popupNotification->Play();
    return messagePopup->ShowPopup(
        {.title = Terms::travelsNotEnoughStars(), .message = Format(text, shownName), .icon = picture});
  }
  const auto buy = [this, view, paint] {
    if (view) BuyAccessory(*view);
    else if (paint) BuySprayPaint(*paint);
  };
  buyAccessoryPopup->ShowPopup({.title = Terms::petBuyAccessoryHeader(),
                                .message = Format(Pets::PurchaseMessage(view), price, shownName),
                                .primaryLabel = Terms::buttonYes(),
                                .secondaryLabel = Terms::buttonNo(),
                                .icon = picture,
                                .primaryButtonOnClick = {this, buy}});
}

bool PetScene::TryPurchase(int price, const std::string& key) {
  if (accessoriesPurchased.Has(key) || !SpendStars("versioned", price)) return false;
  accessoriesPurchased.Set(key, true);
  CurrentStateManager::SetJsonProperty(StateKeys::accessoriesPurchased, accessoriesPurchased);
  starsHUD->RemoveStarsFromHUD(price);
  audioManager->purchaseSuccessful->Play();
  AnalyticsManager::LogStarsSpent(AnalyticsPage(), price);
  return true;
}

void PetScene::BuyAccessory(PetAccessoryView& view) {
  const std::string& key = view.data.jsonPropertyName;
  if (!TryPurchase(view.data.price, key)) return;
  view.SetLocked(false);
  if (!view.data.isConsumable || Achievements::IsWinterTreat(key)) return;
  // In the panda's app, don't update the timestamp of the maths section. This copy of it may be old, and with a new
  // timestamp, it would undo purchases that were made in the maths app.
  CurrentStateManager::SetJsonProperty(key + "LengthTime", Clock::UnixSeconds(), "maths",
                                       CurrentStateManager::currentState, !IsPandasHall());
  auto ever = CurrentStateManager::GetJsonPropertyList(StateKeys::consumablesPurchased);
  if (std::ranges::count(ever, key) == 0) ever.push_back(key);
  CurrentStateManager::SetJsonProperty(StateKeys::consumablesPurchased, ever);
}

void PetScene::BuySprayPaint(SprayPaint& paint) {
  if (TryPurchase(paint.price, paint.jsonPropertyName)) paint.SetLocked(false);
}

void PetScene::RemoveAccessory(PetAccessoryView& view) {
  if (Achievements::IsWinterTreat(view.data.jsonPropertyName)) return;
  view.SetLocked(true);
  if (!accessoriesPurchased.Has(view.data.jsonPropertyName)) return;
  accessoriesPurchased.Remove(view.data.jsonPropertyName);
  CurrentStateManager::SetJsonProperty(StateKeys::accessoriesPurchased, accessoriesPurchased);
}

void PetScene::JukeboxClicked() {
  Tweens::Stop(Jukebox::iconAnimation);
  jukebox->jukeboxIconTab->icon->object->SetRotation(180);  // upright, because the tab is upside down
  const std::string status = jukebox->GetJukeboxStatus();
  if (status == "Active") return jukebox->jukeboxIconTab->ExpandOrReset();
  const bool buys = status == "Unpurchased";
  const int balance = CurrentStateManager::GetJsonProperty(StateKeys::points);
  const int price = buys ? jukebox->price : jukebox->activationPrice;
  if (balance < price) {
    const std::string text =
        buys ? Terms::messageStarsRequiredToBuyJukebox() : Terms::messageStarsRequiredToTurnJukeboxOnRobot();
    return okPopup->ShowPopup({.title = Terms::travelsNotEnoughStars(), .message = Format(text, price)});
  }
  yesOrNoPopup->ShowPopup({.message = buys ? Format(Terms::messageOfferJukeboxForPurchase(), price)
                                           : Format(Terms::messageSpendStarsToActivateJukebox(), balance, price),
                           .yesButtonOnClick = {{this, [this, buys, price] { ActivateJukebox(buys, price); }}}});
}

// Buying the jukebox also turns it on for the day.
void PetScene::ActivateJukebox(bool isPurchase, int price) {
  if (!SpendStars("versioned", price)) return;
  starsHUD->RemoveStarsFromHUD(price);
  if (isPurchase) {
    accessoriesPurchased.Set("jukebox", true);
    CurrentStateManager::SetJsonProperty(StateKeys::accessoriesPurchased, accessoriesPurchased);
  }
  CurrentStateManager::SetJsonProperty(StateKeys::dayJukeboxActivated, Days::Today());
  UpdateJukeboxIcon();
  jukebox->Show(true);
}

void PetScene::UpdateJukeboxIcon() {
  const std::string status = jukebox->GetJukeboxStatus();
  SceneObject& icon = *jukebox->jukeboxIconTab->icon->object;
  Tweens::Stop(Jukebox::iconAnimation);
  icon.SetRotation(180);
  if (status == "Unpurchased") Pets::WiggleForever(icon, 2).Id(Jukebox::iconAnimation);
  jukebox->jukeboxIconTab->SetActiveStatus(status == "Active");
}

void PetScene::ShowStarsToSpendModal() {
  const std::string pet = currentPet ? currentPet->data.name : "";
  starsToSpendModal->Show();
  starsToSpendModal->messageText->object->SetActive(true);
  starsToSpendModal->messageText->SetText(IsPandasHall()          ? Terms::messageBuyAccessoriesForPanda()
                                          : pet.contains("Coach") ? Terms::messageBuyAccessoriesForCoach()
                                          : pet.contains("Robot") ? Terms::messageBuyAccessoriesForRobot()
                                                                  : Terms::messageBuyAccessoriesForPet());
}

// --- Effects

void PetScene::InitialiseAnimations() {
  for (const Ref<PetAccessoryView>& view : accessoryViews)
    if (!view->data.parent.empty()) InitialiseConsumable(*view);

  const int64_t sparkleLeft = Pets::sparkleLifetime - Pets::SecondsSincePurchase("polishAndCloth");
  if (IsPandasHall() || sparkleLeft < 0) return;
  polishSparkle = Duplicate(*Animation("SparkleLoad")->object);
  polishSparkle->SetPosition(petPosition->Position());
  const Ref<Emitter> effect = polishSparkle->Get<Emitter>();
  effect->SetParticleLifetime(float(std::max<int64_t>(sparkleLeft, 1)));
  After(5, &*effect, [effect] { effect->Stop(); });
}

void PetScene::InitialiseConsumable(PetAccessoryView& view) {
  const int64_t elapsed = Pets::SecondsSincePurchase(view.data.jsonPropertyName);
  if (elapsed > Pets::consumableLifetime) {
    view.MoveAccessoryIntoList(true);
    return RemoveAccessory(view);
  }
  const bool isCandle = view.data.name == "Candle";
  const bool inUse = view.inPosition && accessoriesOnScreen.Has(Util::LowerString(view.data.parent));
  SetAnimations(view);
  if (!inUse) HideAnimations(view);
  if (isCandle) {
    // The wax shrinks towards the holder, and the flame follows it.
    const float burnt = view.object->Height() * float(std::max<int64_t>(elapsed, 0)) / Pets::consumableLifetime / 1.5f;
    view.layerOne->catchesTouches = !inUse;
    view.layerOne->SetKeepAspect(false);
    view.layerOne->object->SetOffsetsFromAnchors({.top = burnt});
    if (Ref<SceneObject> flame = view.object->Find("Fire"))
      flame->SetLocalPosition(flame->LocalPosition() - Vec2(0, burnt));
  } else if (view.inPosition) {  // the bubble mixture has been poured into its machine
    view.layerOne->object->SetActive(false);
    view.object->SetActive(inUse);
    if (inUse) audioManager->Play("BubbleMixture");
  }
}

Ref<Emitter> PetScene::Animation(const std::string& name) const {
  const Ref<SceneObject> effect = name.empty() ? Ref<SceneObject>() : animations->Find(name);
  return effect ? effect->Get<Emitter>() : Ref<Emitter>();
}

void PetScene::SetAnimations(PetAccessoryView& part) {
  const Ref<Emitter> pattern = Animation(part.data.animation);
  if (!pattern) return;
  if (Ref<SceneObject> own = part.object->Find(part.data.animation)) return own->SetActive(true);
  const Ref<SceneObject> copy = Duplicate(*pattern->object, &*part.object);
  copy->name = part.data.animation;
  copy->SetScale(1);
  copy->SetLocalPosition({0, part.object->Height() / 2});  // at the candle's wick, or the bubble machine's funnel
}

void PetScene::HideAnimations(PetAccessoryView& part) {
  if (part.data.animation.empty()) return;
  if (Ref<SceneObject> own = part.object->Find(part.data.animation)) own->SetActive(false);
}

void PetScene::TemporaryAnimation(PetAccessoryView& part, float duration) {
  const Ref<Emitter> pattern = Animation(part.data.animation);
  if (!pattern) return;
  const Ref<SceneObject> copy = Duplicate(*pattern->object);
  copy->SetPosition(part.object->Position());
  After(duration, this, [copy] { Destroy(copy); });
}
