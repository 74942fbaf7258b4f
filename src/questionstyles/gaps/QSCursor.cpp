#include "questionstyles/gaps/QSCursor.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/graphics/Group.h"
#include "engine/values/Chars.h"
#include "questionstyles/gaps/GapText.h"

QUESTION_STYLE(QSCursor, {"cursor", ProductTheme})

static std::string PieceWithOuterSpaces(const std::string& braced) {
  return Chars::ReplaceAll(Chars::ReplaceAll("/" + Chars::Trim(braced) + "/", "//", ""), "/", " ");
}

// Returns the piece's room, with the spaces around it. The room is narrower than usual, so that a punctuation mark
// stays close to its word.
static std::string PlaceholderWithOuterSpaces(const std::string& piece) {
  if (Chars::IsBlank(piece)) return " ";
  return (piece.starts_with(' ') ? " " : "") +
         GapParagraph::Room(GapParagraph::WidthInEms(Chars::Trim(piece)) + 0.25f) + (piece.ends_with(' ') ? " " : "");
}

void QSCursor::LoadQuestion(const Question& question) {
  GapText text(GapText::UnescapeLineBreaks(question.a));
  text.RemoveEmptyGaps(question.id, "/");
  std::vector<std::string>& words = paragraph->between = {""};
  std::vector<std::string> values;
  auto addGap = [&](const std::string& ideal) {
    correctPieces.push_back(ideal);
    words.emplace_back();
  };
  for (size_t i = 0; i < text.between.size(); ++i) {
    for (const std::string& word : Chars::Split(text.between[i], " ")) {
      if (word.empty()) continue;
      if (correctPieces.empty() || !words.back().empty()) addGap(" ");
      words.back() = word;
    }
    if (i < text.gaps.size()) addGap(values.emplace_back(PieceWithOuterSpaces(text.gaps[i])));
  }
  if (!words.back().empty()) addGap(" ");

  std::vector<std::string> solved;
  for (size_t gap = 0; gap < correctPieces.size(); ++gap) {
    solved.push_back(PlaceholderWithOuterSpaces(correctPieces[gap]));
    finalText += Chars::ReplaceAll(correctPieces[gap], " ", "") + words[gap + 1];
  }
  paragraph->ChooseFontSize(solved);
  Build(values);
  for (const Ref<DragTile>& tile : tiles) {
    tile->onTap = nullptr;
    ListenToPointer(*tile->object, PointerKind::Down, this,
                    [this](const PointerEvent& event) { ForwardToNearestTile(event); });
  }
}

// Returns what the gap contains. If a tile made for another gap also fits here, uses the spaces that belong here.
std::string QSCursor::Content(int gap) const {
  Ref<DragTile> tile = TileIn(gap);
  if (!tile) return " ";
  return Chars::Trim(tile->value) == Chars::Trim(correctPieces[gap]) ? correctPieces[gap] : tile->value;
}

std::string QSCursor::Filling(int gap) const { return PlaceholderWithOuterSpaces(Content(gap)); }

bool QSCursor::IsCorrect() const {
  std::string text;
  for (int gap = 0; gap < std::ssize(spaces); ++gap) text += Content(gap) + paragraph->between[gap + 1];
  return Chars::ReplaceAll(text, " ", "") == finalText;
}

// --- The finger

// The tiles of two neighbouring marks overlap in the text, so pass the touch on to the nearest tile.
void QSCursor::ForwardToNearestTile(const PointerEvent& event) {
  Ref<SceneObject> nearest = event.handler;
  for (const Ref<DragTile>& tile : tiles) {
    const SceneObject& other = *tile->object;
    if (tile->IsFlying() || !other.LocalRect().Contains(other.CanvasToLocal(event.position))) continue;
    if (Distance(other.Position(), event.position) < Distance(nearest->Position(), event.position))
      nearest = tile->object;
  }
  if (nearest != event.handler) event.TransferGestureTo(nearest);
}

// Returns the next gap on that side, or -1 if there's a word in between or another tile in that gap. The child can't
// tell two gaps apart if there's no word in between, because they look like a single space.
int QSCursor::FreeNeighbourGap(int gap, int side, const DragTile& tile) const {
  const int beside = gap + side;
  if (beside < 0 || beside >= std::ssize(spaces) || !paragraph->between[std::max(gap, beside)].empty()) return -1;
  const Ref<DragTile> there = TileIn(beside);
  return !there || there.Get() == &tile ? beside : -1;
}

// If another tile is already in the gap, returns the next gap on the finger's side instead, if possible.
int QSCursor::SpaceUnder(const DragTile& tile) const {
  const int nearest = NearestSpace(tile.FingerPosition(), gapDropDistance);
  const Ref<DragTile> there = nearest < 0 ? Ref<DragTile>() : TileIn(nearest);
  if (!there || there.Get() == &tile) return nearest;
  const int beside = FreeNeighbourGap(nearest, tile.FingerPosition().x < spaces[nearest]->Position().x ? -1 : 1, tile);
  return beside < 0 ? nearest : beside;
}

// Moves the tile to the gap that the dropped tile came from. If that one came from the rack, moves this tile to a free
// neighbouring gap, or else back to the rack.
void QSCursor::DisplaceTile(DragTile& tile, int space) {
  for (int side : {-1, 1})
    if (space < 0) space = FreeNeighbourGap(tile.index, side, tile);
  tile.MoveToPosition(space);
}

// Near the text, the dragged tile is translucent, so that the text shows through.
void QSCursor::OnTileDragged(DragTile& tile) {
  constexpr float opaqueFrom = 200;
  const float away = std::abs(tile.object->ConvertPointTo(*paragraph->object, {}).y);
  tile.object->GetOrAdd<Group>()->SetOpacity(std::clamp(away / opaqueFrom, 0.5f, 1.f));
  const int gap = SpaceUnder(tile);
  cursor->SetActive(gap >= 0);
  if (gap >= 0) cursor->SetPosition(spaces[gap]->Position());
}

void QSCursor::PositionSpaces() {
  TileRack::PositionSpaces();
  cursor->SetActive(false);
  for (const Ref<DragTile>& tile : tiles)
    if (!tile->IsHeld()) tile->object->GetOrAdd<Group>()->SetOpacity(1);
}
