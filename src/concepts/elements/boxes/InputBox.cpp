#include "concepts/elements/boxes/InputBox.h"

COMPONENT(InputBox)

struct InputBoxColours {
  uint32_t stroke, label, expandButton;
};

static InputBoxColours ColoursOf(InputBox::Look look) {
  using enum InputBox::Look;
  switch (look) {
    case Normal: return {.stroke = 0x00CCFF, .label = 0x00437F, .expandButton = 0xCCF5FF};
    case Selected: return {.stroke = 0x0072E4, .label = 0x00284C, .expandButton = 0x33D6FF};
    case Hover: return {.stroke = 0x00CCFF, .label = 0x00437F, .expandButton = 0x33D6FF};
    case Correct: return {.stroke = 0x05D359, .label = 0x00284C, .expandButton = 0xCCF5FF};
    case Incorrect: return {.stroke = 0xFD4D6C, .label = 0x00284C, .expandButton = 0xCCF5FF};
  }
  return {};
}

Color InputBox::FillOf(Look look) const {
  if (look == Look::Selected) return selectedFill;
  return Color::Hex(look == Look::Hover ? 0xB3F0FF : 0xFFFFFF);
}

void InputBox::Show(Look look) {
  shown = look;
  const InputBoxColours colours = ColoursOf(look);
  fill->SetColor(FillOf(look));
  stroke->SetColor(Color::Hex(colours.stroke));
  label->SetColor(Color::Hex(colours.label));
  if (expandButtonFill) expandButtonFill->SetColor(Color::Hex(colours.expandButton));

  // The edge below the fill is thicker, like a button's, until the box is selected.
  constexpr float edge = 4, edgeBelow = 8;
  const float bottom = look == Look::Selected ? edge : edgeBelow;
  fill->object->SetOffsetsFromAnchors({.left = edge, .right = edge, .top = edge, .bottom = bottom});
  correctIcon->SetActive(look == Look::Correct);
  incorrectIcon->SetActive(look == Look::Incorrect);
}

void InputBox::OnPointerEnter(const PointerEvent& event) {
  if (shown == Look::Normal) Show(Look::Hover);
}

void InputBox::OnPointerExit(const PointerEvent& event) {
  if (shown == Look::Hover) Show(Look::Normal);
}
