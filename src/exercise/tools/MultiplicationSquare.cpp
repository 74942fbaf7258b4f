#include "exercise/tools/MultiplicationSquare.h"

#include <algorithm>

#include "core/colours/Palette.h"
#include "engine/ui/Groups.h"
#include "exercise/ExerciseManager.h"
#include "exercise/tools/Toolbar.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"

COMPONENT(MultiplicationSquare)

std::string MultiplicationSquare::Title() const { return Terms::titleMultiplicationSquare(); }
std::string MultiplicationSquare::Description() const { return Terms::infoMultiplicationSquare(); }

void MultiplicationSquare::LogSelection(const std::string& questionId) const {
  AnalyticsManager::LogEvent("manipulativeMSAccessed", "questionId", questionId);
}

// The selected colour is kept for the next question.
void MultiplicationSquare::StartExtension() {
  ClearTiles();
  SetFrame(10);
  SetZoom(1);
  colorPopup->SetActive(false);
}

// --- The two grids

void MultiplicationSquare::OnEnable() {
  if (!tenTiles.empty()) return;
  tenTiles = CreateTiles(*tenFrame, 10);
  twelveTiles = CreateTiles(*twelveFrame, 12);
}

std::vector<Ref<MSTile>> MultiplicationSquare::CreateTiles(SceneObject& frame, int size) {
  using enum MSTile::Type;
  const float cellSize = frameBounds->Width() / (size + 1);  // with one more row and column for the headings
  std::vector<Ref<MSTile>> tiles;
  for (const Ref<MSGroup>& group : frame.GetAllInSubtree<MSGroup>(true)) {
    // The products fill the grid. The headings are a single column or row, and the corner is a single cell.
    const bool isProducts = group->type == Internal;
    const int rowCount = isProducts || group->type == Row ? size : 1;
    const int columnCount = isProducts || group->type == Column ? size : 1;
    const Ref<Grid> grid = group->object->Get<Grid>();
    grid->SetCellSize({cellSize, cellSize});
    grid->SetRows(rowCount);

    for (int i = 0; i < rowCount * columnCount; ++i) {
      const int row = i % rowCount + 1;
      const int column = i / rowCount + 1;
      const std::string text = group->type == Square ? "×" : std::to_string(row * column);
      tiles.push_back(CreateTile(*group, i + 1, text));
    }
  }
  return tiles;
}

Ref<MSTile> MultiplicationSquare::CreateTile(const MSGroup& group, int number, const std::string& text) {
  const bool isHeading = group.type != MSTile::Type::Internal;
  const Ref<MSTile> tile = Instantiate<MSTile>(isHeading ? headingTemplate : tileTemplate, group.object.Get());
  tile->parent = this;
  tile->type = group.type;
  tile->number = number;
  tile->object->name = "cell" + std::to_string(number);
  tile->object->GetInSubtree<Text>(true)->SetText(text);
  return tile;
}

Ref<MSTile> MultiplicationSquare::TileAt(int row, int column) const {
  for (const Ref<MSTile>& tile : Tiles()) {
    const bool isProduct = tile->type == MSTile::Type::Internal;
    if (isProduct && GetRow(tile->number) == row && GetColumn(tile->number) == column) return tile;
  }
  return {};
}

// Shows the grid up to 10 or 12, and copies the colours of the cells that both grids have.
void MultiplicationSquare::SetFrame(int newMax) {
  const std::vector<Ref<MSTile>>& oldTiles = Tiles();
  const int oldMax = maxNumber;
  maxNumber = newMax;
  tenFrame->SetActive(newMax == 10);
  twelveFrame->SetActive(newMax == 12);
  tenButton->SetEnabled(newMax == 10);
  twelveButton->SetEnabled(newMax == 12);
  if (oldMax == newMax) return;

  for (const Ref<MSTile>& oldTile : oldTiles) {
    if (oldTile->type != MSTile::Type::Internal) continue;
    const int row = GetRow(oldTile->number, oldMax);
    const int column = GetColumn(oldTile->number, oldMax);
    const Ref<MSTile> newTile = TileAt(row, column);
    if (newTile) newTile->SetColor(oldTile->overrideColor, oldTile->overridePattern);
  }
  UpdateHighlights();
}

void MultiplicationSquare::ToggleFrame() {
  SetFrame(maxNumber == 10 ? 12 : 10);
  Input::IgnoreSecondTap();  // a second tap would switch back
}

// --- Zooming

void MultiplicationSquare::SetZoom(int newZoom) {
  constexpr int maxZoom = 4;
  if (newZoom < 1 || newZoom > maxZoom) return;
  zoom = newZoom;
  frameBounds->SetScale(float(zoom));
  SetPan(0, 0);
  zoomIn->SetEnabled(zoom < maxZoom);
  for (const Ref<CompositeButton>& button : {zoomOut, panLeft, panRight, panUp, panDown}) button->SetEnabled(zoom > 1);
}

