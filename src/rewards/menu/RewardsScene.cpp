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
#include "state/document/CurrentStateManager.h"

COMPONENT(RewardsScene)

namespace RewardShop {

using State = CurrentStateManager;
constexpr char dateFormat[] = "yyyy-MM-dd HH:mm:ss";

static std::vector<Reward> Stored() {
  return RewardsScene::JsonRewardsToRewards(State::GetJsonPropertyList(StateKeys::rewards));
}

static void MarkAsBought(int rewardId, const std::string& boughtAt) {
  std::vector<Reward> rewards = Stored();
  for (Reward& reward : rewards) {
    if (reward.id != rewardId) continue;
    reward.statusId = RewardStatus::bought;
    reward.updatedAt = boughtAt;
  }
  State::SetJsonProperty(StateKeys::rewards, RewardsScene::RewardsToJsonRewards(rewards));
}

// Not a member, because the child has to pay for what the backend has sold, even if they've left the page by then.
static Task<bool> Buy(Reward reward) {
  if (!UserManager::student) co_return false;
  const Student child = *UserManager::student;
  const auto reply = co_await NetworkManager::Instance->UpdateRewardStatus(child.id, child.api_token, reward.id);
  const bool isSameChild = UserManager::student && UserManager::student->id == child.id;
  if (reply.error || !isSameChild) co_return false;

  // The reward is already sold. If the balance doesn't cover the price any more, take what is left.
  const bool isPaid = SpendStars(reward.starsRequired);
  if (!isPaid) State::SetJsonProperty(StateKeys::points, 0);

  std::string boughtAt = reply.data.reward.updated_at;
  if (boughtAt.empty()) boughtAt = Culture::Invariant().FormatDate(Clock::Utc(), dateFormat);
  MarkAsBought(reward.id, boughtAt);
  AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
  AnalyticsManager::LogStarsSpent("rewards", reward.starsRequired);
  co_return true;
}

// Returns when the reward got its current status.
static int64_t TimeOfStatus(const Reward& reward) {
  const std::string& date = reward.statusId == RewardStatus::inShop ? reward.createdAt : reward.updatedAt;
  return ToUnixSeconds(ParseDateTimeExact(date, dateFormat).value_or(earliestDateTime));
}

}  // namespace RewardShop

// --- The stored list

// Ignores members that can't be read, for which FromJson would throw.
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
  const auto latestStatusFirst = [](const Reward& reward) {
    if (reward.statusId == RewardStatus::inShop) return 3;
    return reward.statusId == RewardStatus::bought ? 2 : 1;
  };
  const std::vector<Reward> rewards = ListQuery::OrderBy(JsonRewardsToRewards(jsonRewardList), latestStatusFirst);

  std::vector<Reward> kept;
  std::set<int> seenIds;
  for (const Reward& reward : rewards) {
    const bool isNew = seenIds.insert(reward.id).second;
    if (isNew) kept.push_back(reward);
  }
  return RewardsToJsonRewards(kept);
}

// --- The page

bool RewardsScene::IsTooDear(int status, int cost) { return status == RewardStatus::inShop && StarBalance() < cost; }

Color RewardsScene::TextColour() {
  constexpr const char* textColours[] = {"003D4C", "241239", "012A12", "331800"};  // one for each product
  const int productId = std::clamp(BuildSettings::Instance->productId, 1, 4);
  return Util::ColorFromHexValue(textColours[productId - 1]);
}

void RewardsScene::Awake() {
  object->Get<View>()->onVisibility.Add(this, [this](float) { OnVisibilityChanged(); });
}

void RewardsScene::OnVisibilityChanged() {
  const auto view = object->Get<View>();
  if (view->IsVisible()) shownAt = Clock::Utc();

  const bool hasJustClosed = view->IsHidden() && shownAt;
  if (hasJustClosed) EndVisit();
}

// Also saves the child, because the page has stored how many rewards they have seen.
void RewardsScene::EndVisit() {
  AnalyticsManager::LogTimeSpentOnPage("rewards", ToUnixSeconds(Clock::Utc()) - ToUnixSeconds(*shownAt));
  shownAt.reset();
  if (AppDelegate::Instance) AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
}

void RewardsScene::LoadRewards() {
  starsText->SetText(std::to_string(StarBalance()));
  AddRewardsToGrid();
}

