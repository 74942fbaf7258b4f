#include "questionstyles/gaps/QSCursor.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/graphics/Group.h"
#include "engine/values/Chars.h"

QUESTION_STYLE(QSCursor, {"cursor", ProductTheme})

// Adds a space on each side, unless there's a slash: "/," becomes "//,/", then ",/", and then ", ".
static std::string PieceWithOuterSpaces(const std::string& braced) {
  const std::string withSlashes = "/" + Chars::Trim(braced) + "/";
  const std::string withoutDoubleSlashes = Chars::ReplaceAll(withSlashes, "//", "");
  return Chars::ReplaceAll(withoutDoubleSlashes, "/", " ");
}

// Returns the piece's room, with the spaces around it. The room is narrower than usual, so that a punctuation mark
// stays close to its word.
static std::string PlaceholderWithOuterSpaces(const std::string& piece) {
  constexpr float margin = 0.25f;
  if (Chars::IsBlank(piece)) return " ";
  const std::string spaceBefore = piece.starts_with(' ') ? " " : "";
  const std::string spaceAfter = piece.ends_with(' ') ? " " : "";
  const float width = GapParagraph::WidthInEms(Chars::Trim(piece)) + margin;
  return spaceBefore + GapParagraph::Room(width) + spaceAfter;
}

// Makes a gap for each missing piece, and also for each space and at both ends, so that the child can't see where
// something is missing. Returns the missing pieces.
std::vector<std::string> QSCursor::AddGaps(const GapText& text) {
  paragraph->between = {""};
  std::vector<std::string> missingPieces;
  for (size_t i = 0; i < text.gaps.size(); ++i) {
    AddWords(text.between[i]);
    missingPieces.push_back(PieceWithOuterSpaces(text.gaps[i]));
    AddGap(missingPieces.back());
  }
  AddWords(text.between.back());
  if (!EndsWithGap()) AddGap(" ");
  return missingPieces;
}

void QSCursor::LoadQuestion(const Question& question) {
  GapText text(GapText::UnescapeLineBreaks(question.a));
  text.RemoveEmptyGaps(question.id, "/");
  const std::vector<std::string> missingPieces = AddGaps(text);
  finalText = TextWithoutSpaces(correctPieces);

  // The font size must leave room for the solved text.
  std::vector<std::string> solvedFillings;
  for (const std::string& piece : correctPieces) solvedFillings.push_back(PlaceholderWithOuterSpaces(piece));
  paragraph->ChooseFontSize(solvedFillings);
  Build(missingPieces);

  for (const Ref<DragTile>& tile : tiles) {
    tile->onTap = nullptr;  // a tap can't tell which gap is meant
    ListenToPointer(*tile->object, PointerKind::Down, this,
                    [this](const PointerEvent& event) { ForwardToNearestTile(event); });
  }
}

// Adds a gap at the end of the paragraph. The text after it is still empty.
void QSCursor::AddGap(const std::string& correctPiece) {
  correctPieces.push_back(correctPiece);
  paragraph->between.emplace_back();
}

// Adds the words with a gap before each of them, unless the paragraph already ends with a gap.
void QSCursor::AddWords(const std::string& text) {
  for (const std::string& word : Chars::Split(text, " ")) {
    if (word.empty()) continue;
    if (!EndsWithGap()) AddGap(" ");
    paragraph->between.back() = word;
  }
}

// Returns what the gap contains. If a tile made for another gap also fits here, uses the spaces that belong here.
std::string QSCursor::Content(int gap) const {
  const Ref<DragTile> tile = TileIn(gap);
  if (!tile) return " ";
  const bool fitsHere = Chars::Trim(tile->value) == Chars::Trim(correctPieces[gap]);
  return fitsHere ? correctPieces[gap] : tile->value;
}

std::string QSCursor::Filling(int gap) const { return PlaceholderWithOuterSpaces(Content(gap)); }

// Returns the paragraph with these pieces in its gaps.
std::string QSCursor::TextWithoutSpaces(const std::vector<std::string>& pieces) const {
  std::string text;
  for (size_t gap = 0; gap < pieces.size(); ++gap) text += pieces[gap] + paragraph->between[gap + 1];
  return Chars::ReplaceAll(text, " ", "");
}

