#include "login/parts/BesideCharacter.h"

#include "engine/objects/Stage.h"

COMPONENT(BesideCharacter)

static constexpr float minWidthForBoth = 1700, roomOfCharacter = 520, marginAlone = 104;

bool BesideCharacter::HasRoom() { return Stage::Size().x >= minWidthForBoth; }

void BesideCharacter::FitWidth() {
  Edges offsets = object->OffsetsFromAnchors();
  const float left = HasRoom() ? roomOfCharacter : marginAlone;
  if (offsets.left == left) return;
  offsets.left = left;
  object->SetOffsetsFromAnchors(offsets);
}