void RewardsScene::AddRewardsToGrid() {
  for (const Ref<SceneObject>& content : {rewardShopTabContent, purchasedTabContent})
    for (const Ref<SceneObject>& tile : content->Children()) Destroy(tile);

  const auto newestFirst = [](const Reward& reward) { return -RewardShop::TimeOfStatus(reward); };
  const std::vector<Reward> rewards = ListQuery::OrderBy(RewardShop::Stored(), newestFirst);
  for (const Reward& reward : rewards) InstantiateReward(reward);

  ShowShopIfItHasNewRewards(int(rewards.size()));
  UpdateEmptyMessages(/*hasRewards=*/!rewards.empty());
  scrollArea->SetVerticalPosition(1);
}

// Compares the number of rewards with that of the last visit, and stores it for the next one.
void RewardsScene::ShowShopIfItHasNewRewards(int rewardCount) {
  const int knownRewards = CurrentStateManager::GetJsonProperty(StateKeys::rewardNumber);
  if (rewardCount > knownRewards) SwitchActiveTab(Tab::RewardShop);
  CurrentStateManager::SetJsonProperty(StateKeys::rewardNumber, rewardCount);
}

void RewardsScene::UpdateEmptyMessages(bool hasRewards) {
  const bool isShopEmpty = rewardShopTabContent->ChildCount() == 0;
  const bool isNothingBought = purchasedTabContent->ChildCount() == 0;
  noRewardsMessage->SetActive(isShopEmpty);
  rewardsMessage->SetActive(!isShopEmpty);
  noRewardsPurchasedText->SetText(hasRewards ? Terms::labelNoRewardsPurchased() : Terms::labelNoRewardsSet());
  noRewardsPurchased->SetActive(isNothingBought);
}

void RewardsScene::InstantiateReward(const Reward& reward) {
  const bool isInShop = reward.statusId == RewardStatus::inShop;
  const bool isTooDear = IsTooDear(reward.statusId, reward.starsRequired);
  const Template& tileTemplate = isTooDear ? rewardUnavailableTemplate : rewardTemplate;
  const Ref<SceneObject>& grid = isInShop ? rewardShopTabContent : purchasedTabContent;
  const auto tile = Instantiate<RewardButton>(tileTemplate, grid.Get());
  tile->object->name = "reward" + std::to_string(reward.id);

  const auto showDetails = [=, this] {
    if (isTooDear) ShowRewardUnavailableModal(reward);
    else ShowRewardInfoModal(reward);
  };
  tile->AddReward(reward.text, reward.starsRequired, reward.statusId, {this, showDetails});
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
  const bool isFromParent = reward.createdByUserType == parentUserTypeId;
  const bool isFromTeacher = std::ranges::count(teacherUserTypeIds, reward.createdByUserType) > 0;
  if (isFromParent) label.SetText(Terms::labelYourParent());
  else if (isFromTeacher) label.SetText(Terms::labelYourTeacher());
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
  Input::IgnorePressesFor(0.4);  // "Yes" and "No" appear under the finger
  const std::string question = reward.starsRequired == 1 ? Terms::messageBuyRewardForOneStar()
                                                         : Format(Terms::messageBuyReward(), reward.starsRequired);
  rewardInfoModal->ShowReward(reward, {.title = Terms::labelThisRewardIsFor(),
                                       .message = question,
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
  rewardInfoModal->ClosePopup(/*animate=*/false);
  if (!isBought) co_return ShowPurchaseError();

  LoadRewards();
  const auto viewPurchases = [this] {
    SwitchActiveTab(Tab::Purchased);
    PlayPurchasedShineEffect();
  };
  const std::string praise = "labelRewardHasBeenPurchased" + std::to_string(Random::Whole(1, 6));
  purchaseSuccessfulModal->ShowReward(reward, {.title = ILocalizationManager::GetTranslation(praise),
                                               .primaryLabel = Terms::buttonViewReward(),
                                               .primaryButtonOnClick = {this, viewPurchases}});
}

void RewardsScene::ShowPurchaseError() {
  const bool isOnline = NetworkManager::Instance->internetIsAvailable;
  const std::string message =
      isOnline ? Terms::messageSomethingWentWrongPleaseTryAgain() : Terms::messageFeatureUnavailableOffline();
  okPopup->ShowPopup({.title = Terms::labelError(), .message = message, .error = true});
}

Routine RewardsScene::PlayPurchasedShineEffect() {
  co_await Seconds(0.5);
  const Ref<SceneObject> newest = purchasedTabContent->Child(0);
  if (newest) newest->Get<RewardButton>()->recentlyPurchasedShineEffect->Play();
}
