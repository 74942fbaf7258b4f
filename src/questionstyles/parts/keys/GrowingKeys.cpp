#include "questionstyles/parts/keys/GrowingKeys.h"

#include <algorithm>

#include "ui/ScaledToFit.h"

COMPONENT(GrowingKeys)

void GrowingKeys::LateUpdate() {
  constexpr float maxGrowth = 240;  // makes the keys about square
  constexpr std::array rows = {"Row1", "Row2", "Row3", "Row4"};
  const Ref<ScaledToFit> stage = object->GetInParents<ScaledToFit>();
  const float possibleGrowth = stage ? std::min(stage->RoomBelow(), maxGrowth) : 0;
  const float change = possibleGrowth - grown;
  if (std::abs(change) < 0.5f) return;

  grown += change;
  object->SetAnchoredPosition(object->AnchoredPosition() - Vec2(0, change));  // keeps the top edge in place

  const float changeOfRow = change / object->Scale().y / float(rows.size());
  auto grow = [&](SceneObject& key) { key.SetHeight(key.Height() + changeOfRow); };
  for (const char* row : rows) {
    for (const Ref<SceneObject>& key : object->Find(row)->Children()) grow(*key);
  }
  grow(*object->Find("Done"));
}
