// The rewards that adults promise: one tab has those to buy with stars, the other those that the child has bought.
#pragma once

#include <optional>
#include <vector>

#include "engine/objects/Layouts.h"
#include "engine/ui/ScrollView.h"
#include "engine/values/DateTime.h"
#include "engine/values/Json.h"
#include "flow/menu/MainMenuView.h"
#include "rewards/menu/RewardButton.h"
#include "ui/dialogs/OkPopup.h"

class RewardsScene : public MainMenuView {
 public:
  enum class Tab { RewardShop, Purchased };
  static constexpr int parentUserTypeId = 5;
  static constexpr std::array teacherUserTypeIds = {3, 7, 8};

  Template rewardTemplate, rewardUnavailableTemplate;
  Ref<SceneObject> rewardShopTab, purchasedTab, rewardShopTabContent, purchasedTabContent;
  Ref<SceneObject> rewardShopTabIndicator, purchasedTabIndicator;
  Ref<ScrollView> scrollArea;
  Ref<Text> starsText, noRewardsPurchasedText;
  Ref<SceneObject> noRewardsMessage, rewardsMessage, noRewardsPurchased;
  Ref<OkPopup> okPopup;
  Ref<RewardModal> rewardInfoModal;  // also asks whether to buy
  Ref<RewardModal> rewardUnavailableModal, purchaseSuccessfulModal;

  static std::vector<Reward> JsonRewardsToRewards(const std::vector<Json>& jsonRewardList);
  static std::vector<Json> RewardsToJsonRewards(const std::vector<Reward>& rewards);
  // Keeps one reward per ID, the one with the latest status: used, or else bought, or else in the shop.
  static std::vector<Json> RemoveDuplicateRewards(const std::vector<Json>& jsonRewardList);
  static void UpdateCreatorLabel(const Reward& reward, Text& label);
  static Color TextColour();
  static bool IsTooDear(int status, int cost);

  void LoadRewards();
  void SwitchActiveTab(Tab tab);
  void OnVisibilityChanged();

  void Awake() override;

  FIELDS(rewardTemplate, rewardUnavailableTemplate, rewardShopTab, purchasedTab, rewardShopTabContent,
         purchasedTabContent, rewardShopTabIndicator, purchasedTabIndicator, scrollArea, starsText,
         noRewardsPurchasedText, noRewardsMessage, rewardsMessage, noRewardsPurchased, okPopup, rewardInfoModal,
         rewardUnavailableModal, purchaseSuccessfulModal)
  ACTIONS(SwitchActiveTab)

 private:
  std::optional<UtcTime> shownAt;
  bool isBuying = false;

  void EndVisit();
  void AddRewardsToGrid();
  void ShowShopIfItHasNewRewards(int rewardCount);
  void UpdateEmptyMessages(bool hasRewards);
  void InstantiateReward(const Reward& reward);
  void ShowRewardInfoModal(const Reward& reward);
  void ShowRewardUnavailableModal(const Reward& reward);
  void AskToBuy(const Reward& reward);
  Task<void> ConfirmPurchase(Reward reward);
  void ShowPurchaseError();
  Routine PlayPurchasedShineEffect();
};
