#include "ui/buttons/HoverColours.h"

COMPONENT(HoverTextButton)
COMPONENT(MultiObjectButtonHighlighter)

void HoverTextButton::Show(const Color& colour) {
  if (auto label = object->GetInSubtree<Text>()) label->SetColor(colour);
}

void MultiObjectButtonHighlighter::Start() {
  if (textObject) unhoveredTextColor = textObject->GetColor();
  if (iconObject) unhoveredImageColor = iconObject->GetColor();
  if (buttonObject) unhoveredButtonCover = buttonObject->Get<Image>()->GetColor();
  hasColours = true;
}

void MultiObjectButtonHighlighter::OnPointerEnter(const PointerEvent&) {
  Show(hoveredTextColor, hoveredImageColor, hoveredButtonColor);
}

void MultiObjectButtonHighlighter::ShowUnhovered() {
  if (hasColours) Show(unhoveredTextColor, unhoveredImageColor, unhoveredButtonCover);
}

void MultiObjectButtonHighlighter::Show(const Color& text, const Color& icon, const Color& button) {
  if (textObject) textObject->SetColor(text);
  if (iconObject) iconObject->SetColor(icon);
  if (buttonObject) buttonObject->Get<Image>()->SetColor(button);
}
