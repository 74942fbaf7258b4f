// Greets the child with the lesson's title once the page has been built, and then shrinks into the menu button.
#pragma once

#include "concepts/scrolling/around/TextSpeaker.h"
#include "engine/ui/Groups.h"
#include "ui/dialogs/ChoiceModal.h"

class ConceptTitleModal : public ChoiceModal {
 public:
  static constexpr float glowTime = 0.8f, moveTime = 0.35f, maxTopPadding = 120, minTopPadding = 80;

  Ref<Graphic> border, iconArea;
  Ref<Image> exerciseIcon;
  Ref<TextSpeaker> titleSpeaker;
  Ref<LayoutGroup> layoutGroup;

  using ChoiceModal::ShowPopup;
  // `whenClosed` is called however the dialog is closed. `iconOfExercise` may be empty, as not every exercise has one.
  void ShowPopup(const std::string& conceptTitle, const std::string& spokenTitle, Callback<> whenClosed,
                 const Picture& iconOfExercise);
  void ClosePopup(bool animate = true) override;
  void OnDisable() override;

  FIELDS(border, iconArea, exerciseIcon, titleSpeaker, layoutGroup)

 private:
  Callback<> onClosed;
  Tween hideSequence;

  void Decorate(const Picture& icon);
  void ShrinkInto(const SceneObject& menuButton, Graphic& glow);
};
