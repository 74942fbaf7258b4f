#include "rewards/menu/RewardsScene.h"

#include <algorithm>
#include <set>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/ListQueries.h"
#include "core/helpers/StringExtensions.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/View.h"
#include "engine/values/Random.h"
#include "flow/AppDelegate.h"
#include "localisation/terms/rewards.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "state/UserManager.h"

COMPONENT(RewardsScene)

namespace RewardShop {

using State = CurrentStateManager;
constexpr char dateFormat[] = "yyyy-MM-dd HH:mm:ss";

static int Balance() { return State::GetJsonProperty(StateKeys::points); }
static std::vector<Reward> Stored() {
  return RewardsScene::JsonRewardsToRewards(State::GetJsonPropertyList(StateKeys::rewards));
}

// Not a member, because the child has to pay for what the backend has sold, even if they've left the page by then.
static Task<bool> Buy(Reward reward) {
  if (!UserManager::student) co_return false;
  const Student child = *UserManager::student;
  const auto reply = co_await NetworkManager::Instance->UpdateRewardStatus(child.id, child.api_token, reward.id);
  if (reply.error || !UserManager::student || UserManager::student->id != child.id) co_return false;

  // The reward is already sold. If the balance doesn't cover the price any more, take what is left.
  if (!SpendStars("versioned", reward.starsRequired)) State::SetJsonProperty(StateKeys::points, 0);
  std::vector<Reward> all = Stored();
  for (Reward& stored : all) {
    if (stored.id != reward.id) continue;
    stored.statusId = RewardStatus::bought;
    stored.updatedAt = reply.data.reward.updated_at;
    if (stored.updatedAt.empty()) stored.updatedAt = Culture::Invariant().FormatDate(Clock::Utc(), dateFormat);
  }
  State::SetJsonProperty(StateKeys::rewards, RewardsScene::RewardsToJsonRewards(all));
  AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
  AnalyticsManager::LogStarsSpent("rewards", reward.starsRequired);
  co_return true;
}

}  // namespace RewardShop

// --- The stored list

std::vector<Reward> RewardsScene::JsonRewardsToRewards(const std::vector<Json>& jsonRewardList) {
  std::vector<Reward> rewards;
  for (const Json& json : jsonRewardList)
    rewards.push_back({json.Get("id", 0), json.Get("text", ""), json.Get("starsRequired", 0), json.Get("statusId", 0),
                       json.Get("createdByUserType", 0), json.Get("createdAt", ""), json.Get("updatedAt", "")});
  return rewards;
}

std::vector<Json> RewardsScene::RewardsToJsonRewards(const std::vector<Reward>& rewards) {
  std::vector<Json> list;
  for (const Reward& reward : rewards) list.push_back(ToJson(reward));
  return list;
}

std::vector<Json> RewardsScene::RemoveDuplicateRewards(const std::vector<Json>& jsonRewardList) {
  std::vector<Reward> rewards = JsonRewardsToRewards(jsonRewardList), kept;
  rewards = ListQuery::OrderBy(rewards, [](const Reward& reward) {
    return reward.statusId == RewardStatus::inShop ? 3 : reward.statusId == RewardStatus::bought ? 2 : 1;
  });
  std::set<int> seen;
  for (const Reward& reward : rewards)
    if (seen.insert(reward.id).second) kept.push_back(reward);
  return RewardsToJsonRewards(kept);
}

// --- The page

Color RewardsScene::TextColour() {
  constexpr const char* textColours[] = {"003D4C", "241239", "012A12", "331800"};
  return Util::ColorFromHexValue(textColours[std::clamp(BuildSettings::Instance->productId, 1, 4) - 1]);
}

void RewardsScene::Awake() {
  object->Get<View>()->onVisibility.Add(this, [this](float) { OnVisibilityChanged(); });
}

void RewardsScene::OnVisibilityChanged() {
  const auto view = object->Get<View>();
  if (view->IsVisible()) shownAt = Clock::Utc();
  if (!view->IsHidden() || !shownAt) return;
  AnalyticsManager::LogTimeSpentOnPage("rewards", ToUnixSeconds(Clock::Utc()) - ToUnixSeconds(*shownAt));
  shownAt.reset();
  if (AppDelegate::Instance) AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
}

void RewardsScene::LoadRewards() {
  starsText->SetText(std::to_string(RewardShop::Balance()));
  AddRewardsToGrid();
}

void RewardsScene::AddRewardsToGrid() {
  for (const Ref<SceneObject>& content : {rewardShopTabContent, purchasedTabContent})
    for (const Ref<SceneObject>& tile : content->Children()) Destroy(tile);

  std::vector<Reward> all = RewardShop::Stored();
  all = ListQuery::OrderBy(all, [](const Reward& reward) {
    const std::string& date = reward.statusId == RewardStatus::inShop ? reward.createdAt : reward.updatedAt;
    return -ToUnixSeconds(ParseDateTimeExact(date, RewardShop::dateFormat).value_or(earliestDateTime));  // newest first
  });
  for (const Reward& reward : all) InstantiateReward(reward);
  const bool hasNewOnes = std::ssize(all) > CurrentStateManager::GetJsonProperty(StateKeys::rewardNumber);
  if (hasNewOnes) SwitchActiveTab(Tab::RewardShop);
  CurrentStateManager::SetJsonProperty(StateKeys::rewardNumber, int(all.size()));

  noRewardsMessage->SetActive(rewardShopTabContent->ChildCount() == 0);
  rewardsMessage->SetActive(rewardShopTabContent->ChildCount() > 0);
  noRewardsPurchasedText->SetText(all.empty() ? Terms::labelNoRewardsSet() : Terms::labelNoRewardsPurchased());
  noRewardsPurchased->SetActive(purchasedTabContent->ChildCount() == 0);
  scrollArea->SetVerticalPosition(1);
}

