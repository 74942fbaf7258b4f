#include "learningzone/panels/LZMessageManager.h"

#include "badges/BadgeManager.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Chars.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "engine/values/Random.h"
#include "engine/values/culture/Culture.h"
#include "flow/menu/MainMenuNavigation.h"
#include "flow/overlays/ProductLogo.h"
#include "learningzone/panels/DailyMessages.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "rewards/menu/RewardsScene.h"
#include "social/FriendsMenuButton.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

COMPONENT(LZMessageManager)

// --- Showing

Task<void> LZMessageManager::RefreshMessage() {
  ++popups;  // cancels the old message if it hasn't popped up yet
  Tweens::StopTweensOf(*speech);
  speech->SetScale(0);
  RemoveButton();

  std::string message;
  try {
    message = co_await GetMessage();
  } catch (const std::exception& error) {
    Log::Error("There is no daily message: {}", error.what());
  }
  messageText->SetText(message);
  for (const Ref<SceneObject>& part : speech->Children()) part->SetActive(!message.empty());
  if (!message.empty()) PopupRoutine();
}

// Lets the message pop up once the child can see this part of the screen, unless a newer message has replaced it. This
// is a Task because redrawing the path briefly hides the message, which would end a Routine.
Task<void> LZMessageManager::PopupRoutine() {
  const int popup = ++popups;
  auto isReplaced = [this, popup] { return popup != popups; };
  auto isVisible = [this] { return object->IsActive() && object->Get<Group>()->Opacity() >= 0.5f; };
  co_await Until([=] { return isReplaced() || isVisible(); });
  if (isReplaced()) co_return;

  ProductLogo::AnimateTalking();
  Tweens::ScaleTo(*speech, 1.1f, 0.6f).Then(this, [this] { Tweens::ScaleTo(*speech, 1, 0.1f); });
}

// --- Choosing

Task<std::string> LZMessageManager::GetMessage() {
  using namespace DailyMessages;
  if (!CurrentStateManager::IsAssessmentDone()) co_return PlacementMessage();
  if (auto message = MissedDayMessage()) co_return *message;
  if (auto message = TakeChallengeMessage()) co_return *message;
  if (auto message = AnnounceNews()) co_return *message;
  if (auto message = TakeMessageFromLastScene({"streakSaved", "tableMastered", "beltUnlocked"})) co_return *message;

  const bool meetsTarget = co_await CurrentStateManager::IsUserMeetingTarget();
  if (meetsTarget && CurrentStateManager::StarsEarnedToday() > 0)
    if (auto message = UnusedRewardWorldMessage()) co_return *message;
  if (auto message = MissingLearningAgeMessage()) co_return *message;
  if (auto message = TakeMessageFromLastScene({"onAXDayStreak"})) co_return *message;
  if (!CurrentStateManager::GetJsonProperty(StateKeys::applyTarget)) co_return NoTargetMessage();
  co_return co_await TargetMessage(AreFriendsUnlocked());
}

std::optional<std::string> LZMessageManager::AnnounceNews() {
  if (auto message = AnnounceNewRewards()) return message;
  if (auto message = AnnounceEarnedBadges()) return message;
  return AnnounceNewBadges();
}

std::optional<std::string> LZMessageManager::AnnounceNewRewards() {
  using State = CurrentStateManager;
  const auto rewards = RewardsScene::RemoveDuplicateRewards(State::GetJsonPropertyList(StateKeys::rewards));
  State::SetJsonProperty(StateKeys::rewards, rewards);  // the rewards page counts the stored ones
  const auto unseenCount = std::ssize(rewards) - State::GetJsonProperty(StateKeys::rewardNumber);
  if (unseenCount <= 0) return std::nullopt;

  const bool isPlural = unseenCount > 1;
  ShowRewardsButton(isPlural);
  return isPlural ? Terms::messageNewRewardMultiple() : Terms::messageNewRewardSingle();
}

std::optional<std::string> LZMessageManager::AnnounceEarnedBadges() {
  const int earnedCount = std::exchange(BadgeManager::badgesEarnedBetweenLZViews, 0);
  if (earnedCount <= 0) return std::nullopt;

  const bool isPlural = earnedCount > 1;
  ShowBadgesButton(isPlural);
  const int wording = Random::Whole(1, 4);
  return ILocalizationManager::GetTranslation(
      fmt::format("messageBadgeEarned{}{}", isPlural ? "Multiple" : "", wording));
}