// Spaces don't count, because two gaps without a word in between look the same to the child.
bool QSCursor::IsCorrect() const {
  std::vector<std::string> contents;
  for (int gap = 0; gap < std::ssize(spaces); ++gap) contents.push_back(Content(gap));
  return TextWithoutSpaces(contents) == finalText;
}

// --- The finger

// The tiles of two neighbouring marks overlap in the text, so pass the touch on to the nearest tile.
void QSCursor::ForwardToNearestTile(const PointerEvent& event) {
  Ref<SceneObject> nearest = event.handler;
  for (const Ref<DragTile>& tile : tiles) {
    const SceneObject& candidate = *tile->object;
    const bool isUnderFinger = candidate.LocalRect().Contains(candidate.CanvasToLocal(event.position));
    if (tile->IsFlying() || !isUnderFinger) continue;
    const bool isNearer =
        Distance(candidate.Position(), event.position) < Distance(nearest->Position(), event.position);
    if (isNearer) nearest = tile->object;
  }
  if (nearest != event.handler) event.TransferGestureTo(nearest);
}

bool QSCursor::IsFreeFor(const DragTile& tile, int gap) const {
  const Ref<DragTile> occupant = TileIn(gap);
  return !occupant || occupant.Get() == &tile;
}

// Returns the next gap on that side (-1: left, 1: right), unless there's a word in between or another tile in that gap.
// The child can't tell two gaps apart if there's no word in between, because they look like a single space.
std::optional<int> QSCursor::FreeNeighbourGap(int gap, int side, const DragTile& tile) const {
  const int neighbour = gap + side;
  if (neighbour < 0 || neighbour >= std::ssize(spaces)) return {};
  const int rightGap = std::max(gap, neighbour);
  const std::string& wordBetween = paragraph->between[rightGap];  // the text before that gap
  if (!wordBetween.empty() || !IsFreeFor(tile, neighbour)) return {};
  return neighbour;
}

// If another tile is already in the gap, returns the next gap on the finger's side instead, if possible.
int QSCursor::SpaceUnder(const DragTile& tile) const {
  const Vec2 finger = tile.FingerPosition();
  const int nearest = NearestSpace(finger, gapDropDistance);
  if (nearest < 0 || IsFreeFor(tile, nearest)) return nearest;
  const bool isFingerOnLeft = finger.x < spaces[nearest]->Position().x;
  const int side = isFingerOnLeft ? -1 : 1;
  return FreeNeighbourGap(nearest, side, tile).value_or(nearest);
}

// Moves the tile to the gap that the dropped tile came from. If that one came from the rack, moves this tile to a free
// neighbouring gap, or else back to the rack.
void QSCursor::DisplaceTile(DragTile& tile, int freedGap) {
  constexpr int rack = -1;
  if (freedGap != rack) return tile.MoveToPosition(freedGap);
  std::optional<int> freeGap = FreeNeighbourGap(tile.index, -1, tile);
  if (!freeGap) freeGap = FreeNeighbourGap(tile.index, 1, tile);
  tile.MoveToPosition(freeGap.value_or(rack));
}

// Near the text, the dragged tile is translucent, so that the text shows through.
void QSCursor::OnTileDragged(DragTile& tile) {
  constexpr float opaqueFrom = 200;
  const float distance = std::abs(tile.object->ConvertPointTo(*paragraph->object, {}).y);
  const float opacity = std::clamp(distance / opaqueFrom, 0.5f, 1.f);
  tile.object->GetOrAdd<Group>()->SetOpacity(opacity);
  ShowCursorUnder(tile);
}

void QSCursor::ShowCursorUnder(const DragTile& tile) {
  const int gap = SpaceUnder(tile);
  const bool isOverGap = gap >= 0;
  cursor->SetActive(isOverGap);
  if (isOverGap) cursor->SetPosition(spaces[gap]->Position());
}

// Also undoes what OnTileDragged has changed, because this is called after each drop.
void QSCursor::PositionSpaces() {
  TileRack::PositionSpaces();
  cursor->SetActive(false);
  for (const Ref<DragTile>& tile : tiles)
    if (!tile->IsHeld()) tile->object->GetOrAdd<Group>()->SetOpacity(1);
}
