#include "questionstyles/pieces/QSSectioning.h"

#include <cmath>
#include <stdexcept>

#include "core/Util.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "questionstyles/pieces/Entries.h"
#include "questionstyles/pieces/ReadingOrder.h"

QUESTION_STYLE(QSSectioning, {"sectioning", ProductTheme})

void QSSectioning::LoadQuestion(const Question& question) {
  std::vector<std::string> values = SplitList(Chars::ReplaceAll(question.a, "\n", ""), "|");
  if (values.empty()) throw std::invalid_argument("there is nothing to put in order");
  finalSentence = Chars::Join(values, "");
  alwaysStartNewLine = Culture::Invariant().Upper(question.b).contains("NL");

  for (const std::string& section : ShuffleToNewOrder(values)) AddTile(section);
  SizeTiles();
  AddAnswerLines();
  FitBoard(LayOutTilePool());
}

void QSSectioning::AddTile(const std::string& section) {
  const int index = int(tiles.size());
  Ref<SceneObject> copy = Duplicate(*tileTemplate, tileLayer.Get());
  copy->name = "Tile" + std::to_string(index);
  tiles.push_back({.piece = copy->Add<DraggablePiece>(), .label = copy->GetInSubtree<Text>()});
  tiles.back().label->SetText(section);
  tiles.back().piece->onDrop = {this, [this, index] { DropTile(index); }};
  tiles.back().piece->onTap = {this, [this, index] { TapTile(index); }};
}

// --- Sizes

void QSSectioning::SizeTiles() {
  constexpr float minFontSize = 30, minLabelWidth = 56;
  for (const Tile& tile : tiles) {
    float wanted = std::ceil(tile.label->PreferredSize().x) + 2;
    tile.label->object->SetWidth(std::clamp(wanted, minLabelWidth, maxTileWidth->Width()));
    tile.label->SetWrap(true);
    tile.label->SetShrinkTo(minFontSize);
  }
  DecreaseTileWidthIfRequired();
  Util::SetFontSizeToSmallestInChildren(*tileLayer);
  for (const Tile& tile : tiles) tile.piece->object->SetWidth(tile.label->object->Width() + xPadding);
}

void QSSectioning::DecreaseTileWidthIfRequired() {
  if (GetOversizedTiles() > overSizedTileThreshold) ReduceTileSizes(0.9f);
}

int QSSectioning::GetOversizedTiles() const {
  return int(std::ranges::count_if(
      tiles, [this](const Tile& tile) { return tile.label->object->Width() > maxTileWidth->Width() / 2; }));
}

void QSSectioning::ReduceTileSizes(float factor) {
  for (const Tile& tile : tiles) tile.label->object->SetWidth(tile.label->object->Width() * factor);
}

// --- The board

// Returns a number of lines that is enough for the tiles in any order. A tile only goes to the next line if it doesn't
// fit, so the free end of a line is always narrower than the widest tile, and the tiles on two neighbouring lines are
// always too wide for a single one.
int QSSectioning::LinesNeeded() const {
  if (alwaysStartNewLine) return int(tiles.size());
  float total = 0, widest = 0;
  for (const Tile& tile : tiles) total += tile.Width(), widest = std::max(widest, tile.Width());
  const float line = rows[0]->Width();
  return std::min({int(tiles.size()), int(total / (line - widest)) + 1, 2 * int(std::ceil(total / line)) - 1});
}

void QSSectioning::AddAnswerLines() {
  for (int line = 1; line < LinesNeeded(); ++line) {
    const Vec2 down(0, -rowDistance * line);
    rows.push_back(Duplicate(*rows[0]));
    rows.back()->name = "Left" + std::to_string(line);
    rows.back()->SetLocalPosition(rows[0]->LocalPosition() + down);
    Duplicate(*ruling)->SetLocalPosition(ruling->LocalPosition() + down);
  }
  answerBox->object->SetHeight(answerBox->object->Height() + rowDistance * float(rows.size() - 1));
}

// Places the tiles in centred rows below the answer lines. Returns the bottom edge of the last row.
float QSSectioning::LayOutTilePool() {
  const float limit = rows.back()->Width();
  float y = rows.back()->LocalPosition().y - xPadding;
  for (size_t first = 0, next = 0; first < tiles.size(); first = next) {
    float width = 0;
    for (; next < tiles.size() && (next == first || width + tiles[next].Width() <= limit); ++next) {
      tiles[next].place.x = width;
      width += tiles[next].Width() + xPadding;
    }
    y -= rowDistance;
    for (size_t i = first; i < next; ++i) {
      Tile& tile = tiles[i];
      tile.place = {tile.place.x - (width - xPadding) / 2, y};
      tile.piece->home = tile.place;
      tile.piece->object->SetLocalPosition(tile.place);
    }
  }
  return y - rowDistance / 2;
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
  if (alwaysStartNewLine && std::erase(sortedIndices, index)) {  // the tile goes to the line it was dropped on
    const int line = int(std::round((rows[0]->LocalPosition().y - dropped.y) / rowDistance));
    sortedIndices.insert(sortedIndices.begin() + std::clamp(line, 0, int(sortedIndices.size())), index);
  }
  MoveTilesToPositions();
}

void QSSectioning::TapTile(int index) {
  Input::IgnoreSecondTap();  // the next tile may move up under the finger
  if (!std::erase(sortedIndices, index)) sortedIndices.push_back(index);
  MoveTilesToPositions();
}

void QSSectioning::MoveTilesToPositions() {
  const bool isComplete = sortedIndices.size() == tiles.size();
  doneButton->interactable = doneButton->catchesTouches = isComplete;
  Tweens::StopTweensOf(*doneButton);
  Tweens::FadeTo(*doneButton, isComplete ? 1 : 0, 0.5f);

  for (Tile& tile : tiles) tile.place = *tile.piece->home;
  size_t line = 0;
  float x = 0;
  for (int index : sortedIndices) {
    Tile& tile = tiles[index];
    bool needsNewLine = x > 0 && (alwaysStartNewLine || x + tile.Width() > rows[0]->Width());
    if (needsNewLine && line + 1 < rows.size()) line++, x = 0;
    tile.place = rows[line]->LocalPosition() + Vec2(x, 0);
    x += tile.Width();
  }
  for (const Tile& tile : tiles)
    if (tile.piece->IsFlying() || tile.piece->object->LocalPosition() != tile.place) tile.piece->FlyTo(tile.place);
}

void QSSectioning::DoneButtonPressed() {
  std::string answer;
  for (int index : sortedIndices) answer += tiles[index].label->GetText();
  submitStatus = answer == finalSentence ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) answerBox->ShowMistake();
}
