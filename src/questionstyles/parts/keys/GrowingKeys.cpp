#include "questionstyles/parts/keys/GrowingKeys.h"

#include <algorithm>

#include "ui/ScaledToFit.h"

COMPONENT(GrowingKeys)

void GrowingKeys::LateUpdate() {
  constexpr float most = 240;  // makes the keys about square
  constexpr std::array rows = {"Row1", "Row2", "Row3", "Row4"};
  Ref<ScaledToFit> stage = object->GetInParents<ScaledToFit>();
  const float more = (stage ? std::min(stage->RoomBelow(), most) : 0) - grown;
  if (std::abs(more) < 0.5f) return;
  grown += more;
  object->SetAnchoredPosition(object->AnchoredPosition() - Vec2(0, more));

  auto grow = [&](SceneObject& key) { key.SetHeight(key.Height() + more / object->Scale().y / float(rows.size())); };
  for (const char* row : rows)
    for (const Ref<SceneObject>& key : object->Find(row)->Children()) grow(*key);
  grow(*object->Find("Done"));
}