void RewardsScene::InstantiateReward(const Reward& reward) {
  const bool isInShop = reward.statusId == RewardStatus::inShop;
  const bool isTooDear = isInShop && RewardShop::Balance() < reward.starsRequired;
  auto tile = Instantiate<RewardButton>(isTooDear ? rewardUnavailableTemplate : rewardTemplate,
                                        (isInShop ? rewardShopTabContent : purchasedTabContent).Get());
  tile->object->name = "reward" + std::to_string(reward.id);
  auto show = [=, this] { isTooDear ? ShowRewardUnavailableModal(reward) : ShowRewardInfoModal(reward); };
  tile->AddReward(reward.text, reward.starsRequired, reward.statusId, {this, show});
}

void RewardsScene::SwitchActiveTab(Tab tab) {
  const bool isShop = tab == Tab::RewardShop;
  rewardShopTab->SetActive(isShop);
  rewardShopTabIndicator->SetActive(isShop);
  purchasedTab->SetActive(!isShop);
  purchasedTabIndicator->SetActive(!isShop);
  scrollArea->content = isShop ? rewardShopTab : purchasedTab;
}

// --- The dialogs

void RewardsScene::UpdateCreatorLabel(const Reward& reward, Text& label) {
  if (reward.createdByUserType == parentUserTypeId) label.SetText(Terms::labelYourParent());
  else if (std::ranges::count(teacherUserTypeIds, reward.createdByUserType)) label.SetText(Terms::labelYourTeacher());
}

void RewardsScene::ShowRewardInfoModal(const Reward& reward) {
  if (isBuying) return;
  ChoiceModal::Content content{.title = Terms::labelThisRewardIsFor()};
  if (reward.statusId == RewardStatus::used) content.message = Terms::labelUsed();
  if (reward.statusId == RewardStatus::bought) content.message = Terms::labelReadyToUse();
  if (reward.statusId == RewardStatus::inShop) {
    content.primaryLabel = Terms::buttonGetReward();
    content.primaryColour = CTAButton::ColourTheme::Green;
    content.primaryButtonOnClick = {this, [=, this] { AskToBuy(reward); }};
    content.keepOpenOnPress = true;
  }
  rewardInfoModal->ShowReward(reward, content);
}

void RewardsScene::ShowRewardUnavailableModal(const Reward& reward) {
  rewardUnavailableModal->ShowReward(reward,
                                     {.title = Terms::labelThisRewardIsFor(), .message = Terms::labelNotEnoughStars()});
}

void RewardsScene::AskToBuy(const Reward& reward) {
  Input::IgnorePressesFor(0.4);  // the "Yes" button appears under the finger
  rewardInfoModal->ShowReward(
      reward, {.title = Terms::labelThisRewardIsFor(),
               .message = reward.starsRequired == 1 ? Terms::messageBuyRewardForOneStar()
                                                    : Format(Terms::messageBuyReward(), reward.starsRequired),
               .primaryLabel = Terms::buttonYes(),
               .secondaryLabel = Terms::buttonNo(),
               .primaryColour = CTAButton::ColourTheme::Green,
               .primaryButtonOnClick = {this, [=, this] { ConfirmPurchase(reward); }},
               .secondaryButtonOnClick = {this, [this] { rewardInfoModal->ClosePopup(); }},
               .keepOpenOnPress = true});
}

Task<void> RewardsScene::ConfirmPurchase(Reward reward) {
  if (isBuying) co_return;
  ScopedFlag busy(this, isBuying);
  rewardInfoModal->primaryButton->SetInteractable(false);
  const bool isBought = co_await RewardShop::Buy(reward);
  rewardInfoModal->primaryButton->SetInteractable(true);
  rewardInfoModal->ClosePopup(false);
  if (!isBought) {
    const bool isOnline = NetworkManager::Instance->internetIsAvailable;
    co_return okPopup->ShowPopup({.title = Terms::labelError(),
                                  .message = isOnline ? Terms::messageSomethingWentWrongPleaseTryAgain()
                                                      : Terms::messageFeatureUnavailableOffline(),
                                  .error = true});
  }

  LoadRewards();
  auto view = [this] {
    SwitchActiveTab(Tab::Purchased);
    PlayPurchasedShineEffect();
  };
  const std::string praise = "labelRewardHasBeenPurchased" + std::to_string(Random::Whole(1, 6));
  purchaseSuccessfulModal->ShowReward(reward, {.title = ILocalizationManager::GetTranslation(praise),
                                               .primaryLabel = Terms::buttonViewReward(),
                                               .primaryButtonOnClick = {this, view}});
}

Routine RewardsScene::PlayPurchasedShineEffect() {
  co_await Seconds(0.5);
  if (auto first = purchasedTabContent->Child(0)) first->Get<RewardButton>()->recentlyPurchasedShineEffect->Play();
}
