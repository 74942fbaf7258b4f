#include "ui/ScaledToFit.h"

#include <algorithm>

COMPONENT(ScaledToFit)
COMPONENT(FillsAvailableSpace)

void ScaledToFit::Fit() {
  const Vec2 room = object->Parent()->Size();
  const Vec2 size = object->Size();
  if (room == fittedRoom && size == fittedSize) return;
  fittedRoom = room;
  fittedSize = size;

  const float widthScale = room.x / std::max(size.x, 1.f);
  const float heightScale = room.y / std::max(size.y, 1.f);
  object->SetScale(std::min({1.f, widthScale, heightScale}));
  if (level) object->SetAnchoredPosition({0, (*level - 0.5f) * SpareHeight()});
}

void ScaledToFit::SetLevel(float value) {
  level = value;
  fittedRoom = {};  // otherwise, Fit would do nothing
  Fit();
}

float ScaledToFit::SpareHeight() const { return object->Parent()->Height() - object->Height() * object->Scale().y; }
float ScaledToFit::RoomBelow() const { return level.value_or(0.5f) * SpareHeight() / object->Scale().y; }

void FillsAvailableSpace::LateUpdate() {
  const SceneObject& scaledObject = *object->GetInParents<ScaledToFit>()->object;
  const float scale = scaledObject.Scale().x;  // applies to this object, too, so it's divided out below
  const Vec2 size = scaledObject.Parent()->Size() / scale;
  const Vec2 position = -scaledObject.AnchoredPosition() / scale;
  if (object->Size() != size) object->SetSize(size);
  if (object->AnchoredPosition() != position) object->SetAnchoredPosition(position);
}
