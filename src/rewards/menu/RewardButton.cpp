#include "rewards/menu/RewardButton.h"

#include "core/BuildSettings.h"
#include "localisation/Terms.h"
#include "rewards/menu/RewardsScene.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(RewardButton)
COMPONENT(RewardModal)

void RewardButton::AddReward(const std::string& message, int cost, int status, Callback<> onClick) {
  const int productId = BuildSettings::Instance->productId;
  messageLabel->SetText(message);
  costLabel->SetText(std::to_string(cost));
  buttonBehaviour = std::move(onClick);
  wellDoneLabel->SetColor(RewardsScene::TextColour());
  costLabel->SetColor(RewardsScene::TextColour());
  if (status == RewardStatus::inShop && CurrentStateManager::GetJsonProperty(StateKeys::points) < cost)
    return wellDoneLabel->SetText(Terms::labelNotEnoughStars());

  background->SetColor(BrandColor::appColours.at(productId));
  SetBackgroundStars(productId);
  const bool isUsed = status == RewardStatus::used, isPaid = isUsed || status == RewardStatus::bought;
  if (status == RewardStatus::inShop) wellDoneLabel->SetText(Terms::labelReadyToPurchase());
  if (status == RewardStatus::bought) wellDoneLabel->SetText(Terms::labelReadyToUse());
  starImage->SetActive(!isPaid);
  costLabel->object->SetActive(!isPaid);
  messageLabel->object->SetActive(!isUsed);
  wellDoneLabel->object->SetActive(!isUsed);
  usedLabelContainer->SetActive(isUsed);
  usedOverlay->SetActive(isUsed);
}

void RewardButton::SetBackgroundStars(int productId) {
  for (size_t i = 0; i < backgroundStars.size(); ++i) backgroundStars[i]->SetActive(int(i) + 1 == productId);
}

void RewardModal::ShowReward(const Reward& reward, Content content) {
  rewardText->SetText(reward.text);
  cost->SetText(std::to_string(reward.starsRequired));
  RewardsScene::UpdateCreatorLabel(reward, *creator);
  for (const Ref<Text>& text : {title, rewardText, creator, cost}) text->SetColor(RewardsScene::TextColour());
  if (const size_t product = size_t(BuildSettings::Instance->productId - 1); product < backgroundStarsSprites.size())
    backgroundStars->SetPicture(backgroundStarsSprites[product]);
  ShowPopup(std::move(content));
}
