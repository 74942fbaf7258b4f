#include "ui/forms/SlideInputField.h"

#include <cmath>

#include "engine/objects/Stage.h"
#include "engine/tweens/Tween.h"

COMPONENT(SlideInputField)

void SlideInputField::SetUp() {
  canvasHeight = canvas->Height();
  containerStartPosY = container->LocalPosition().y;
  scrollRect = object->GetInSubtree<ScrollView>();
  aspectRatioFitter = object->Get<AspectFitter>();
}

void SlideInputField::LateUpdate() {
  if (inputFieldActive && activeInputField) MoveAboveKeyboard();
  else MoveBack();
}

void SlideInputField::MoveAboveKeyboard() {
  if (aspectRatioFitter) aspectRatioFitter->SetEnabled(false);
  if (LayoutArea) LayoutArea->SetIgnoreLayout(true);
  if (scrollRect) ScrollToField();

  // The distance from the bottom of the screen to just below the field.
  float fieldHeight =
      canvas->CanvasToLocal(activeInputField->Position()).y - activeInputField->Height() + canvasHeight / 2;
  if (!createTestKeyboard) relativeKeyboardHeight = float(GetRelativeKeyboardHeight(*canvas));
  if (fieldHeight < relativeKeyboardHeight) MoveTo(GetNewContainerYPos(fieldHeight, relativeKeyboardHeight));
}

void SlideInputField::ScrollToField() {
  SceneObject& row = *activeInputField->Parent();
  float depth = std::abs(row.LocalPosition().y);
  if (scrollRect->content->Parent()->Height() < depth)
    scrollRect->SetVerticalPosition(1 - (depth + row.Height() / 2) / scrollRect->content->Height());
}

void SlideInputField::MoveBack() {
  bool keyboardIsShown = loginKeyboard && loginKeyboard->IsShown();
  if (!keyboardIsShown && !Tweens::IsTweening(*container)) MoveTo(containerStartPosY);
}

// Ignores small differences, because they would make the form jitter.
void SlideInputField::MoveTo(float y) {
  if (std::abs(container->LocalPosition().y - y) > 5) Tweens::MoveLocalYTo(*container, y, 0.5f);
}

float SlideInputField::GetNewContainerYPos(float inputFieldHeight, float keyboardHeight) const {
  return keyboardHeight - inputFieldHeight + container->LocalPosition().y;
}

int SlideInputField::GetRelativeKeyboardHeight(const SceneObject& rect) const {
  return int(float(GetKeyboardHeight()) / (Stage::Size().y / rect.Height()));
}
