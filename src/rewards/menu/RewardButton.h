// A reward on the rewards page: its tile, and the dialog with its details.
#pragma once

#include <string>

#include "engine/drawing/graphics/Effects.h"
#include "rewards/Reward.h"
#include "ui/dialogs/ChoiceModal.h"

namespace RewardStatus {
inline constexpr int inShop = 1, bought = 2, used = 3;
}

class RewardButton : public Component {
 public:
  Callback<> buttonBehaviour;
  Ref<Text> messageLabel, costLabel;
  Ref<Text> wellDoneLabel;  // says whether the reward can be bought or used
  Ref<SceneObject> starImage, usedLabelContainer, usedOverlay;
  Ref<Graphic> background;
  std::vector<Ref<SceneObject>> backgroundStars;  // one for each product
  Ref<Shine> recentlyPurchasedShineEffect;

  // Fills the tile.
  void AddReward(const std::string& message, int cost, int status, Callback<> onClick);
  void SetBackgroundStars(int productId);
  void RewardPressed() { buttonBehaviour.Call(); }

  FIELDS(messageLabel, costLabel, wellDoneLabel, starImage, usedLabelContainer, usedOverlay, background,
         backgroundStars, recentlyPurchasedShineEffect)
  ACTIONS(RewardPressed)

 private:
  void ShowStatus(int status);
};

class RewardModal : public ChoiceModal {
 public:
  Ref<Text> rewardText, creator, cost;
  Ref<Image> backgroundStars;
  std::vector<Picture> backgroundStarsSprites;  // one for each product

  void ShowReward(const Reward& reward, Content content);

  FIELDS(rewardText, creator, cost, backgroundStars, backgroundStarsSprites)
};
