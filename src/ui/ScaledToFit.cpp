#include "ui/ScaledToFit.h"

COMPONENT(ScaledToFit)

void ScaledToFit::Fit() {
  Vec2 room = object->Parent()->Size();
  if (room == fittedTo) return;
  fittedTo = room;
  object->SetScale(std::min({1.f, room.x / object->Width(), room.y / object->Height()}));
}
