#include "engine/widgets/Pressable.h"

#include "engine/drawing/graphics/Group.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Clock.h"

COMPONENT(Pressable)

void Pressable::SetPressable(bool on) {
  if (pressable == on) return;
  pressable = on;
  SetDisabledLook(!on);
  UpdateAppearance();
}

bool Pressable::IsInteractable() const {
  if (!pressable) return false;
  for (const SceneObject* ancestor = object.Get(); ancestor; ancestor = ancestor->Parent()) {
    const auto group = ancestor->Get<Group>();
    const bool blocksPresses = group && group->IsEnabled() && !group->interactable;
    if (blocksPresses) return false;
  }
  return true;
}

// Resets the state, because this may be a copy of a button that is being pressed.
void Pressable::Awake() {
  isDown = isInside = false;
  SetDisabledLook(!pressable);
  UpdateAppearance(/*immediately=*/true);
}

void Pressable::OnEnable() { UpdateAppearance(/*immediately=*/true); }

void Pressable::OnDisable() {
  isDown = isInside = false;
  UpdateAppearance(/*immediately=*/true);
}

void Pressable::OnPointerEnter(const PointerEvent&) {
  isInside = true;
  UpdateAppearance();
}
void Pressable::OnPointerExit(const PointerEvent&) {
  isInside = false;
  UpdateAppearance();
}
void Pressable::OnPointerDown(const PointerEvent&) {
  isDown = isInside = true;
  UpdateAppearance();
}
void Pressable::OnPointerUp(const PointerEvent&) {
  isDown = false;
  UpdateAppearance();
}

// --- Appearance

void Pressable::SetColor(std::optional<Color>& member, std::optional<Color> color) {
  member = color;
  UpdateAppearance(/*immediately=*/true);
}

Ref<Graphic> Pressable::FaceGraphic() const {
  const Ref<Graphic> faceGraphic = face ? face->Get<Graphic>() : nullptr;
  return faceGraphic ? faceGraphic : object->Get<Graphic>();
}

std::optional<Color> Pressable::StateColor() const {
  std::optional<Color> color = isInside ? hoverColor : normalColor;
  if (IsPressed()) color = pressedColor;
  if (!IsInteractable()) color = disabledColor;
  return color ? color : normalColor;
}

// Dims the object and everything below it. Multiplies the group's opacity, because other code may have changed it, too.
void Pressable::SetDisabledLook(bool isDisabled) {
  const bool canDim = disabledOpacity > 0 && disabledOpacity < 1;
  if (isDisabled == isDimmed || !canDim) return;

  isDimmed = isDisabled;
  const auto group = object->GetOrAdd<Group>();
  if (isDisabled) group->SetOpacity(group->Opacity() * disabledOpacity);
  else group->SetOpacity(group->Opacity() / disabledOpacity);
}

// Returns the colour that the face should have now, or nothing if it already has its own. Without a normal colour,
// remembers the face's own colour before it is replaced, and returns to it afterwards.
std::optional<Color> Pressable::ChooseColor(const Ref<Graphic>& faceGraphic) {
  const std::optional<Color> stateColor = StateColor();
  const bool hidesOwnColor = stateColor && !normalColor;
  if (hidesOwnColor && !colorAtRest && faceGraphic) colorAtRest = faceGraphic->GetColor();
  return stateColor ? stateColor : colorAtRest;
}

void Pressable::UpdateAppearance(bool immediately) {
  changing.Stop();
  const Ref<Graphic> graphic = FaceGraphic();
  const std::optional<Color> newColor = ChooseColor(graphic);
  const float newSunkFraction = face && IsPressed() && IsInteractable() ? 1 : 0;

  const bool changesColor = newColor && graphic && graphic->GetColor() != *newColor;
  const bool changesAnything = changesColor || sunkFraction != newSunkFraction;
  if (!changesAnything) return ForgetColorIfAtRest();

  const bool isGradual = !immediately && fade > 0 && IsActiveAndEnabled();
  if (isGradual) {
    changing = Change(newColor, newSunkFraction);
    return;
  }
  if (newColor && graphic) graphic->SetColor(*newColor);
  SetSunkFraction(newSunkFraction);
  ForgetColorIfAtRest();
}

void Pressable::ForgetColorIfAtRest() {
  if (!StateColor()) colorAtRest.reset();  // from now on, other code may change its colour
}

Routine Pressable::Change(std::optional<Color> newColor, float newSunkFraction) {
  const Ref<Graphic> graphic = FaceGraphic();
  const Color colorBefore = graphic ? graphic->GetColor() : Color();
  const float sunkFractionBefore = sunkFraction;
  for (float time = 0; time < fade;) {
    co_await NextFrame();
    time += float(Clock::DeltaTime());
    const float progress = std::min(time / fade, 1.f);
    if (newColor && graphic) graphic->SetColor(Lerp(colorBefore, *newColor, progress));
    SetSunkFraction(Lerp(sunkFractionBefore, newSunkFraction, progress));
  }
  ForgetColorIfAtRest();
}

// Moves only the bottom of the face down, over the edge. If the top moved, too, the edge would show above it.
void Pressable::SetSunkFraction(float fraction) {
  if (fraction == sunkFraction || !face) return;
  Edges offsets = face->OffsetsFromAnchors();
  offsets.bottom += (sunkFraction - fraction) * sinkDepth;
  face->SetOffsetsFromAnchors(offsets);
  sunkFraction = fraction;
}