// Tells the child that there are new badges to earn, unless they have been told before or have opened the badges since.
std::optional<std::string> LZMessageManager::AnnounceNewBadges() {
  const auto lastChecked = ParseDateTime(CurrentStateManager::GetJsonProperty("badgesLastChecked", productSection, ""));
  const DateTime latestBadgesAdded = MakeDateTime(2022, 3, 24, 13);
  const bool knowsNewBadges = lastChecked && *lastChecked >= latestBadgesAdded;
  if (knowsNewBadges && !isShowingNewBadges) return std::nullopt;

  // Keep showing this for one whole visit, even if the message is refreshed. After that, other messages get their turn.
  isShowingNewBadges = true;
  SaveBadgesCheckedTime();
  ShowBadgesButton(/*isPlural=*/true);
  return Terms::messageNewBadges();
}

bool LZMessageManager::AreFriendsUnlocked() const {
  const Ref<SceneObject> menu = object->GetInParents<MainMenuNavigation>()->object;
  const Ref<FriendsMenuButton> friends = menu->GetInSubtree<FriendsMenuButton>(true);
  if (!UserManager::HasAccount() || !friends) return false;
  return friends->newsfeedUnlocked || friends->leaderboardsUnlocked || friends->secretFilesUnlocked;
}

std::vector<std::string> LZMessageManager::GetAllAlternativeMessages(const std::string& text) {
  std::vector<std::string> messages;
  for (const std::string& line : Chars::Split(text, "\n"))
    if (!Chars::IsBlank(line)) messages.emplace_back(Chars::Trim(line));
  return messages;
}

std::string LZMessageManager::GetRandomMessage(const std::vector<std::string>& messages) {
  return messages.empty() ? "" : messages[Random::Whole(0, int(messages.size()))];
}

bool LZMessageManager::WasMessageShownToday(const std::string& messageType) {
  return CurrentStateManager::GetJsonProperty<int64_t>("dayMessageShown_" + messageType, productSection) ==
         Days::Today();
}

void LZMessageManager::SetMessageShownToday(const std::string& messageType) {
  CurrentStateManager::SetJsonProperty("dayMessageShown_" + messageType, Days::Today(), productSection);
}

// --- The button

void LZMessageManager::ShowLookNowButton(bool isPlural, std::function<void()> onPress) {
  messageAreaButton->label->SetText(isPlural ? Terms::buttonLookNowPlural() : Terms::buttonLookNow());
  messageAreaButton->button->onClick.Add(this, std::move(onPress));
  messageAreaButton->object->SetActive(true);
}

// Also refreshes the message if the child opens the rewards through the menu, because they're no longer news then.
void LZMessageManager::ShowRewardsButton(bool isPlural) {
  ShowLookNowButton(isPlural, [this] { GoToRewards(); });
  GetRewardsMenuButton().object->Get<Button>()->onClick.Add(this, [this] { RefreshMessage(); });
}

void LZMessageManager::ShowBadgesButton(bool isPlural) {
  ShowLookNowButton(isPlural, [this] { GoToBadges(); });
  GetBadgesMenuButton().onClick.Add(this, [this] { MarkBadgesAsSeen(); });
}

// Undoes what the functions above have done.
void LZMessageManager::RemoveButton() {
  messageAreaButton->object->SetActive(false);
  messageAreaButton->button->onClick.RemoveAllListeners();
  GetBadgesMenuButton().onClick.RemoveListenersOf(this);
  GetRewardsMenuButton().object->Get<Button>()->onClick.RemoveListenersOf(this);
}

Button& LZMessageManager::GetBadgesMenuButton() const {
  return *object->GetInParents<MainMenuNavigation>()->badgesMenuButton;
}

RewardsMenuButton& LZMessageManager::GetRewardsMenuButton() const {
  return *object->GetInParents<MainMenuNavigation>()->rewardsMenuButton->Get<RewardsMenuButton>();
}

Task<void> LZMessageManager::GoToRewards() {
  GetRewardsMenuButton().GoToRewardsScene();
  co_await RefreshMessage();
}

void LZMessageManager::GoToBadges() { GetBadgesMenuButton().Press(); }

void LZMessageManager::SaveBadgesCheckedTime() {
  CurrentStateManager::SetJsonProperty("badgesLastChecked", Culture::Invariant().FormatDate(Clock::Local()),
                                       productSection);
}

Task<void> LZMessageManager::MarkBadgesAsSeen() {
  isShowingNewBadges = false;
  SaveBadgesCheckedTime();
  co_await RefreshMessage();
}
