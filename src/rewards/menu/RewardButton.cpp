#include "rewards/menu/RewardButton.h"

#include "core/BuildSettings.h"
#include "localisation/Terms.h"
#include "rewards/menu/RewardsScene.h"

COMPONENT(RewardButton)
COMPONENT(RewardModal)

void RewardButton::AddReward(const std::string& message, int cost, int status, Callback<> onClick) {
  messageLabel->SetText(message);
  costLabel->SetText(std::to_string(cost));
  buttonBehaviour = std::move(onClick);
  wellDoneLabel->SetColor(RewardsScene::TextColour());
  costLabel->SetColor(RewardsScene::TextColour());

  const bool isTooDear = RewardsScene::IsTooDear(status, cost);
  if (isTooDear) return wellDoneLabel->SetText(Terms::labelNotEnoughStars());  // the tile stays grey

  const int productId = BuildSettings::Instance->productId;
  background->SetColor(BrandColor::appColours.at(productId));
  SetBackgroundStars(productId);
  ShowStatus(status);
}

void RewardButton::ShowStatus(int status) {
  const bool isInShop = status == RewardStatus::inShop;
  const bool isBought = status == RewardStatus::bought;
  const bool isUsed = status == RewardStatus::used;
  const bool isPaid = isBought || isUsed;
  if (isInShop) wellDoneLabel->SetText(Terms::labelReadyToPurchase());
  if (isBought) wellDoneLabel->SetText(Terms::labelReadyToUse());
  starImage->SetActive(!isPaid);
  costLabel->object->SetActive(!isPaid);
  messageLabel->object->SetActive(!isUsed);
  wellDoneLabel->object->SetActive(!isUsed);
  usedLabelContainer->SetActive(isUsed);
  usedOverlay->SetActive(isUsed);
}

void RewardButton::SetBackgroundStars(int productId) {
  const int shownIndex = productId - 1;
  for (size_t i = 0; i < backgroundStars.size(); ++i) backgroundStars[i]->SetActive(int(i) == shownIndex);
}

void RewardModal::ShowReward(const Reward& reward, Content content) {
  rewardText->SetText(reward.text);
  cost->SetText(std::to_string(reward.starsRequired));
  creator->SetText("");  // because UpdateCreatorLabel only names parents and teachers
  RewardsScene::UpdateCreatorLabel(reward, *creator);
  for (const Ref<Text>& text : {title, rewardText, creator, cost}) text->SetColor(RewardsScene::TextColour());

  const size_t productIndex = size_t(BuildSettings::Instance->productId - 1);
  if (productIndex < backgroundStarsSprites.size()) backgroundStars->SetPicture(backgroundStarsSprites[productIndex]);
  ShowPopup(std::move(content));
}
