#include "exercise/tools/SquareParts.h"

#include "core/Util.h"
#include "engine/tasks/Waits.h"
#include "exercise/tools/MultiplicationSquare.h"

COMPONENT(MSTile)
COMPONENT(MSGroup)
COMPONENT(MSPan)
COMPONENT(MSColorPicker)

// --- A cell

void MSTile::SetHighlight(bool should) {
  isHighlighted = should;
  if (!should) return;
  const float strongerOpacity = highlightOverlay->Opacity() + 0.2f;
  highlightOverlay->SetOpacity(std::min(strongerOpacity, 0.6f));
}

void MSTile::ClearHighlight() {
  isHighlighted = false;
  highlightOverlay->SetOpacity(0);
}

void MSTile::SetColor(const Color& colour, int pattern) {
  overrideColor = colour;
  overridePattern = pattern;
  if (tileBack->GetColor() == colour) return;
  tileBack->SetColor(colour);
  tilePattern->SetPicture(Util::LoadImage("pattern" + std::to_string(pattern)));
  tilePattern->object->SetActive(true);
}

void MSTile::OnPointerDown(const PointerEvent&) {
  parent->startingType = type;
  Touch();
}

void MSTile::OnPointerUp(const PointerEvent&) { parent->startingType.reset(); }

void MSTile::OnPointerEnter(const PointerEvent&) {
  const bool isSwiping = parent->startingType.has_value();
  if (!isSwiping) return;
  // A swipe that began on the products doesn't change the headings, and vice versa.
  const bool beganOnProduct = parent->startingType == Type::Internal;
  const bool isProduct = type == Type::Internal;
  if (beganOnProduct == isProduct) Touch();
}

void MSTile::Touch() {
  if (type == Type::Internal) SetColor(parent->currentColor, parent->currentPattern);
  parent->UpdateTiles(number, type, !isHighlighted);
}

// --- Panning

// Panning also starts when a finger slides onto the button.
void MSPan::OnPointerEnter(const PointerEvent&) {
  if (Input::IsFingerDown()) Hold();
}

void MSPan::Hold() {
  if (!repeating.IsRunning()) repeating = Repeat();
}

Routine MSPan::Repeat() {
  constexpr double framesPerSecond = 60;
  constexpr double maxWait = 50, minWait = 10, reduction = 10;  // in frames
  double wait = maxWait;
  do {
    onPan.Call();
    wait = std::max(wait - reduction, minWait);
    co_await Seconds(wait / framesPerSecond);
  } while (Input::IsFingerDown());
}

// Selects the colour on release, because the popup then closes. If it closed on press, an arrow might appear under the
// finger and start panning.
void MSColorPicker::OnPointerClick(const PointerEvent&) {
  object->GetInParents<MultiplicationSquare>()->SetColor(overrideColor, pattern);
}
