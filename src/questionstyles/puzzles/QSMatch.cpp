#include "questionstyles/puzzles/QSMatch.h"

#include <stdexcept>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"

QUESTION_STYLE(QSMatch, {"match"})

void QSMatch::LoadQuestion(const Question& question) {
  std::vector<std::string> values = {question.a, question.b, question.c, question.d};
  std::erase_if(values, [](const std::string& value) { return Chars::IsBlank(value); });
  if (values.empty()) throw std::invalid_argument("there is nothing to match");

  LayoutNow(*object);
  tiles->Get<LayoutGroup>()->SetEnabled(false);  // otherwise, the layout would undo the child's moves
  std::vector<Ref<SceneObject>> shuffledTiles = tiles->Children();
  Shuffle(shuffledTiles);
  const Color colour = GetRandomIndex(BrandColor::tileColors);

  // Each value gets two tiles with the same tilt.
  const size_t pairCount = shuffledTiles.size() / 2;
  for (size_t pair = 0; pair < pairCount; ++pair) {
    const float tilt = float(Random::Whole(-40, 40));
    for (const Ref<SceneObject>& tile : {shuffledTiles[2 * pair], shuffledTiles[2 * pair + 1]}) {
      tile->Find("Half/Card")->Get<Graphic>()->SetColor(colour);
      if (pair < values.size()) SetUp(*tile, values[pair], tilt);
      else tile->SetActive(false);
    }
  }
}

// Moves the mask to one side, and the card back to the middle, so that only half of the card shows. `side` is 1 for the
// right half and -1 for the left one.
static void ShowOneHalf(const SceneObject& tile, int side) {
  const Vec2 offset(side * tile.Find("Half")->Width() / 2, 0);
  tile.Find("Half")->SetAnchoredPosition(offset);
  tile.Find("Half/Card")->SetAnchoredPosition(-offset);
}

void QSMatch::SetUp(SceneObject& tile, const std::string& value, float tilt) {
  const size_t index = halves.size();
  constexpr float stepSize = 6;
  const int stepsRight = Random::Whole(-5, 5);
  const int stepsUp = Random::Whole(-5, 15);
  TranslateLocally(tile, stepSize * stepsRight, stepSize * stepsUp);
  tile.SetRotation(tilt);
  LoadContent(*tile.Find("Half/Card/Content"), value);

  const bool isFirstOfPair = index % 2 == 0;
  ShowOneHalf(tile, isFirstOfPair ? 1 : -1);

  const Ref<DraggablePiece> piece = tile.Add<DraggablePiece>();
  piece->onBeginDrag = {this, [this, index] { halves[index].ScaleTo(scaleModifier, 0.5f); }};
  piece->onDrag = {this, [this, index] { HighlightPartner(halves[index]); }};
  piece->onDrop = {this, [this, index] { Drop(halves[index]); }};
  halves.push_back({.tile = &tile, .piece = piece, .value = value, .initialRotation = tilt});
}

void QSMatch::Half::ScaleTo(float scale, float seconds) {
  scaling.Stop();
  scaling = Tweens::ScaleTo(*tile, scale, seconds);
}

void QSMatch::Half::RotateTo(float degrees, float seconds) {
  turning.Stop();
  turning = Tweens::RotateTo(*tile, degrees, seconds);
}

// Returns the free half that completes this one, or null if there's none, or if it's still moving.
QSMatch::Half* QSMatch::PartnerOf(const Half& dragged) {
  for (Half& other : halves) {
    const bool isPartner = &other != &dragged && other.value == dragged.value && !other.matched;
    if (isPartner && !Tweens::IsTweening(*other.tile)) return &other;
  }
  return nullptr;
}

// Turns the dragged half and its partner upright while they touch.
void QSMatch::HighlightPartner(Half& dragged) {
  constexpr float seconds = 0.2f;
  if (Tweens::IsTweening(*dragged.tile)) return;  // it's still growing or turning
  Half* partner = PartnerOf(dragged);
  if (!partner) return;

  const bool areTouching = Util::Intersects(*dragged.tile, *partner->tile);
  partner->ScaleTo(areTouching ? scaleModifier : 1, seconds);
  for (Half* half : {&dragged, partner}) half->RotateTo(areTouching ? 0 : half->initialRotation, seconds);
}

// Returns the nearest half under the dragged one, or null.
QSMatch::Half* QSMatch::DropTarget(const Half& dragged) {
  auto distanceTo = [&](const Half& other) { return Util::GetDistanceBetween(*dragged.tile, *other.tile); };
  Half* nearest = nullptr;
  for (Half& other : halves) {
    const bool isCandidate = !other.matched && &other != &dragged && Util::Intersects(*dragged.tile, *other.tile);
    if (!isCandidate) continue;
    if (!nearest || distanceTo(other) < distanceTo(*nearest)) nearest = &other;
  }
  return nearest;
}

void QSMatch::Drop(Half& dragged) {
  Half* target = DropTarget(dragged);
  const bool isOnPartner = target && target->value == dragged.value;
  if (isOnPartner) return Join(dragged, *target);

  if (target) MarkAnswer(false);
  // Undo what HighlightPartner has done.
  for (Half& half : halves) {
    if (half.matched) continue;
    half.ScaleTo(1, 0.5f);
    half.RotateTo(half.initialRotation, 0.5f);
  }
  dragged.flight = dragged.piece->FlyHome();
}

void QSMatch::Join(Half& dragged, Half& target) {
  target.flight.Complete();  // it may still be flying home
  const bool isLastPair = std::ranges::count(halves, false, &Half::matched) == 2;
  dragged.piece->onLanded = {this, [this, isLastPair] {
                               click->Play();
                               if (isLastPair) MarkAnswer(true);
                             }};
  const float flightSeconds = dragged.piece->FlyTo(*target.tile).Length();

  for (Half* half : {&dragged, &target}) {
    half->matched = true;
    half->piece->SetEnabled(false);
    half->tile->SetAsFirstSibling();  // so that a finished pair doesn't cover the remaining halves
    half->ScaleTo(scaleModifier, flightSeconds);
    half->RotateTo(0, flightSeconds);
  }
  After(flightSeconds + 0.2, this, [this] { OnPairMatched(); });
}

// Once all pairs have snapped together, the tiles fly off the screen.
void QSMatch::OnPairMatched() {
  ++halfIteration;
  const size_t pairCount = halves.size() / 2;
  if (halfIteration < pairCount) return;
  whoosh->Play();
  for (Half& half : halves) Tweens::MoveTo(*half.tile, {-10, 10}, 1);
}
