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
  for (SceneObject* above = object.Get(); above; above = above->Parent())
    if (auto group = above->Get<Group>(); group && group->IsEnabled() && !group->interactable) return false;
  return true;
}

// Resets the state, because this may be a copy of a button that is being pressed.
void Pressable::Awake() {
  isDown = isInside = false;
  SetDisabledLook(!pressable);
  UpdateAppearance(true);
}

void Pressable::OnEnable() { UpdateAppearance(true); }

void Pressable::OnDisable() {
  isDown = isInside = false;
  UpdateAppearance(true);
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
  UpdateAppearance(true);
}

Ref<Graphic> Pressable::FaceGraphic() const {
  Ref<Graphic> graphic = face ? face->Get<Graphic>() : nullptr;
  return graphic ? graphic : object->Get<Graphic>();
}

std::optional<Color> Pressable::StateColor() const {
  std::optional<Color> wanted = isInside ? hoverColor : normalColor;
  if (IsPressed()) wanted = pressedColor;
  if (!IsInteractable()) wanted = disabledColor;
  return wanted ? wanted : normalColor;
}

// Fades the object and everything below it. Multiplies the group's opacity, because other code may have faded it, too.
void Pressable::SetDisabledLook(bool isDisabled) {
  if (isDisabled == isFaded || disabledOpacity <= 0 || disabledOpacity >= 1) return;
  isFaded = isDisabled;
  auto group = object->GetOrAdd<Group>();
  group->SetOpacity(isDisabled ? group->Opacity() * disabledOpacity : group->Opacity() / disabledOpacity);
}

void Pressable::UpdateAppearance(bool immediately) {
  changing.Stop();
  Ref<Graphic> graphic = FaceGraphic();
  std::optional<Color> color = StateColor();
  if (color && !normalColor && !colorAtRest && graphic) colorAtRest = graphic->GetColor();
  if (!color) color = colorAtRest;
  float sunkPart = face && IsPressed() && IsInteractable() ? 1 : 0;
  bool changes = sunkFraction != sunkPart || (color && graphic && graphic->GetColor() != *color);
  if (!changes) return ForgetColorIfAtRest();
  if (!immediately && fade > 0 && IsActiveAndEnabled()) {
    changing = Change(color, sunkPart);
    return;
  }
  if (color && graphic) graphic->SetColor(*color);
  SetSunkFraction(sunkPart);
  ForgetColorIfAtRest();
}

void Pressable::ForgetColorIfAtRest() {
  if (!StateColor()) colorAtRest.reset();  // from now on, other code may change its colour
}

Routine Pressable::Change(std::optional<Color> color, float sunkPart) {
  Ref<Graphic> graphic = FaceGraphic();
  Color colorBefore = graphic ? graphic->GetColor() : Color();
  float sunkBefore = sunkFraction;
  for (float time = 0; time < fade;) {
    co_await NextFrame();
    time += float(Clock::DeltaTime());
    float part = std::min(time / fade, 1.f);
    if (color && graphic) graphic->SetColor(Lerp(colorBefore, *color, part));
    SetSunkFraction(Lerp(sunkBefore, sunkPart, part));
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
