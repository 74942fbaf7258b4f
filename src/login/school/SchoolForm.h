// What the two forms of a school's sign-in share: one card with pages on it, and one Next and one Back for all pages.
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
  Ref<SceneObject> goPlate;  // below Next
  Ref<ChoiceModal> choiceModal;

  // In place of the actions of the page before.
  void SetUpButtons(std::function<void()> nextAction, std::function<void()> backAction, bool nextButtonInteractable,
                    bool showNextButton, bool showBackButton = true);
  static std::vector<Color> ClassCodeBackgroundColors(float saturation);  // one for each product
  static void ToggleAvatarMessage(const View& view, float visibility);

  FIELDS(nextButton, backButton, goPlate, choiceModal)

 protected:
  void SetUpPages(std::initializer_list<Ref<View>> all);
  void ShowPage(const Ref<View>& page);  // and no other
  static void PaintInProductColour(Graphic& background, Shadow& shadow);
  static void StoreClass(const Json& school, const std::string& className, int classId);  // in the document
  // Offline it says so instead.
  void ShowError(const std::string& message, Callback<> then = {});

 private:
  std::vector<Ref<View>> pages;
};
