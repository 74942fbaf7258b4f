#include "login/parts/BesideCharacter.h"

#include "engine/objects/Stage.h"

COMPONENT(BesideCharacter)

static constexpr float narrowestForBoth = 1700, roomOfCharacter = 520, marginAlone = 104;

bool BesideCharacter::HasRoomForBoth() { return Stage::Size().x >= narrowestForBoth; }

void BesideCharacter::FitWidth() {
  Edges offsets = object->Offsets();
  const float left = HasRoomForBoth() ? roomOfCharacter : marginAlone;
  if (offsets.left == left) return;
  offsets.left = left;
  object->SetOffsets(offsets);
}
