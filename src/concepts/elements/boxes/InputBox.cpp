#include "concepts/elements/boxes/InputBox.h"

COMPONENT(InputBox)

struct InputBoxColours {
  uint32_t fill, stroke, label, expandButton;
};

static InputBoxColours ColoursOf(InputBox::Look look) {
  using enum InputBox::Look;
  switch (look) {
    case Normal: return {.fill = 0xFFFFFF, .stroke = 0x00CCFF, .label = 0x00437F, .expandButton = 0xCCF5FF};
    case Selected: return {.fill = 0xFFFFFF, .stroke = 0x0072E4, .label = 0x00284C, .expandButton = 0x33D6FF};
    case Hover: return {.fill = 0xB3F0FF, .stroke = 0x00CCFF, .label = 0x00437F, .expandButton = 0x33D6FF};
    case Correct: return {.fill = 0xFFFFFF, .stroke = 0x05D359, .label = 0x00284C, .expandButton = 0xCCF5FF};
    case Incorrect: return {.fill = 0xFFFFFF, .stroke = 0xFD4D6C, .label = 0x00284C, .expandButton = 0xCCF5FF};
  }
  return {};
}

void InputBox::Show(Look look) {
  const InputBoxColours colours = ColoursOf(look);
  const bool isSelected = look == Look::Selected;
  shown = look;
  fill->SetColor(isSelected ? selectedFill : Color::Hex(colours.fill));  // each kind of box has its own selectedFill
  stroke->SetColor(Color::Hex(colours.stroke));
  label->SetColor(Color::Hex(colours.label));
  if (expandButtonFill) expandButtonFill->SetColor(Color::Hex(colours.expandButton));

  fill->object->SetOffsetsFromAnchors({4, 4, 4, isSelected ? 4.f : 8.f});
  correctIcon->SetActive(look == Look::Correct);
  incorrectIcon->SetActive(look == Look::Incorrect);
}

void InputBox::OnPointerEnter(const PointerEvent& event) {
  if (shown == Look::Normal) Show(Look::Hover);
}

void InputBox::OnPointerExit(const PointerEvent& event) {
  if (shown == Look::Hover) Show(Look::Normal);
}
