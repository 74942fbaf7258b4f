#include "games/crossword/CrosswordTile.h"

#include "core/colours/Palette.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/tweens/Tween.h"
#include "games/crossword/Crossword.h"

COMPONENT(CrosswordBoardSpace)
COMPONENT(CrosswordTile)

void CrosswordBoardSpace::Hold(const Ref<CrosswordTile>& tile) {
  currentCrosswordTile = tile;
  active = !tile;
  label->SetText(tile ? tile->label->GetText() : "");
  background->SetColor(tile ? Palette::Current().speaker : Palette::surface);
}

bool CrosswordTile::CanMove() const { return interactable && crossword->interactionEnabled; }

void CrosswordTile::OnPointerDown(const PointerEvent& event) { dragOffset = object->Position() - event.position; }

// A tap doesn't move the tile, but the letter wobbles and there's a sound.
void CrosswordTile::OnPointerClick(const PointerEvent&) {
  SceneObject& visibleLetter = currentBoardSpace ? *currentBoardSpace->label->object : *label->object;
  if (!CanMove() || Tweens::IsTweening(visibleLetter)) return;
  Tweens::PunchRotation(visibleLetter, 20, 0.4f);
  crossword->poofSound->Play();
}

void CrosswordTile::OnBeginDrag(const PointerEvent& event) {
  if (!CanMove()) return event.CancelDrag();
  LeaveBoardSpace();
  background->drawOnTop = true;
  object->SetScale(1.15f);
}

void CrosswordTile::OnDrag(const PointerEvent& event) {
  if (CanMove()) object->SetPosition(event.position + dragOffset);
}

void CrosswordTile::OnEndDrag(const PointerEvent&) {
  background->drawOnTop = false;
  object->SetScale(1);
  if (!CanMove()) return;

  constexpr float maxDistance = 5;  // in world units
  const Ref<CrosswordBoardSpace> space = GetClosestBoardSpace();
  const bool isAtSpace =
      space && Distance(space->object->PositionInWorldUnits(), object->PositionInWorldUnits()) < maxDistance;
  if (isAtSpace) {
    MoveToBoardSpace(space);
    crossword->PlayPoofEffect(space->object->Position());
  } else {
    MoveToInitialPosition();
  }
  crossword->CheckAnswers();
}

Ref<CrosswordBoardSpace> CrosswordTile::GetClosestBoardSpace() const {
  const auto distanceTo = [this](const Ref<CrosswordBoardSpace>& space) {
    return Distance(space->object->Position(), object->Position());
  };
  Ref<CrosswordBoardSpace> closest;
  for (const Ref<CrosswordBoardSpace>& space : crossword->board) {
    if (!space->active) continue;
    if (!closest || distanceTo(space) < distanceTo(closest)) closest = space;
  }
  return closest;
}

void CrosswordTile::LeaveBoardSpace() {
  Tweens::StopTweensOf(*object);
  look->SetOpacity(1);
  isCorrect = false;
  if (currentBoardSpace) currentBoardSpace->Hold({});
  currentBoardSpace = {};
}

void CrosswordTile::MoveToBoardSpace(const Ref<CrosswordBoardSpace>& space) {
  LeaveBoardSpace();
  look->SetOpacity(0);
  currentBoardSpace = space;
  space->Hold(this);
  object->SetPosition(space->object->Position());
}

void CrosswordTile::MoveToInitialPosition() {
  LeaveBoardSpace();
  DONaturalLocalMove(*object, {});
}
