#include "questionstyles/gaps/TileRack.h"

#include <algorithm>
#include <cmath>

#include "core/colours/Palette.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"

COMPONENT(TileRack)

static constexpr float tileGap = 20;

static float RowWidth(const std::vector<Ref<DragTile>>& row) {
  float width = -tileGap;
  for (const Ref<DragTile>& tile : row) width += tile->object->Width() + tileGap;
  return width;
}

// --- Building

void TileRack::Build(const std::vector<std::string>& tileValues) {
  const size_t gapCount = paragraph->between.size() - 1;
  for (size_t i = 0; i < gapCount; ++i) {
    const Ref<SceneObject> space = Duplicate(*spaceTemplate, paragraph->object.Get());
    space->name = "Space" + std::to_string(i);
    space->GetInSubtree<Text>()->SetFontSize(paragraph->FontSize());
    spaces.push_back(space);
  }
  for (const std::string& value : tileValues) MakeTile(value);
  PositionTiles();
  OnTilesRearranged();
}

void TileRack::MakeTile(const std::string& value) {
  const Ref<SceneObject> copy = Duplicate(*tileTemplate, tileLayer.Get());
  copy->name = "Tile" + std::to_string(tiles.size());
  const Ref<Text> label = copy->GetInSubtree<Text>();
  const bool isPunctuation = Pattern(R"(^\W+$)").IsFoundIn(value);
  label->SetText(Chars::Trim(value));
  label->SetBold(isPunctuation);  // makes it easier to tell a comma from a full stop
  FitTileToText(*copy, *label);

  const Ref<DragTile> tile = AddTile(*copy, value);
  tile->onBeginDrag = {this, [this] { PositionSpaces(); }};  // the gap that it's taken from no longer shows its word
}

// Makes the tile wide enough for its text. Text that is too long for a row gets smaller.
void TileRack::FitTileToText(SceneObject& tile, Text& label) const {
  constexpr float padding = 50, minFontSize = 8;
  auto neededWidth = [&] { return std::max(tileTemplate->Width(), label.PreferredSize().x + padding); };
  while (neededWidth() > tileLayer->Width() && label.FontSize() > minFontSize) {
    label.SetFontSize(std::floor(0.8f * label.FontSize()));
  }
  tile.SetWidth(neededWidth());
}

bool TileRack::FitsRack(const std::vector<Ref<DragTile>>& row) const { return RowWidth(row) <= tileLayer->Width(); }

TileRack::Rows TileRack::ArrangeInRows(const std::vector<Ref<DragTile>>& shuffled) const {
  Rows rows(1);
  for (const Ref<DragTile>& tile : shuffled) {
    std::vector<Ref<DragTile>>& row = rows.back();
    row.push_back(tile);
    const bool fits = row.size() == 1 || FitsRack(row);
    if (fits) continue;
    row.pop_back();
    rows.push_back({tile});
  }
  return rows;
}

void TileRack::PositionTiles() {
  constexpr float closeRowStep = 90;  // for three rows or more
  std::vector<Ref<DragTile>> shuffled = tiles;
  Shuffle(shuffled);
  const Rows rows = ArrangeInRows(shuffled);
  const float step = rows.size() > 2 ? closeRowStep : rowStep;
  const float height = step * float(rows.size());

  float y = (height - step) / 2;
  for (const std::vector<Ref<DragTile>>& row : rows) {
    PositionRow(row, y);
    y -= step;
  }
  tileLayer->SetScale(std::min(1.f, tileLayer->Height() / height));
}

// Centres the tiles at this height, with a marker behind each tile that shows where it belongs.
void TileRack::PositionRow(const std::vector<Ref<DragTile>>& row, float y) {
  float left = -RowWidth(row) / 2;
  for (const Ref<DragTile>& tile : row) {
    const float width = tile->object->Width();
    const Vec2 home(left + width / 2, y);
    tile->home = home;
    tile->object->SetLocalPosition(home);
    const Ref<SceneObject> marker = Duplicate(*homeTemplate, tileLayer.Get());
    marker->name = "TileBack";
    marker->SetWidth(width);
    marker->SetLocalPosition(home);
    marker->SetAsFirstSibling();
    left += width + tileGap;
  }
}

// --- Dropping

// A tile dropped below the text's box goes back to the rack, even if a gap is near, because with three rows, the rack
// is close to the text's last line.
int TileRack::SpaceUnder(const DragTile& tile) const {
  const SceneObject& sheet = *answerBox->object;
  const bool isBelowText = tile.object->ConvertPointTo(sheet, {}).y < sheet.LocalRect().Bottom();
  if (isBelowText) return -1;
  return NearestSpace(tile.object->Position(), gapDropDistance);
}

void TileRack::OnTilesRearranged() {
  PositionSpaces();
  doneButton->SetInteractable(IsAnyTilePlaced() || IsCorrect());  // if nothing is missing, it's right without any tiles
}

// --- Showing

static bool IsResting(const DragTile& tile) { return !tile.IsHeld() && !tile.IsFlying(); }

void TileRack::PositionSpaces() {
  std::vector<std::string> fillings;
  for (int gap = 0; gap < std::ssize(spaces); ++gap) fillings.push_back(Filling(gap));
  const std::vector<Rect> rooms = paragraph->Show(fillings);
  for (int gap = 0; gap < std::ssize(spaces); ++gap) {
    GapParagraph::Cover(*spaces[gap], rooms[gap]);
    UpdateSpace(gap);
  }
  for (const Ref<DragTile>& tile : tiles) UpdateLook(*tile);
}

void TileRack::UpdateSpace(int gap) {
  const Ref<DragTile> tile = TileIn(gap);
  const bool isFilled = tile && IsResting(*tile);
  std::string word;  // stays empty while the gap's tile is held, or still flying here
  if (isFilled) word = Chars::Trim(tile->value);
  if (!tile) word = EmptyGapWord(gap);

  const Ref<Text> label = spaces[gap]->GetInSubtree<Text>();
  spaces[gap]->Find("Filled")->SetActive(isFilled);
  label->SetText(word);
  label->SetColor(isFilled ? Palette::text : Palette::error);
}

// A tile in a gap is invisible, and follows the gap when the text moves.
void TileRack::UpdateLook(const DragTile& tile) {
  const bool isInGap = IsResting(tile) && !tile.IsAtHome();
  const Ref<SceneObject> look = tile.object->Find("Look");
  look->SetActive(!isInGap);
  look->Get<Shadow>()->SetEnabled(IsResting(tile));
  if (isInGap) tile.object->SetPosition(spaces[tile.index]->Position());
}

// --- Marking

bool TileRack::AreAnswersPlaced(const std::vector<std::string>& answers) const {
  return Every(answers, [this](const std::string& answer, int gap) {
    const Ref<DragTile> tile = TileIn(gap);
    return tile && !tile->IsHeld() && tile->value == answer;
  });
}

void TileRack::CheckAnswer() {
  MarkAnswer(IsCorrect());
  if (ShouldShowMistake()) answerBox->ShowMistake();
}
