#include "login/parts/BesideCharacter.h"

#include "engine/objects/Stage.h"

COMPONENT(BesideCharacter)

static constexpr float minWidthForBoth = 1700, marginWithCharacter = 520, marginAlone = 104;

bool BesideCharacter::HasRoom() { return Stage::Size().x >= minWidthForBoth; }

void BesideCharacter::FitWidth() {
  Edges offsets = object->OffsetsFromAnchors();
  const float margin = HasRoom() ? marginWithCharacter : marginAlone;
  if (offsets.left == margin) return;
  offsets.left = margin;
  object->SetOffsetsFromAnchors(offsets);
}
