#include "ui/buttons/HoverButton.h"

#include "engine/ui/Layout.h"
#include "ui/buttons/ButtonPressEffect.h"

COMPONENT(HoverButton)

void HoverButton::Awake() {
  borderColor = border->GetColor();
  buttonDepth = ButtonPressEffect::DepthOf(*fill->object);
  hoverOverlay->SetEnabled(false);
}

void HoverButton::ButtonDown() { SetPressed(true); }
void HoverButton::ButtonUp() { SetPressed(false); }

// Moves the face and its overlay without an animation, because locked buttons look pressed from the start.
void HoverButton::SetPressed(bool pressed) {
  ButtonPressEffect::Show(*fill->object, *layout, buttonDepth, pressed, /*atOnce=*/true);
  const Edges face = fill->object->OffsetsFromAnchors();
  Edges overlay = hoverOverlay->object->OffsetsFromAnchors();
  overlay.left = face.left;
  overlay.bottom = face.bottom;
  hoverOverlay->object->SetOffsetsFromAnchors(overlay);
  LayoutNow(*object);
}

void HoverButton::OnPointerDown(const PointerEvent&) {
  if (button->IsPressable()) ButtonDown();
}
void HoverButton::OnPointerUp(const PointerEvent&) {
  if (button->IsPressable()) ButtonUp();
}
void HoverButton::OnPointerEnter(const PointerEvent&) {
  if (button->IsPressable()) hoverOverlay->SetEnabled(true);
}
void HoverButton::OnPointerExit(const PointerEvent&) { hoverOverlay->SetEnabled(false); }
