#include "rewards/ReceivedRewards.h"

#include <algorithm>

#include "rewards/Reward.h"
#include "rewards/RewardKeys.h"
#include "rewards/menu/RewardsScene.h"
#include "state/document/CurrentStateManager.h"

using State = CurrentStateManager;

// Returns true if the child bought the reward here after the backend's copy was last changed.
static bool WasBoughtSince(const Reward& received, const Reward& stored) {
  return received.statusId == RewardStatus::inShop && stored.statusId == RewardStatus::bought &&
         stored.updatedAt > received.updatedAt;
}

// Updates how many rewards the child knows about. If there are more than that, the learning zone announces new ones.
static void UpdateKnownRewardCount(const std::vector<Reward>& oldRewards, const std::vector<Reward>& rewards) {
  int storedCount = 0, storedPaidCount = 0, newPaidCount = 0;
  for (const Reward& reward : rewards) {
    const bool isPaid = reward.statusId != RewardStatus::inShop;
    const bool wasStored = std::ranges::count(oldRewards, reward.id, &Reward::id) > 0;
    if (wasStored) ++storedCount;
    if (wasStored && isPaid) ++storedPaidCount;
    if (!wasStored && isPaid) ++newPaidCount;
  }

  const int oldCount = State::GetJsonProperty(StateKeys::rewardNumber);
  // Forget rewards that no longer exist, or a new one that replaces one of them wouldn't be announced.
  const int stillKnownCount = std::min(oldCount, storedCount);
  // Rewards that were bought in another app before they arrive here aren't news.
  const int newCount = std::max(stillKnownCount, storedPaidCount) + newPaidCount;
  if (newCount != oldCount) State::SetJsonProperty(StateKeys::rewardNumber, newCount);
}

static Reward ToReward(const BackendData::Reward& record) {
  return {.id = record.id,
          .text = record.reward,
          .starsRequired = record.stars_required,
          .statusId = record.reward_status_id,
          .createdByUserType = record.created_by_user_type,
          .createdAt = record.created_at,
          .updatedAt = record.updated_at};
}

void StoreReceivedRewards(const std::vector<BackendData::Reward>& records) {
  const auto storedRewards = RewardsScene::JsonRewardsToRewards(State::GetJsonPropertyList(StateKeys::rewards));
  std::vector<Reward> rewards;
  for (const BackendData::Reward& record : records) {
    const Reward received = ToReward(record);
    Reward latest = received;
    for (const Reward& stored : storedRewards) {
      const bool isSame = stored.id == received.id;
      if (isSame && WasBoughtSince(received, stored)) latest = stored;  // the child mustn't pay for it twice
    }
    rewards.push_back(latest);
  }
  State::SetJsonProperty(StateKeys::rewards, rewards);
  UpdateKnownRewardCount(storedRewards, rewards);
}
