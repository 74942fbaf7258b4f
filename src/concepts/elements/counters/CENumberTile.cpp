#include "concepts/elements/counters/CENumberTile.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "engine/ui/Layout.h"

COMPONENT(CENumberTile)
COMPONENT(NumberTileSquare)
ELEMENT_KIND("numberTile", "concepts/CENumberTile")

void NumberTileSquare::SetNumberTileColours(int numberOfTiles, bool inactive) {
  using namespace BrandColor;
  static constexpr Color32 shades[][4] = {
      {NumberTileOneLight, NumberTileOneDark, NumberTileOneLightInactive, NumberTileOneDarkInactive},
      {NumberTileTwoLight, NumberTileTwoDark, NumberTileTwoLightInactive, NumberTileTwoDarkInactive},
      {NumberTileThreeLight, NumberTileThreeDark, NumberTileThreeLightInactive, NumberTileThreeDarkInactive},
      {NumberTileFourLight, NumberTileFourDark, NumberTileFourLightInactive, NumberTileFourDarkInactive},
      {NumberTileFiveLight, NumberTileFiveDark, NumberTileFiveLightInactive, NumberTileFiveDarkInactive},
      {NumberTileSixLight, NumberTileSixDark, NumberTileSixLightInactive, NumberTileSixDarkInactive},
      {NumberTileSevenLight, NumberTileSevenDark, NumberTileSevenLightInactive, NumberTileSevenDarkInactive},
      {NumberTileEightLight, NumberTileEightDark, NumberTileEightLightInactive, NumberTileEightDarkInactive},
      {NumberTileNineLight, NumberTileNineDark, NumberTileNineLightInactive, NumberTileNineDarkInactive},
      {NumberTileTenLight, NumberTileTenDark, NumberTileTenLightInactive, NumberTileTenDarkInactive}};
  face->SetColor(shades[numberOfTiles - 1][inactive ? 2 : 0]);
  innerCircle->SetColor(shades[numberOfTiles - 1][inactive ? 3 : 1]);
}

void CENumberTile::SetUpProperties() {
  tileFramesContainer->SetRows(CellsPerColumn());
  for (int i = 0; i < MaxValue(); i++) Instantiate(tileFrame, tileFramesContainer->object.Get());
  SetTileOptions();
  LayoutNow(*object);
  AddTilesToContainer(StartingValue(), *activeNumberTilesContainer, true);
  if (StartingValue() > 0) SnapTo(*activeNumberTilesContainer, 0);
}

// Centres the squares in the container. They only have borders on sides without a neighbour.
void CENumberTile::AddTilesToContainer(int numberOfTiles, SceneObject& container, bool inactive) {
  const int right = (numberOfTiles + 1) / 2, left = numberOfTiles / 2;
  container.SetSize(Vec2(std::min(numberOfTiles, 2), right) * cellDistance);
  for (int i = 0; i < numberOfTiles; i++) {
    const bool isRight = i < right;
    const int row = isRight ? i : i - right;
    Ref<NumberTileSquare> square = Instantiate<NumberTileSquare>(numberTile, &container);
    const float column = numberOfTiles == 1 ? 0 : isRight ? 0.5f : -0.5f;
    square->object->SetLocalPosition(Vec2(column, row - (right - 1) / 2.f) * cellDistance);
    square->SetNumberTileColours(numberOfTiles, inactive);
    const bool isEdge[] = {!isRight || row >= left, row == (isRight ? right : left) - 1, isRight, row == 0};
    for (int side = 0; side < 4; side++) square->borders[side]->SetActive(isEdge[side]);
  }
}

