#include "rewards/menu/StarsScene.h"

#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "engine/tasks/ScopedFlag.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "localisation/terms/rewards.h"
#include "network/AnalyticsManager.h"
#include "rewards/SpendStars.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/ColouredOverlay.h"

COMPONENT(StarsMenuButton)
COMPONENT(PetStarsButton)
COMPONENT(StarsScene)

Task<void> StarsMenuButton::Refresh() {
  padlock->SetActive(false);
  return {};
}

void StarsMenuButton::Awake() {
  object->Get<Button>()->onClick.Add(this, [this] { MenuButtonOnClick(); });
}

void StarsMenuButton::MenuButtonOnClick() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Stars");
  GoToStarsScene();
  object->GetInParents<MainMenuNavigation>()->drawer->Hide();
}

void StarsMenuButton::GoToStarsScene() {
  const auto mainMenuNavigation = object->GetInParents<MainMenuNavigation>();
  mainMenuNavigation->ActivateButtonBackground(activeBackground);
  mainMenuNavigation->ShowView(mainMenuNavigation->starsView);
}

void StarsScene::OnEnable() {
  std::string stars;
  if (CurrentStateManager::Instance) stars = std::to_string(StarBalance());
  starsValue->SetText(stars);
  petButton->Refresh();
}

PetStarsButton::World PetStarsButton::Destination() const {
  switch (BuildSettings::Instance->productId) {
    case Constants::ENGLISH: return {travelsIcon, Terms::labelMyTravels(), "MyTravels"};
    case Constants::TABLES: return {pandaIcon, Terms::labelMyPanda(), "Panda"};
    case Constants::SPELL: return {wizardIcon, Terms::labelMyWizard(), "Wizard"};
    default: break;
  }

  // In the maths app, the world is named after the kind of pet that the child has chosen.
  const std::string pet = ILocalizationManager::CurrentCulture().Lower(
      CurrentStateManager::GetJsonProperty(StateKeys::pet.In(productSection)));
  if (pet.empty() || pet.contains("robot")) return {robotIcon, Terms::labelMyRobot(), "Pet"};
  if (pet.contains("coach")) return {coachIcon, Terms::labelMyCoach(), "Pet"};
  return {petIcon, Terms::labelMyPet(), "Pet"};
}

Task<void> PetStarsButton::Refresh() {
  ScopedFlag busy(this, refreshing);
  const World world = Destination();
  icon->SetPicture(Assets::LoadPicture(world.icon));
  buttonText->SetText(world.label);
  padlock->SetActive(true);
  if (!UserManager::Instance || !CurrentStateManager::Instance) co_return;

  const std::optional<Lock> lock = co_await FindLock(world.label);
  locked = lock.has_value();
  unlockable = lock && lock->unlockable;
  if (lock) message = lock->message;
  padlock->SetActive(locked);
  messageText->SetText(locked ? message : "");
}

Task<std::optional<PetStarsButton::Lock>> PetStarsButton::FindLock(std::string worldLabel) {
  const bool hasWorkedToday = CurrentStateManager::QuestionsAnsweredAtLeastOnceToday();
  if (!hasWorkedToday) co_return Lock{Terms::messagePageLockedNoWorkToday()};
  const bool isMeetingTarget = co_await CurrentStateManager::IsUserMeetingTarget();
  if (isMeetingTarget) co_return std::nullopt;

  const int target = co_await CurrentStateManager::GetTargetStars();
  const int missing = target - CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek);
  const std::string message = missing == 1 ? Format(Terms::messageNeedOneMoreStarForGreen(), worldLabel)
                                           : Format(Terms::messageNeedPinOrMoreStarsForGreen(), worldLabel, missing);
  co_return Lock{message, /*unlockable=*/true};
}

void PetStarsButton::MenuButtonOnClick() {
  if (refreshing) return;  // `locked` and `unlockable` aren't up to date yet
  if (!locked) return LoadDestination();

  if (!unlockable) {
    const std::string title = Format(Terms::messageXLocked(), buttonText->GetText());
    return okPopup->ShowPopup({.title = title, .message = message});
  }

  const bool hasNoPin = !UserManager::HasAccount();
  object->GetInParents<MainMenuNavigation>()->pinModalManager->ShowWithLockReason(
      message, {this, [this] { LoadDestination(); }}, hasNoPin);
}

void PetStarsButton::LoadDestination() {
  if (ColouredOverlay::Instance) ColouredOverlay::Instance->object->SetActive(true);
  const std::string scene = Destination().scene;
  AnalyticsManager::LogEvent("select_content", "content_type", scene);
  SceneParameters::LoadScene(scene);
}
