#include "ui/ScaledToFit.h"

COMPONENT(ScaledToFit)
COMPONENT(FillsRoomAround)

void ScaledToFit::Fit() {
  Vec2 room = object->Parent()->Size();
  if (room == fittedTo) return;
  fittedTo = room;
  object->SetScale(std::min({1.f, room.x / object->Width(), room.y / object->Height()}));
}

void FillsRoomAround::LateUpdate() {
  const SceneObject& stage = *object->GetAbove<ScaledToFit>()->object;
  Vec2 room = stage.Parent()->Size() / stage.Scale().x;
  if (object->Size() != room) object->SetSize(room);
}
