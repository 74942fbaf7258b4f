#include "engine/widgets/Pressable.h"

#include "engine/drawing/graphics/Group.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Clock.h"

COMPONENT(Pressable)

void Pressable::SetPressable(bool on) {
  if (pressable == on) return;
  pressable = on;
  ShowOff(!on);
  ShowState();
}

bool Pressable::TakesPresses() const {
  if (!pressable) return false;
  for (SceneObject* above = object.Get(); above; above = above->Parent())
    if (auto group = above->Get<Group>(); group && group->IsEnabled() && !group->takesPresses) return false;
  return true;
}

// Resets the state, because this may be a copy of a button that is being pressed.
void Pressable::Awake() {
  isDown = isInside = false;
  ShowOff(!pressable);
  ShowState(true);
}

void Pressable::OnEnable() { ShowState(true); }

void Pressable::OnDisable() {
  isDown = isInside = false;
  ShowState(true);
}

void Pressable::OnPointerEnter(const PointerEvent&) {
  isInside = true;
  ShowState();
}
void Pressable::OnPointerExit(const PointerEvent&) {
  isInside = false;
  ShowState();
}
void Pressable::OnPointerDown(const PointerEvent&) {
  isDown = isInside = true;
  ShowState();
}
void Pressable::OnPointerUp(const PointerEvent&) {
  isDown = false;
  ShowState();
}

// --- Appearance

void Pressable::SetColor(std::optional<Color>& member, std::optional<Color> color) {
  member = color;
  ShowState(true);
}

Ref<Graphic> Pressable::FaceGraphic() const {
  Ref<Graphic> graphic = face ? face->Get<Graphic>() : nullptr;
  return graphic ? graphic : object->Get<Graphic>();
}

std::optional<Color> Pressable::StateColor() const {
  std::optional<Color> wanted = isInside ? hoverColor : normalColor;
  if (IsPressed()) wanted = pressedColor;
  if (!TakesPresses()) wanted = offColor;
  return wanted ? wanted : normalColor;
}

// Fades the object and everything below it. Multiplies the group's opacity, because other code may have faded it, too.
void Pressable::ShowOff(bool off) {
  if (off == isFaded || offOpacity <= 0 || offOpacity >= 1) return;
  isFaded = off;
  auto group = object->GetOrAdd<Group>();
  group->SetOpacity(off ? group->Opacity() * offOpacity : group->Opacity() / offOpacity);
}

void Pressable::ShowState(bool atOnce) {
  changing.Stop();
  Ref<Graphic> graphic = FaceGraphic();
  std::optional<Color> color = StateColor();
  if (color && !normalColor && !colorAtRest && graphic) colorAtRest = graphic->GetColor();
  if (!color) color = colorAtRest;
  float sunkPart = face && IsPressed() && TakesPresses() ? 1 : 0;
  bool changes = sunk != sunkPart || (color && graphic && graphic->GetColor() != *color);
  if (!changes) return Arrive();
  if (!atOnce && fade > 0 && IsRunning()) {
    changing = Change(color, sunkPart);
    return;
  }
  if (color && graphic) graphic->SetColor(*color);
  Sink(sunkPart);
  Arrive();
}

void Pressable::Arrive() {
  if (!StateColor()) colorAtRest.reset();  // from now on, other code may change its colour
}

Routine Pressable::Change(std::optional<Color> color, float sunkPart) {
  Ref<Graphic> graphic = FaceGraphic();
  Color colorBefore = graphic ? graphic->GetColor() : Color();
  float sunkBefore = sunk;
  for (float time = 0; time < fade;) {
    co_await NextFrame();
    time += float(Clock::FrameLength());
    float part = std::min(time / fade, 1.f);
    if (color && graphic) graphic->SetColor(Lerp(colorBefore, *color, part));
    Sink(Lerp(sunkBefore, sunkPart, part));
  }
  Arrive();
}

// Moves only the bottom of the face down, over the edge. If the top moved, too, the edge would show above it.
void Pressable::Sink(float part) {
  if (part == sunk || !face) return;
  Edges offsets = face->Offsets();
  offsets.bottom += (sunk - part) * sink;
  face->SetOffsets(offsets);
  sunk = part;
}
