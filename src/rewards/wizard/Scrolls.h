// The two scrolls in the wizard's room: one shows the result of a mix, and the other describes a potion.
#pragma once

#include <optional>
#include <string>

#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/ui/View.h"
#include "rewards/wizard/Wizard.h"

class WizardScene;

class MixPotionScroll : public Component {
 public:
  Ref<Image> potionOneImage, potionTwoImage, potionThreeImage;
  Ref<Text> mixPotionMessage;

  void OpenPopup(const Picture& one, const Picture& two, const Picture& three, const std::string& message);
  void ClosePopup() { object->Get<View>()->Hide(); }

  FIELDS(potionOneImage, potionTwoImage, potionThreeImage, mixPotionMessage)
  ACTIONS(ClosePopup)
};

class PotionInfoScroll : public Component {
 public:
  Ref<WizardScene> wizardScene;
  Ref<Group> group;
  Ref<SceneObject> scrollImageMiddle;  // unrolls, and moves the two rolls with it
  Ref<Image> potionImage;
  Ref<Text> potionNameText, potionTypeText, potionUsesText, potionRarityText, potionTransformiumText;
  Ref<Text> potionDescriptionText;

  // Completes when the scroll has closed again.
  Task<void> OpenPopup(Potion potion, int uses, std::optional<Wizard> wizard);
  void ClosePopupOnClick() { isOpen = false; }

  FIELDS(group, scrollImageMiddle, potionImage, potionNameText, potionTypeText, potionUsesText, potionRarityText,
         potionTransformiumText, potionDescriptionText)
  ACTIONS(ClosePopupOnClick)

 private:
  bool isOpen = false;  // true until the child taps the open scroll

  void Describe(const Potion& potion, int uses, const std::optional<Wizard>& wizard);
};