// Two small options share a column, while each large one has a column of its own.
void CENumberTile::SetTileOptions() {
  constexpr int minLargeValue = 7;
  constexpr Vec2 largeSlot(152, 366);
  const std::vector<int>&values = record.tileOptionValues, &rotations = record.tileOptionRotations;
  tileOptionsContainer->object->SetActive(!values.empty());
  tileOptionsContainer->SetMargin({.left = values.size() < 5 ? 56.f : 0});
  Ref<SceneObject> column;
  for (size_t i = 0; i < values.size(); i++) {
    const int value = std::clamp(values[i], 1, 10), rotation = i < rotations.size() ? rotations[i] : 0;
    const bool isLarge = value >= minLargeValue;
    if (!isLarge && (!column || column->ChildCount() == 2))
      column = Instantiate(columnTemplate, tileOptionsContainer->object.Get());
    Ref<SceneObject> slot = Instantiate(tileOptionButton, (isLarge ? tileOptionsContainer->object : column).Get());
    if (isLarge) slot->SetSize(rotation % 180 ? Vec2(largeSlot.y, largeSlot.x) : largeSlot);
    Ref<NumberTileOption> option = slot->GetInSubtree<NumberTileOption>();
    option->value = value;
    option->object->SetRotation(rotation);
    AddTilesToContainer(value, *option->object, false);
    if (IsStatic()) option->DisableInput();
    options.push_back(option);
  }
}

// --- The grid

void CENumberTile::SnapTo(SceneObject& tile, int firstCell) {
  tile.SetPosition(tile.Position() + Cell(firstCell).Position() - tile.Child(0)->Position());
}

bool CENumberTile::IsCovered(int cell) const {
  const bool isRight = cell < CellsPerColumn();
  if (cell % CellsPerColumn() < (StartingValue() + isRight) / 2) return true;
  return std::ranges::any_of(options, [&](const auto& option) { return std::ranges::count(option->cells, cell) > 0; });
}

std::vector<int> CENumberTile::FreeCellsUnder(const NumberTileOption& option) const {
  std::vector<int> cells;
  for (const Ref<SceneObject>& square : option.object->Children()) {
    int cell = 0;
    while (cell < MaxValue() && !Cell(cell).LocalRect().Contains(square->ConvertPointTo(Cell(cell), {}))) cell++;
    if (cell == MaxValue() || IsCovered(cell)) return {};
    cells.push_back(cell);
  }
  return cells;
}

void CENumberTile::Preview(const std::vector<int>& cells) {
  if (std::exchange(previewed, cells) == cells) return;
  for (const Ref<SceneObject>& square : temporaryTileOptionContainer->Children()) Destroy(square);
  for (int cell : cells) {
    Ref<NumberTileSquare> square = Instantiate<NumberTileSquare>(numberTile, temporaryTileOptionContainer.Get());
    square->SetNumberTileColours(cells.size(), false);
    square->object->SetPosition(Cell(cell).Position());
  }
}

void CENumberTile::PlaceTileOption(NumberTileOption& option, const std::vector<int>& cells) {
  option.cells = cells;
  SnapTo(*option.object, cells[0]);
  clickSound->Play();
}

int CENumberTile::CurrentTileValue() const {
  int total = StartingValue();
  for (const Ref<NumberTileOption>& option : options) total += option->cells.size();
  return total;
}

Ref<NumberTileOption> CENumberTile::SelectedTileOption() const {
  auto found = std::ranges::find_if(options, [](const Ref<NumberTileOption>& option) { return option->IsSelected; });
  return found == options.end() ? nullptr : *found;
}

// Drops the selected tile where the child taps. On a tablet, the tile isn't under the finger yet, and the child aims at
// a cell, so this tries each of the tile's squares there until the tile fits.
void CENumberTile::OnPointerDown(const PointerEvent& event) {
  Element::OnPointerDown(event);
  Ref<NumberTileOption> chosen = SelectedTileOption();
  if (!chosen || event.handler == chosen->object) return;
  SceneObject& tile = *chosen->object;
  tile.SetPosition(event.position);
  for (const Ref<SceneObject>& square : tile.Children()) {
    if (!FreeCellsUnder(*chosen).empty()) break;
    tile.SetPosition(tile.Position() + event.position - square->Position());
  }
  chosen->DropAt(tile.Position());
}

void CENumberTile::Grade() {
  if (Ungraded()) return;
  if (Ref<NumberTileOption> chosen = SelectedTileOption()) chosen->FlyBack(Ease::OutQuint);
  if (CurrentTileValue() != FinalValue()) return Page().MarkIncorrect(*this);
  for (const Ref<NumberTileOption>& option : options) option->DisableInput();
  Page().MarkCorrect(*this);
}

void CENumberTile::Reset() {
  for (const Ref<NumberTileOption>& option : options) option->FlyBack(Ease::OutQuad);
}
