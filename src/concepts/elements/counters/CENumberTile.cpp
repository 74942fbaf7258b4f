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
  struct Shades {
    Color32 light, dark, lightInactive, darkInactive;
  };
  static constexpr Shades shadesByValue[] = {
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
  const Shades& shades = shadesByValue[numberOfTiles - 1];
  face->SetColor(inactive ? shades.lightInactive : shades.light);
  innerCircle->SetColor(inactive ? shades.darkInactive : shades.dark);
}

void CENumberTile::SetUpProperties() {
  tileFramesContainer->SetRows(CellsPerColumn());
  for (int i = 0; i < MaxValue(); i++) Instantiate(tileFrame, tileFramesContainer->object.Get());
  SetTileOptions();
  LayoutNow(*object);  // SnapTo needs the cells' positions
  AddTilesToContainer(StartingValue(), *activeNumberTilesContainer, /*inactive=*/true);
  if (StartingValue() > 0) SnapTo(*activeNumberTilesContainer, 0);
}

// Centres the squares in the container, in up to two columns: of 5 squares, 3 are on the right and 2 on the left. They
// only have borders on sides without a neighbour.
void CENumberTile::AddTilesToContainer(int numberOfTiles, SceneObject& container, bool inactive) {
  const int rightHeight = (numberOfTiles + 1) / 2;  // an odd square is on top of the right column
  const int leftHeight = numberOfTiles / 2;
  container.SetSize(Vec2(std::min(numberOfTiles, 2), rightHeight) * cellDistance);
  for (int i = 0; i < numberOfTiles; i++) {
    const bool isRight = i < rightHeight;
    const int row = isRight ? i : i - rightHeight;
    float columnOffset = isRight ? 0.5f : -0.5f;
    if (numberOfTiles == 1) columnOffset = 0;
    const float rowOffset = row - (rightHeight - 1) / 2.f;
    const Ref<NumberTileSquare> square = Instantiate<NumberTileSquare>(numberTile, &container);
    square->object->SetLocalPosition(Vec2(columnOffset, rowOffset) * cellDistance);
    square->SetNumberTileColours(numberOfTiles, inactive);

    const bool hasLeftNeighbour = isRight && row < leftHeight;
    const bool isTop = row == (isRight ? rightHeight : leftHeight) - 1;
    const bool isBottom = row == 0;
    const bool hasBorder[] = {!hasLeftNeighbour, isTop, isRight, isBottom};
    for (int side = 0; side < 4; side++) square->borders[side]->SetActive(hasBorder[side]);
  }
}

// Two small options share a column, while each large one has a column of its own.
void CENumberTile::SetTileOptions() {
  constexpr int minLargeValue = 7;
  constexpr Vec2 largeSlot(152, 366);
  const std::vector<int>& values = record.tileOptionValues;
  const std::vector<int>& rotations = record.tileOptionRotations;
  tileOptionsContainer->object->SetActive(!values.empty());
  const bool hasRoomForGap = values.size() < 5;  // between the grid and the options
  tileOptionsContainer->SetMargin({.left = hasRoomForGap ? 56.f : 0});

  Ref<SceneObject> column;
  for (size_t i = 0; i < values.size(); i++) {
    const int value = std::clamp(values[i], 1, 10);
    const int rotation = i < rotations.size() ? rotations[i] : 0;
    const bool isLarge = value >= minLargeValue;
    const bool needsColumn = !isLarge && (!column || column->ChildCount() == 2);
    if (needsColumn) column = Instantiate(columnTemplate, tileOptionsContainer->object.Get());
    const Ref<SceneObject> slotParent = isLarge ? tileOptionsContainer->object : column;
    const Ref<SceneObject> slot = Instantiate(tileOptionButton, slotParent.Get());
    const bool isOnItsSide = rotation % 180 != 0;
    if (isLarge) slot->SetSize(isOnItsSide ? Vec2(largeSlot.y, largeSlot.x) : largeSlot);
    AddOption(*slot, value, rotation);
  }
}

void CENumberTile::AddOption(const SceneObject& slot, int value, int rotation) {
  const Ref<NumberTileOption> option = slot.GetInSubtree<NumberTileOption>();
  option->value = value;
  option->object->SetRotation(rotation);
  AddTilesToContainer(value, *option->object, /*inactive=*/false);
  if (IsStatic()) option->DisableInput();
  options.push_back(option);
}

// --- The grid

// Moves the tile so that its first square is on this cell.
void CENumberTile::SnapTo(SceneObject& tile, int firstCell) {
  tile.SetPosition(tile.Position() + Cell(firstCell).Position() - tile.Child(0)->Position());
}

bool CENumberTile::IsCovered(int cell) const {
  const bool isRight = cell < CellsPerColumn();
  const int row = cell % CellsPerColumn();
  // An odd square is in the right column.
  const int startingTileHeight = isRight ? (StartingValue() + 1) / 2 : StartingValue() / 2;
  if (row < startingTileHeight) return true;
  auto coversCell = [&](const Ref<NumberTileOption>& option) { return std::ranges::count(option->cells, cell) > 0; };
  return std::ranges::any_of(options, coversCell);
}

// Returns the cell under the centre of the square, if there is one.
std::optional<int> CENumberTile::CellUnder(const SceneObject& square) const {
  for (int cell = 0; cell < MaxValue(); cell++) {
    const Vec2 centre = square.ConvertPointTo(Cell(cell), {});
    if (Cell(cell).LocalRect().Contains(centre)) return cell;
  }
  return {};
}

std::vector<int> CENumberTile::FreeCellsUnder(const NumberTileOption& option) const {
  std::vector<int> cells;
  for (const Ref<SceneObject>& square : option.object->Children()) {
    const std::optional<int> cell = CellUnder(*square);
    if (!cell || IsCovered(*cell)) return {};
    cells.push_back(*cell);
  }
  return cells;
}

void CENumberTile::Preview(const std::vector<int>& cells) {
  if (cells == previewed) return;
  previewed = cells;
  for (const Ref<SceneObject>& square : temporaryTileOptionContainer->Children()) Destroy(square);
  for (int cell : cells) {
    const Ref<NumberTileSquare> square = Instantiate<NumberTileSquare>(numberTile, temporaryTileOptionContainer.Get());
    square->SetNumberTileColours(cells.size(), /*inactive=*/false);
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
  const Ref<NumberTileOption> selected = SelectedTileOption();
  if (!selected || event.handler == selected->object) return;

  SceneObject& tile = *selected->object;
  const auto fits = [&] { return !FreeCellsUnder(*selected).empty(); };
  const auto putUnderFinger = [&](const SceneObject& square) {
    tile.SetPosition(tile.Position() + event.position - square.Position());
  };
  tile.SetPosition(event.position);
  for (const Ref<SceneObject>& square : tile.Children()) {
    if (fits()) break;
    putUnderFinger(*square);
  }
  selected->DropAt(tile.Position());
}

void CENumberTile::Grade() {
  if (Ungraded()) return;
  const Ref<NumberTileOption> selected = SelectedTileOption();
  if (selected) selected->FlyBack(Ease::OutQuint);
  if (CurrentTileValue() != FinalValue()) return Page().MarkIncorrect(*this);
  for (const Ref<NumberTileOption>& option : options) option->DisableInput();
  Page().MarkCorrect(*this);
}

void CENumberTile::Reset() {
  for (const Ref<NumberTileOption>& option : options) option->FlyBack(Ease::OutQuad);
}
