#include "questionstyles/pieces/QSSectioning.h"

#include <cmath>
#include <stdexcept>

#include "core/Util.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "questionstyles/parts/Entries.h"
#include "questionstyles/parts/ReadingOrder.h"

QUESTION_STYLE(QSSectioning, {"sectioning", ProductTheme})

void QSSectioning::LoadQuestion(const Question& question) {
  std::vector<std::string> sections = SplitList(Chars::ReplaceAll(question.a, "\n", ""), "|");
  if (sections.empty()) throw std::invalid_argument("there is nothing to put in order");
  finalSentence = Chars::Join(sections, "");
  alwaysStartNewLine = Culture::Invariant().Upper(question.b).contains("NL");

  ShuffleToNewOrder(sections);
  for (const std::string& section : sections) AddTile(section);
  SizeTiles();
  AddAnswerLines();
  const float contentBottom = LayOutTilePool();
  FitBoard(contentBottom);
}

void QSSectioning::AddTile(const std::string& section) {
  const int index = int(tiles.size());
  const Ref<SceneObject> copy = Duplicate(*tileTemplate, tileLayer.Get());
  copy->name = "Tile" + std::to_string(index);
  const Ref<DraggablePiece> piece = copy->Add<DraggablePiece>();
  piece->onDrop = {this, [this, index] { DropTile(index); }};
  piece->onTap = {this, [this, index] { TapTile(index); }};

  const Ref<Text> label = copy->GetInSubtree<Text>();
  label->SetText(section);
  tiles.push_back({.piece = piece, .label = label});
}

// --- Sizes

void QSSectioning::SizeTiles() {
  constexpr float minFontSize = 30, minLabelWidth = 56;
  for (const Tile& tile : tiles) {
    const float textWidth = std::ceil(tile.label->PreferredSize().x) + 2;
    tile.label->object->SetWidth(std::clamp(textWidth, minLabelWidth, maxTileWidth->Width()));
    tile.label->SetWrap(true);
    tile.label->SetShrinkTo(minFontSize);
  }
  DecreaseTileWidthIfRequired();
  Util::SetFontSizeToSmallestInChildren(*tileLayer);
  for (const Tile& tile : tiles) tile.piece->object->SetWidth(tile.label->object->Width() + xPadding);
}

// If many tiles are wide, makes all of them a little narrower. Their text then wraps or shrinks to fit.
void QSSectioning::DecreaseTileWidthIfRequired() {
  if (GetOversizedTiles() > overSizedTileThreshold) ReduceTileSizes(0.9f);
}

int QSSectioning::GetOversizedTiles() const {
  const float halfOfMaxWidth = maxTileWidth->Width() / 2;
  auto isOversized = [&](const Tile& tile) { return tile.label->object->Width() > halfOfMaxWidth; };
  return int(std::ranges::count_if(tiles, isOversized));
}

void QSSectioning::ReduceTileSizes(float factor) {
  for (const Tile& tile : tiles) tile.label->object->SetWidth(tile.label->object->Width() * factor);
}

// --- The board

// Returns a number of lines that is enough for the tiles in any order. Takes the lowest of several estimates, because
// the board shrinks if it has too many lines.
int QSSectioning::LinesNeeded() const {
  const int tileCount = int(tiles.size());
  if (alwaysStartNewLine) return tileCount;
  float totalWidth = 0, widestTile = 0;
  for (const Tile& tile : tiles) {
    totalWidth += tile.Width();
    widestTile = std::max(widestTile, tile.Width());
  }

  const float lineWidth = rows[0]->Width();
  // For narrow tiles: a tile only goes to the next line if it doesn't fit, so the free end of a line is narrower than
  // the widest tile.
  const int linesWithFreeEnds = int(totalWidth / (lineWidth - widestTile)) + 1;
  // For wide tiles: for the same reason, the tiles on two neighbouring lines are too wide for a single one.
  const int linesInPairs = 2 * int(std::ceil(totalWidth / lineWidth)) - 1;
  return std::min({tileCount, linesWithFreeEnds, linesInPairs});
}

void QSSectioning::AddAnswerLines() {
  const int lineCount = LinesNeeded();
  for (int line = 1; line < lineCount; ++line) {
    const Vec2 offset(0, -rowDistance * line);
    const Ref<SceneObject> row = Duplicate(*rows[0]);
    row->SetLocalPosition(rows[0]->LocalPosition() + offset);
    rows.push_back(row);

    const Ref<SceneObject> rowRuling = Duplicate(*ruling);
    rowRuling->SetLocalPosition(ruling->LocalPosition() + offset);
  }

  const float addedHeight = rowDistance * float(rows.size() - 1);
  answerBox->object->SetHeight(answerBox->object->Height() + addedHeight);
}