// The child can pan a little beyond the right and bottom edges, so that the large numbers there aren't right at the
// edge of the view.
void MultiplicationSquare::SetPan(int dx, int dy) {
  constexpr float step = 60;
  constexpr float beyondEdge = 1.2f;
  const Vec2 maxOffset = frameBounds->Size() * 0.5f * (1 - 1.f / zoom);
  const Vec2 wanted = panned->LocalPosition() + Vec2(dx, dy) * step;
  const float x = std::clamp(wanted.x, -beyondEdge * maxOffset.x, maxOffset.x);
  const float y = std::clamp(wanted.y, -maxOffset.y, beyondEdge * maxOffset.y);
  panned->SetLocalPosition({x, y});
}

// --- Colours

void MultiplicationSquare::ToggleColorPopup() {
  colorPopup->SetActive(!colorPopup->ActiveSelf());
  Input::IgnoreSecondTap();  // a second tap would close the popup
}

void MultiplicationSquare::SetColor(const Color& colour, int pattern) {
  constexpr Vec2 swatchSize(180, 180), selectedSwatchSize(196, 196);
  currentColor = colour;
  currentPattern = pattern;
  colorIcon->SetColor(colour);
  colorPopup->SetActive(false);
  for (const Ref<MSColorPicker>& swatch : colorPopup->GetAllInSubtree<MSColorPicker>(true)) {
    const bool isSelected = swatch->overrideColor == colour;
    swatch->object->SetSize(isSelected ? selectedSwatchSize : swatchSize);
  }
  object->GetInParents<Toolbar>()->SetDrawingState(false, false);  // so that the next touches colour cells
}

void MultiplicationSquare::ConfirmClear() {
  object->GetInParents<Toolbar>()->exerciseManager->choiceModal->ShowPopup(
      {.title = Terms::buttonClearAll(),
       .message = Terms::messageClearMultiplicationSquare(),
       .primaryLabel = Terms::buttonClearMultiplicationSquare(),
       .secondaryLabel = Terms::buttonKeepMultiplicationSquare(),
       .primaryButtonOnClick = {this, [this] { ClearTiles(); }}});
}

void MultiplicationSquare::ClearTiles() {
  ClearHighlights();
  for (const std::vector<Ref<MSTile>>* tiles : {&tenTiles, &twelveTiles}) {
    for (const Ref<MSTile>& tile : *tiles) {
      if (tile->type == MSTile::Type::Internal) tile->SetColor(Palette::surface, 1);
    }
  }
  ClearCanvas();
}

// --- Highlights

static void AddOrRemove(std::set<int>& numbers, int number, bool isIncluded) {
  if (isIncluded) numbers.insert(number);
  else numbers.erase(number);
}

// Several headings can be highlighted together, but only one product.
void MultiplicationSquare::UpdateTiles(int value, MSTile::Type type, bool shouldHighlight) {
  switch (type) {
    case MSTile::Type::Internal:
      ClearHighlights();
      if (shouldHighlight) HighlightProduct(value);
      return;
    case MSTile::Type::Row: AddOrRemove(activeRows, value, shouldHighlight); break;
    case MSTile::Type::Column: AddOrRemove(activeColumns, value, shouldHighlight); break;
    case MSTile::Type::Square: areSquaresActive = shouldHighlight; break;
  }
  UpdateHighlights();
}

void MultiplicationSquare::ClearHighlights() {
  activeRows.clear();
  activeColumns.clear();
  areSquaresActive = false;
  UpdateHighlights();
}

void MultiplicationSquare::UpdateHighlights() {
  using enum MSTile::Type;
  for (const Ref<MSTile>& tile : Tiles()) {
    const int number = tile->number;
    tile->ClearHighlight();
    switch (tile->type) {
      case Square: tile->SetHighlight(areSquaresActive); break;
      case Row: tile->SetHighlight(activeRows.contains(number)); break;
      case Column: tile->SetHighlight(activeColumns.contains(number)); break;
      case Internal:  // where a row and a column cross, the highlight is stronger
        tile->SetHighlight(activeRows.contains(GetRow(number)));
        tile->SetHighlight(activeColumns.contains(GetColumn(number)));
        tile->SetHighlight(areSquaresActive && GetRow(number) == GetColumn(number));
    }
  }
}

// Also highlights the two numbers that are multiplied.
void MultiplicationSquare::HighlightProduct(int number) {
  using enum MSTile::Type;
  for (const Ref<MSTile>& tile : Tiles()) {
    bool isHighlighted = false;
    switch (tile->type) {
      case Internal: isHighlighted = tile->number == number; break;
      case Row: isHighlighted = tile->number == GetRow(number); break;
      case Column: isHighlighted = tile->number == GetColumn(number); break;
      case Square: break;
    }
    tile->SetHighlight(isHighlighted);
  }
}
