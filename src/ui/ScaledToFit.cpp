#include "ui/ScaledToFit.h"

#include <algorithm>

COMPONENT(ScaledToFit)
COMPONENT(FillsRoomAround)

void ScaledToFit::Fit() {
  Vec2 room = object->Parent()->Size(), size = object->Size();
  if (room == fittedRoom && size == fittedSize) return;
  fittedRoom = room;
  fittedSize = size;
  object->SetScale(std::min({1.f, room.x / std::max(size.x, 1.f), room.y / std::max(size.y, 1.f)}));
}

void FillsRoomAround::LateUpdate() {
  const SceneObject& stage = *object->GetAbove<ScaledToFit>()->object;
  Vec2 room = stage.Parent()->Size() / stage.Scale().x;
  if (object->Size() != room) object->SetSize(room);
}
