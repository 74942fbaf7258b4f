// Moves a form up while the device's keyboard would cover one of its fields, and back afterwards. The fields report in
// every frame whether they are being edited. Currently unused: no layout has this component.
#pragma once

#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"

class SlideInputField : public Component {
 public:
  OptionalRef<Showable> loginKeyboard;  // while it is shown, the form stays where it is
  Ref<SceneObject> canvas, container;   // the screen, and the form that moves
  OptionalRef<LayoutEntry> LayoutArea;
  OptionalRef<SceneObject> activeInputField;
  bool createTestKeyboard = false;  // simulates a keyboard of `relativeKeyboardHeight`, for developers
  bool inputFieldActive = false;
  OptionalRef<AspectFitter> aspectRatioFitter;
  OptionalRef<ScrollView> scrollRect;
  float canvasHeight = 0, containerStartPosY = 0;
  float relativeKeyboardHeight = 0;  // in canvas units

  void SetUp();
  int GetRelativeKeyboardHeight(const SceneObject& rect) const;
  int GetKeyboardHeight() const { return 0; }  // desktops have no on-screen keyboard
  float GetNewContainerYPos(float inputFieldHeight, float keyboardHeight) const;

  void Start() override { SetUp(); }
  void LateUpdate() override;

  FIELDS(loginKeyboard, canvas, container, LayoutArea, createTestKeyboard, relativeKeyboardHeight)

 private:
  void MoveAboveKeyboard();
  void MoveBack();
  void ScrollToField();
  void MoveTo(float y);
};
