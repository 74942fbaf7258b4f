#include "ui/ScaledToFit.h"

#include <algorithm>

COMPONENT(ScaledToFit)
COMPONENT(FillsAvailableSpace)

void ScaledToFit::Fit() {
  Vec2 room = object->Parent()->Size(), size = object->Size();
  if (room == fittedRoom && size == fittedSize) return;
  fittedRoom = room;
  fittedSize = size;
  object->SetScale(std::min({1.f, room.x / std::max(size.x, 1.f), room.y / std::max(size.y, 1.f)}));
  if (level) object->SetAnchoredPosition({0, (*level - 0.5f) * SpareHeight()});
}

void ScaledToFit::SetLevel(float value) {
  level = value;
  fittedRoom = {};
  Fit();
}

float ScaledToFit::SpareHeight() const { return object->Parent()->Height() - object->Height() * object->Scale().y; }
float ScaledToFit::RoomBelow() const { return level.value_or(0.5f) * SpareHeight() / object->Scale().y; }

void FillsAvailableSpace::LateUpdate() {
  const SceneObject& stage = *object->GetInParents<ScaledToFit>()->object;
  Vec2 room = stage.Parent()->Size() / stage.Scale().x;
  Vec2 middle = -stage.AnchoredPosition() / stage.Scale().x;
  if (object->Size() != room) object->SetSize(room);
  if (object->AnchoredPosition() != middle) object->SetAnchoredPosition(middle);
}
