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
  tiles->Get<LayoutGroup>()->SetEnabled(false);
  std::vector<Ref<SceneObject>> mixed = tiles->Children();
  Shuffle(mixed);
  const Color colour = GetRandomIndex(BrandColor::tileColors);
  float tilt = 0;
  for (size_t i = 0; i < mixed.size(); ++i) {
    if (i % 2 == 0) tilt = float(Random::Whole(-40, 40));
    mixed[i]->Find("Half/Card")->Get<Graphic>()->SetColor(colour);
    if (i / 2 < values.size()) SetUp(*mixed[i], values[i / 2], tilt);
    else mixed[i]->SetActive(false);
  }
}

void QSMatch::SetUp(SceneObject& tile, const std::string& value, float tilt) {
  const size_t index = halves.size();
  const int right = Random::Whole(-5, 5), up = Random::Whole(-5, 15);
  TranslateLocally(tile, 6.f * right, 6.f * up);
  tile.SetRotation(tilt);
  LoadContent(*tile.Find("Half/Card/Content"), value);

  // Moves the mask to one side, and the card back to the middle, so that only half of the card shows.
  const Vec2 side((index % 2 == 0 ? 1 : -1) * tile.Find("Half")->Width() / 2, 0);
  tile.Find("Half")->SetAnchoredPosition(side);
  tile.Find("Half/Card")->SetAnchoredPosition(-side);

  Ref<DraggablePiece> piece = tile.Add<DraggablePiece>();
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

// Turns the dragged half and its partner upright while they touch.
void QSMatch::HighlightPartner(Half& dragged) {
  if (Tweens::IsTweening(*dragged.tile)) return;
  for (Half& partner : halves) {
    if (partner.matched || &partner == &dragged || partner.value != dragged.value) continue;
    if (Tweens::IsTweening(*partner.tile)) continue;
    const bool touch = Util::Intersects(*dragged.tile, *partner.tile);
    partner.ScaleTo(touch ? scaleModifier : 1, 0.2f);
    for (Half* half : {&dragged, &partner}) half->RotateTo(touch ? 0 : half->initialRotation, 0.2f);
    return;
  }
}

QSMatch::Half* QSMatch::DropTarget(const Half& dragged) {
  auto distance = [&](const Half& other) { return Util::GetDistanceBetween(*dragged.tile, *other.tile); };
  Half* nearest = nullptr;
  for (Half& other : halves) {
    if (other.matched || &other == &dragged || !Util::Intersects(*dragged.tile, *other.tile)) continue;
    if (!nearest || distance(other) < distance(*nearest)) nearest = &other;
  }
  return nearest;
}

void QSMatch::Drop(Half& dragged) {
  Half* target = DropTarget(dragged);
  if (target && target->value == dragged.value) return Join(dragged, *target);
  if (target) submitStatus = -1;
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
                               if (isLastPair) submitStatus = 1;
                             }};
  const float seconds = dragged.piece->FlyTo(*target.tile).Length();
  for (Half* half : {&dragged, &target}) {
    half->matched = true;
    half->piece->SetEnabled(false);
    half->tile->SetAsFirstSibling();  // so that a finished pair doesn't cover the remaining halves
    half->ScaleTo(scaleModifier, seconds);
    half->RotateTo(0, seconds);
  }
  After(seconds + 0.2, this, [this] { OnPairMatched(); });
}

void QSMatch::OnPairMatched() {
  if (++halfIteration != halves.size() / 2) return;
  whoosh->Play();
  for (Half& half : halves) Tweens::MoveTo(*half.tile, {-10, 10}, 1);
}
