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
  Json members = Stored(property).Copy();
  if (members[name] == value) return;

  members.Set(name, value);
  CurrentStateManager::SetJsonProperty(property, members, "spell");
  UserManager::SaveStudentSoon();
}

Ref<Accessory> WizardScene::StaffNamed(const std::string& name) const {
  if (name == "magicStaff") return magicStaff;
  return name == "longStaff" ? longStaff : broom;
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
  emporium->wizardScene = this;
  potionInfoScroll->wizardScene = this;
  SetupScene();
}

void WizardScene::Exit() {
  if (SceneParameters::sceneLoading) return;
  AnalyticsManager::LogTimeSpentOnPage("my_wizard", Days::Now() - openedAt);
  UpdateWizardBadges();
  SceneParameters::LoadScene("MainMenu");
}

void WizardScene::SetupScene() {
  SetUpAccessories();
  SetUpWizards();
  SetUpShelf();
  emporium->AddPotionToEmporium(*emporium->GetPotionOnOffer());

  const bool isFirstVisit = CurrentStateManager::GetJsonProperty<int64_t>("wizardLastMessageShown", "spell") == 0;
  if (isFirstVisit) ShowFirstVisitGreeting();
}

// Unlocks what the child has bought, and places the cauldron. The wizard gets the hat and the staff later, in
// InitialiseWizard.
void WizardScene::SetUpAccessories() {
  for (const Ref<Accessory>& accessory : {cauldron, wizardHat, broom, magicStaff, longStaff}) {
    const std::string& key = accessory->object->name;
    accessory->wizardScene = this;
    emporium->SetUpLockedOverlay(accessory);

    const bool isBought = Stored("accessoriesPurchased").Get(key, false);
    if (!isBought) continue;
    accessory->Unlock();
    accessory->inEmporium = !Stored("accessoryIsOnScreen").Get(key, false);
  }
  if (!cauldron->inEmporium) cauldron->PutInScene();
}

void WizardScene::SetUpWizards() {
  const std::string storedKey = CurrentStateManager::GetJsonProperty(StateKeys::currentWizard, "C1");
  const std::string currentKey = Wizard::FromKey(storedKey).key;
  for (const Wizard& wizard : Wizard::All()) {
    const auto view = Instantiate<WizardView>(wizardTemplate, wizardPositionOutOfScene.Get());
    view->object->name = "wizard" + wizard.key;
    view->wizardScene = this;
    view->data = wizard;
    wizards.push_back(view);
    if (wizard.key == currentKey) view->InitialiseWizard();
  }
}

// Each board has two potions that can be mixed, and the one that they make.
void WizardScene::SetUpShelf() {
  constexpr size_t potionsPerBoard = 3;
  Ref<SceneObject> board, firstBoardWithPotion;
  for (const Potion& kind : Potion::All()) {
    const size_t indexOnBoard = potions.size() % potionsPerBoard;
    if (indexOnBoard == 0) board = Instantiate(shelfTemplate, potionsScrollView->content.Get());
    AddToShelf(kind, board, board->Find("places")->Child(indexOnBoard));
    const bool isOwned = potions.back()->object->ActiveSelf();
    if (!firstBoardWithPotion && isOwned) firstBoardWithPotion = board;
  }
  if (firstBoardWithPotion) ScrollIntoView(*potionsScrollView, *firstBoardWithPotion);  // or the shelf may look empty
  LogInvalidPotions();
}

void WizardScene::LogInvalidPotions() const {
  for (const auto& [key, uses] : Stored("potionsOwned").Members()) {
    const bool isValid = ShelfPotion(key) && uses.ToInt64();
    if (!isValid) Log::Warning("Ignoring the stored potion {}, which is unknown or has an invalid count", key);
  }
}

void WizardScene::AddToShelf(const Potion& kind, const Ref<SceneObject>& board, const Ref<SceneObject>& position) {
  position->Get<Image>()->SetPicture(Assets::LoadPicture(kind.placeholder));

  const auto potion = Instantiate<PotionView>(potionTemplate, position.Get());
  potion->object->name = "potion" + kind.key;
  potion->object->Get<Image>()->SetPicture(Assets::LoadPicture(kind.artwork));
  potion->wizardScene = this;
  potion->data = kind;
  potion->accessoryPrice = kind.price;
  potion->inEmporium = false;
  potion->shelfParent = board;
  potion->potionPosition = position;
  potion->UpdateVisibility();
  potions.push_back(potion);
}

void WizardScene::ShowFirstVisitGreeting() {
  CurrentStateManager::SetJsonProperty("wizardLastMessageShown", Days::Now(), "spell");
  UserManager::SaveStudentSoon();

  const auto pulseShopSign = [this] {
    signPulse = TweenSequence(this)
                    .Append(Tweens::ScaleTo(*emporiumSign, 1.1f, 0.7f).With(Ease::InSine))
                    .Append(Tweens::ScaleTo(*emporiumSign, 1, 0.7f).With(Ease::OutSine))
                    .Loop(-1);
  };
  firstLoadPopup->ShowPopup({.title = Terms::labelMyWizard(),
                             .message = Terms::messageFirstLoadedWizard(),
                             .icon = "cauldron",
                             .primaryButtonOnClick = {this, pulseShopSign},
                             .closeButtonOnClick = {this, pulseShopSign},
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
  popupMessage->GetInSubtree<Text>(/*includeInactive=*/true)->SetText(message);
  popupRoutine = SlideMessageInAndOut();
}

Routine WizardScene::SlideMessageInAndOut() {
  const float hiddenY = -popupMessage->Height() - 32;
  const float shownY = 32;
  Tweens::StopTweensOf(*popupMessage);
  popupMessage->SetAnchoredPosition({0, hiddenY});
  popupMessage->SetActive(true);
  Tweens::MoveAnchoredYTo(*popupMessage, shownY, 0.5f);
  co_await Seconds(5);

  co_await Tweens::MoveAnchoredYTo(*popupMessage, hiddenY, 0.5f);
  popupMessage->SetActive(false);
}
