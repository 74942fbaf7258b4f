#include "rewards/wizard/WizardScene.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/values/Log.h"
#include "flow/AppDelegate.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "rewards/RewardKeys.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

COMPONENT(WizardScene)

// Not a member, as it outlives the scene.
static Task<void> UpdateWizardBadges() {
  co_await BadgeManager::UpdateBadgeProgress("POTIONSPURCHASED");
  co_await BadgeManager::UpdateBadgeProgress("WIZARDTRANSFORMATIONS");
  if (AppDelegate::Instance) AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
}

Json WizardScene::Stored(const char* property) {
  return CurrentStateManager::GetJsonProperty(property, "spell", Json::Object());
}

void WizardScene::Store(const char* property, const std::string& name, const Json& value) {
  Json all = Stored(property).Copy();
  if (all[name] == value) return;
  all.Set(name, value);
  CurrentStateManager::SetJsonProperty(property, all, "spell");
  UserManager::SaveStudentSoon();
}

Ref<Accessory> WizardScene::StaffNamed(const std::string& name) const {
  return name == "magicStaff" ? magicStaff : name == "longStaff" ? longStaff : broom;
}

Ref<PotionView> WizardScene::ShelfPotion(const std::string& key) const {
  const auto found = std::ranges::find_if(potions, [&](const auto& potion) { return potion->data.key == key; });
  return found == potions.end() ? nullptr : *found;
}

Tween WizardScene::ScrollIntoView(ScrollView& view, SceneObject& child) {
  view.Stop();
  return Tweens::MoveAnchoredTo(*view.content, GetSnapToPositionToBringChildIntoView(view, child), 0.2f);
}

// --- Entering and leaving

void WizardScene::Start() {
  openedAt = Days::Now();
  emporium->wizardScene = potionInfoScroll->wizardScene = this;
  SetupScene();
}

void WizardScene::Exit() {
  if (std::exchange(isLeaving, true)) return;
  AnalyticsManager::LogTimeSpentOnPage("my_wizard", Days::Now() - openedAt);
  UpdateWizardBadges();
  SceneParameters::LoadScene("MainMenu");
}

void WizardScene::SetupScene() {
  SetUpAccessories();
  SetUpWizards();
  SetUpShelf();
  emporium->AddPotionToEmporium(*emporium->GetPotionOnOffer());
  if (CurrentStateManager::GetJsonProperty<int64_t>("wizardLastMessageShown", "spell") == 0) ShowFirstVisitGreeting();
}

void WizardScene::SetUpAccessories() {
  for (const Ref<Accessory>& thing : {cauldron, wizardHat, broom, magicStaff, longStaff}) {
    thing->wizardScene = this;
    emporium->SetUpLockedOverlay(thing);
    if (!Stored("accessoriesPurchased").Get(thing->object->name, false)) continue;
    thing->Unlock();
    thing->inEmporium = !Stored("accessoryIsOnScreen").Get(thing->object->name, false);
  }
  if (!cauldron->inEmporium) cauldron->PutInScene();
}

void WizardScene::SetUpWizards() {
  const std::string current = Wizard::FromKey(CurrentStateManager::GetJsonProperty(StateKeys::currentWizard, "C1")).key;
  for (const Wizard& wizard : Wizard::All()) {
    const auto view = Instantiate<WizardView>(wizardTemplate, wizardPositionOutOfScene.Get());
    view->object->name = "wizard" + wizard.key;
    view->wizardScene = this;
    view->data = wizard;
    wizards.push_back(view);
    if (wizard.key == current) view->InitialiseWizard();
  }
}

// Each board has two potions that can be mixed, and the one that they make.
void WizardScene::SetUpShelf() {
  constexpr size_t perBoard = 3;
  Ref<SceneObject> board, firstOwned;
  for (const Potion& kind : Potion::All()) {
    if (potions.size() % perBoard == 0) board = Instantiate(shelfTemplate, potionsScrollView->content.Get());
    const Ref<SceneObject> place = board->Find("places")->Child(potions.size() % perBoard);
    place->Get<Image>()->SetPicture(Assets::LoadPicture(kind.placeholder));
    const auto potion = Instantiate<PotionView>(potionTemplate, place.Get());
    potion->object->name = "potion" + kind.key;
    potion->object->Get<Image>()->SetPicture(Assets::LoadPicture(kind.artwork));
    potion->wizardScene = this;
    potion->data = kind;
    potion->accessoryPrice = kind.price;
    potion->inEmporium = false;
    potion->shelfParent = board;
    potion->potionPosition = place;
    potion->UpdateVisibility();
    potions.push_back(potion);
    if (!firstOwned && potion->object->ActiveSelf()) firstOwned = board;
  }
  if (firstOwned) ScrollIntoView(*potionsScrollView, *firstOwned);  // otherwise, the shelf may look empty
  for (const auto& [key, uses] : Stored("potionsOwned").Members())
    if (!ShelfPotion(key) || !uses.ToInt64())
      Log::Warning("Ignoring the stored potion {}, which is unknown or has an invalid count", key);
}

void WizardScene::ShowFirstVisitGreeting() {
  CurrentStateManager::SetJsonProperty("wizardLastMessageShown", Days::Now(), "spell");
  UserManager::SaveStudentSoon();
  auto pulse = [this] {
    signPulse = TweenSequence(this)
                    .Append(Tweens::ScaleTo(*emporiumSign, 1.1f, 0.7f).With(Ease::InSine))
                    .Append(Tweens::ScaleTo(*emporiumSign, 1, 0.7f).With(Ease::OutSine))
                    .Loop(-1);
  };
  firstLoadPopup->ShowPopup({.title = Terms::labelMyWizard(),
                             .message = Terms::messageFirstLoadedWizard(),
                             .icon = "cauldron",
                             .primaryButtonOnClick = {this, pulse},
                             .closeButtonOnClick = {this, pulse},
                             .ignoreBackgroundOnClick = true});
}

void WizardScene::OpenShop() {
  signPulse.Stop();
  emporiumSign->SetScale(1);
  if (!interactable) return;
  emporium->OpenEmporium();
}

// --- The message at the bottom edge

void WizardScene::OpenPopupMessage(const std::string& message) {
  audioManager->popupError->Play();
  popupRoutine.Stop();
  popupMessage->GetInSubtree<Text>(true)->SetText(message);
  popupRoutine = SlideMessageInAndOut();
}

Routine WizardScene::SlideMessageInAndOut() {
  const float below = -popupMessage->Height() - 32, above = 32;
  Tweens::StopTweensOf(*popupMessage);
  popupMessage->SetAnchoredPosition({0, below});
  popupMessage->SetActive(true);
  Tweens::MoveAnchoredYTo(*popupMessage, above, 0.5f);
  co_await Seconds(5);
  co_await Tweens::MoveAnchoredYTo(*popupMessage, below, 0.5f);
  popupMessage->SetActive(false);
}
