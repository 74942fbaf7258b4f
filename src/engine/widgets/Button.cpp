#include "engine/widgets/Button.h"

#include "engine/objects/Layouts.h"

COMPONENT(Button)
ELEMENT(button, "Button", "UIRoundedRect")

void Button::OnPointerClick(const PointerEvent&) {
  if (IsInteractable()) Press();
}