// Places the tiles in centred rows below the answer lines. Returns the bottom edge of the last row.
float QSSectioning::LayOutTilePool() {
  float y = rows.back()->LocalPosition().y - xPadding;
  size_t nextTile = 0;
  while (nextTile < tiles.size()) {
    y -= rowDistance;
    nextTile = LayOutPoolRow(nextTile, y);
  }
  return y - rowDistance / 2;
}

// Places as many tiles as fit into one row, starting with this one. Returns the first tile of the next row.
size_t QSSectioning::LayOutPoolRow(size_t firstTile, float y) {
  const float limit = rows.back()->Width();
  size_t end = firstTile;
  float width = 0;  // with the padding after each tile
  do {
    width += tiles[end].Width() + xPadding;
    ++end;
  } while (end < tiles.size() && width + tiles[end].Width() <= limit);

  const float visibleWidth = width - xPadding;
  float offset = 0;
  for (size_t i = firstTile; i < end; ++i) {
    Tile& tile = tiles[i];
    tile.place = {offset - visibleWidth / 2, y};
    tile.piece->home = tile.place;
    tile.piece->object->SetLocalPosition(tile.place);
    offset += tile.Width() + xPadding;
  }
  return end;
}

// Shrinks the board if it's too tall, and centres it vertically. Its pivot is at the top.
void QSSectioning::FitBoard(float contentBottom) {
  const float scale = std::min(board->Scale().y, board->Height() / -contentBottom);
  board->SetScale(scale);
  board->SetLocalPosition({board->LocalPosition().x, -contentBottom * scale / 2});
}

// --- Playing

void QSSectioning::DropTile(int index) {
  const Vec2 dropped = tiles[index].piece->object->LocalPosition();
  tiles[index].place = dropped - Vec2(xPadding, 0);  // a tile dropped on the left end of another one goes before it
  sortedIndices = IndicesInReadingOrder(ListQuery::Select(tiles, &Tile::place), rows, maxTileWidth->Height() / 2);
  if (alwaysStartNewLine) MoveToLineAt(dropped.y, index);
  MoveTilesToPositions();
}

// If the tile is in the answer, moves it to the line it was dropped on.
void QSSectioning::MoveToLineAt(float y, int index) {
  const bool isInAnswer = std::erase(sortedIndices, index) > 0;
  if (!isInAnswer) return;
  const int nearestLine = int(std::round((rows[0]->LocalPosition().y - y) / rowDistance));
  const int line = std::clamp(nearestLine, 0, int(sortedIndices.size()));
  sortedIndices.insert(sortedIndices.begin() + line, index);
}

// Moves the tile to the end of the answer, or back to the pool.
void QSSectioning::TapTile(int index) {
  Input::IgnoreSecondTap();  // the next tile may move up under the finger
  const bool wasInAnswer = std::erase(sortedIndices, index) > 0;
  if (!wasInAnswer) sortedIndices.push_back(index);
  MoveTilesToPositions();
}

// Done only appears when all tiles are in the answer.
void QSSectioning::UpdateDoneButton() {
  const bool isComplete = sortedIndices.size() == tiles.size();
  doneButton->interactable = isComplete;
  doneButton->catchesTouches = isComplete;
  Tweens::StopTweensOf(*doneButton);
  Tweens::FadeTo(*doneButton, isComplete ? 1 : 0, 0.5f);
}

// Lines up the tiles in the answer. The others go back to the pool.
void QSSectioning::ChoosePlaces() {
  for (Tile& tile : tiles) tile.place = *tile.piece->home;
  size_t line = 0;
  float x = 0;
  for (int index : sortedIndices) {
    Tile& tile = tiles[index];
    const bool fitsOnLine = x + tile.Width() <= rows[0]->Width();
    const bool needsNewLine = x > 0 && (alwaysStartNewLine || !fitsOnLine);
    if (needsNewLine && line + 1 < rows.size()) {
      ++line;
      x = 0;
    }
    tile.place = rows[line]->LocalPosition() + Vec2(x, 0);
    x += tile.Width();
  }
}

void QSSectioning::MoveTilesToPositions() {
  UpdateDoneButton();
  ChoosePlaces();
  for (const Tile& tile : tiles) {
    const bool isElsewhere = tile.piece->IsFlying() || tile.piece->object->LocalPosition() != tile.place;
    if (isElsewhere) tile.piece->FlyTo(tile.place);
  }
}

void QSSectioning::DoneButtonPressed() {
  std::string answer;
  for (int index : sortedIndices) answer += tiles[index].label->GetText();
  MarkAnswer(answer == finalSentence);
  if (ShouldShowMistake()) answerBox->ShowMistake();
}
