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

  // Local positions are measured from the middle of the canvas, but the keyboard's height from its bottom.
  const float fieldPosition = canvas->CanvasToLocal(activeInputField->Position()).y;
  const float heightBelowField = fieldPosition - activeInputField->Height() + canvasHeight / 2;
  if (!createTestKeyboard) relativeKeyboardHeight = float(GetRelativeKeyboardHeight(*canvas));
  const bool isCovered = heightBelowField < relativeKeyboardHeight;
  if (isCovered) MoveTo(GetNewContainerYPos(heightBelowField, relativeKeyboardHeight));
}

void SlideInputField::ScrollToField() {
  const SceneObject& row = *activeInputField->Parent();
  const SceneObject& content = *scrollRect->content;
  const float depth = std::abs(row.LocalPosition().y);  // from the top of the content
  const bool isOutside = content.Parent()->Height() < depth;
  if (!isOutside) return;
  const float fractionFromTop = (depth + row.Height() / 2) / content.Height();
  scrollRect->SetVerticalPosition(1 - fractionFromTop);  // 1 is the top
}

void SlideInputField::MoveBack() {
  const bool isLoginKeyboardShown = loginKeyboard && loginKeyboard->IsShown();
  if (!isLoginKeyboardShown && !Tweens::IsTweening(*container)) MoveTo(containerStartPosY);
}

// Ignores small differences, because they would make the form jitter.
void SlideInputField::MoveTo(float y) {
  constexpr float minDistance = 5, seconds = 0.5f;
  if (std::abs(container->LocalPosition().y - y) > minDistance) Tweens::MoveLocalYTo(*container, y, seconds);
}

float SlideInputField::GetNewContainerYPos(float inputFieldHeight, float keyboardHeight) const {
  return keyboardHeight - inputFieldHeight + container->LocalPosition().y;
}

int SlideInputField::GetRelativeKeyboardHeight(const SceneObject& rect) const {
  const float screenUnitsPerRectUnit = Stage::Size().y / rect.Height();
  return int(float(GetKeyboardHeight()) / screenUnitsPerRectUnit);
}
