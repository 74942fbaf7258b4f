// A keypad that floats next to the box that the child is typing into. The page has one pad for numbers and one for
// fractions, and at most one of them is open.
#pragma once

#include <array>

#include "concepts/scrolling/Element.h"
#include "concepts/scrolling/around/Overlay.h"
#include "engine/input/DeviceKeyboard.h"
#include "engine/text/Text.h"

class CEFractionInput;
class CETextInput;

class INumberPad : public Overlay, public ReplacesDeviceKeyboard, public HandlesBeginDrag, public HandlesDrag {
 public:
  static constexpr float margin = 20;

  // Puts the pad near the element or at the edge of the page, wherever it covers least of the task.
  void PositionToElement(Element& element);
  void SetX(float x) override;
  void SetY(float y) override;
  void LateUpdate() override;

  // The child can drag the pad around.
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
  Vec2 servedElementPosition;  // the element's canvas position when the pad was placed
  Vec2 offset;                 // from the dragging finger to the pad

  Rect RectInPadParent(const SceneObject& other) const;  // in the coordinates of the pad's parent
  void MoveTo(Vec2 localPosition);
  Rect AvailableArea() const;
  std::array<Vec2, 7> PositionsAround(const Element& element) const;
  float CoveragePenalty(const Element& element) const;
  float PlaceForScrollEnd(Element& element);  // returns the CoveragePenalty there
  void MakeWayForHint();
  void FollowBox();
};

class NumberPad : public INumberPad {
 public:
  Ref<Text> decimalPoint;

  void SetActiveTextInput(CETextInput& textInput);
  void Hide() override;
  void KeyPressed(const std::string& value) override;
  void DeletePressed() override;
  void DecimalPointPressed() { KeyPressed(decimalPoint->GetText()); }

  FIELDS(decimalPoint)
  ACTIONS(DecimalPointPressed)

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

// Input from a physical keyboard.
namespace TypedKeys {
std::string Digits(std::string_view signs = "");  // returns the digits and `signs` typed in this frame, in order
// Returns 1 for Tab, -1 for Shift+Tab, or else 0. Consumes the key, so that the next box doesn't react to it.
int ConsumeTabDirection();
}  // namespace TypedKeys
