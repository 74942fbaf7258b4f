// Base class of the two forms for pupils: a card with several pages, which share one Next and one Back button.
#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

#include "engine/drawing/graphics/Effects.h"
#include "engine/ui/View.h"
#include "engine/values/Json.h"
#include "ui/dialogs/ChoiceModal.h"

class SchoolForm : public Component {
 public:
  Ref<CTAButton> nextButton, backButton;
  Ref<SceneObject> goPlate;  // behind the Next button
  Ref<ChoiceModal> choiceModal;

  // Replaces the actions of the previous page.
  void SetUpButtons(std::function<void()> nextAction, std::function<void()> backAction, bool nextButtonInteractable,
                    bool showNextButton, bool showBackButton = true);
  static std::vector<Color> ClassCodeBackgroundColors(float saturation);  // one for each product
  static void ToggleAvatarMessage(const View& view, float visibility);

  FIELDS(nextButton, backButton, goPlate, choiceModal)

 protected:
  void SetUpPages(std::initializer_list<Ref<View>> allPages);
  void ShowPage(const Ref<View>& page);  // hides the others
  static void ApplyProductColours(Graphic& background, Shadow& shadow);
  static void StoreClass(const Json& school, const std::string& className, int classId);  // in the child's document
  // If the app is offline, says so instead of showing the message.
  void ShowError(const std::string& message, Callback<> onClosed = {});

 private:
  std::vector<Ref<View>> pages;
};
