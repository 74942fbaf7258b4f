#include "concepts/elements/boxes/InputBox.h"

COMPONENT(InputBox)

void InputBox::Show(Look look) {
  struct Colours {
    uint32_t fill, stroke, label, expandButton;
  };
  constexpr Colours looks[] = {{0xFFFFFF, 0x00CCFF, 0x00437F, 0xCCF5FF},   // normal
                               {0xFFFFFF, 0x0072E4, 0x00284C, 0x33D6FF},   // selected; uses `selectedFill` instead
                               {0xB3F0FF, 0x00CCFF, 0x00437F, 0x33D6FF},   // hover
                               {0xFFFFFF, 0x05D359, 0x00284C, 0xCCF5FF},   // correct
                               {0xFFFFFF, 0xFD4D6C, 0x00284C, 0xCCF5FF}};  // incorrect
  const Colours& colours = looks[int(look)];
  shown = look;
  fill->SetColor(look == Look::Selected ? selectedFill : Color::Hex(colours.fill));
  stroke->SetColor(Color::Hex(colours.stroke));
  label->SetColor(Color::Hex(colours.label));
  if (expandButtonFill) expandButtonFill->SetColor(Color::Hex(colours.expandButton));
  fill->object->SetOffsetsFromAnchors({4, 4, 4, look == Look::Selected ? 4.f : 8.f});
  correctIcon->SetActive(look == Look::Correct);
  incorrectIcon->SetActive(look == Look::Incorrect);
}

void InputBox::OnPointerEnter(const PointerEvent& event) {
  if (shown == Look::Normal) Show(Look::Hover);
}

void InputBox::OnPointerExit(const PointerEvent& event) {
  if (shown == Look::Hover) Show(Look::Normal);
}
