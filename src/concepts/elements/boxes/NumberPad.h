// The keys that float beside a box while the child types into it. The page has one pad for numbers and one for
// fractions, and at most one of them is open.
#pragma once

#include "concepts/scrolling/Element.h"
#include "concepts/scrolling/around/Overlay.h"
#include "engine/input/DeviceKeyboard.h"
#include "engine/text/Text.h"

class CEFractionInput;
class CETextInput;

class INumberPad : public Overlay, public ReplacesDeviceKeyboard, public HandlesBeginDrag, public HandlesDrag {
 public:
  static constexpr float margin = 20;

  // Above the element, at the edge of the page or below: where it hides least of the task.
  void PositionToElement(Element& element);
  void SetX(float x) override;
  void SetY(float y) override;
  void LateUpdate() override;

  // The child can drag it about.
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

  // The keys
  virtual void KeyPressed(const std::string& value) {}
  virtual void DeletePressed() {}
  void AnswerPressed();
  void ClosePressed();

  ACTIONS(KeyPressed, DeletePressed, AnswerPressed, ClosePressed)

 protected:
  void OpenFor(Element& element);

 private:
  Ref<Element> served;
  bool isHintOpen = false;
  Vec2 placedFor;  // where it was then, on the canvas
  Vec2 offset;     // from the finger that drags

  Rect RectOf(const SceneObject& other) const;  // in the space of the pad's parent
  Rect FreeRoom() const;
  float Covered(const Element& element) const;
  float PositionForRest(Element& element);
};

class NumberPad : public INumberPad {
 public:
  Ref<Text> decimalPoint;

  void SetActiveTextInput(CETextInput& textInput);
  void Hide() override;
  void KeyPressed(const std::string& value) override;
  void DeletePressed() override;
  void PointPressed() { KeyPressed(decimalPoint->GetText()); }

  FIELDS(decimalPoint)
  ACTIONS(PointPressed)

 private:
  Ref<CETextInput> input;
};

class FractionNumberPad : public INumberPad {
 public:
  void SetActiveTextInput(CEFractionInput& fractionInput);
  void Hide() override;
  void KeyPressed(const std::string& value) override;
  void DeletePressed() override;
  void LeftPressed();
  void RightPressed();

  ACTIONS(LeftPressed, RightPressed)

 private:
  Ref<CEFractionInput> input;
};

// A real keyboard does the same.
namespace PadKeys {
std::string Digits(std::string_view signs = "");  // that went down in this frame, with these signs, as they were typed
// 1 for Tab, -1 with Shift, 0 without. The box to which it leads hears nothing of it.
int TakeTab();
}  // namespace PadKeys
