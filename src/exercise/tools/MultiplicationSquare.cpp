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
  const float side = frameBounds->Width() / (size + 1);
  std::vector<Ref<MSTile>> tiles;
  for (const Ref<MSGroup>& group : frame.GetAllInSubtree<MSGroup>(true)) {
    const MSTile::Type type = group->type;
    const int rows = type == Internal || type == Row ? size : 1,
              columns = type == Internal || type == Column ? size : 1;
    const Ref<Grid> grid = group->object->Get<Grid>();
    grid->SetCellSize({side, side});
    grid->SetRows(rows);
    for (int i = 0; i < rows * columns; ++i) {
      const auto tile = Instantiate<MSTile>(type == Internal ? tileTemplate : headingTemplate, group->object.Get());
      tile->parent = this;
      tile->type = type;
      tile->number = i + 1;
      tile->object->name = "cell" + std::to_string(tile->number);
      const int shown = (i % rows + 1) * (i / rows + 1);
      tile->object->GetInSubtree<Text>(true)->SetText(type == Square ? "×" : std::to_string(shown));
      tiles.push_back(tile);
    }
  }
  return tiles;
}

Ref<MSTile> MultiplicationSquare::TileAt(int row, int column) const {
  for (const Ref<MSTile>& tile : Tiles())
    if (tile->type == MSTile::Type::Internal && GetRow(tile->number) == row && GetColumn(tile->number) == column)
      return tile;
  return {};
}

// Shows the grid up to 10 or 12, and copies the colours of the cells that both grids have.
void MultiplicationSquare::SetFrame(int newMax) {
  const std::vector<Ref<MSTile>>& oldTiles = Tiles();
  const int oldMax = std::exchange(maxNumber, newMax);
  tenFrame->SetActive(newMax == 10);
  twelveFrame->SetActive(newMax == 12);
  tenButton->SetEnabled(newMax == 10);
  twelveButton->SetEnabled(newMax == 12);
  if (oldMax == newMax) return;
  for (const Ref<MSTile>& old : oldTiles) {
    if (old->type != MSTile::Type::Internal) continue;
    if (const auto tile = TileAt((old->number - 1) % oldMax + 1, (old->number - 1) / oldMax + 1))
      tile->SetColor(old->overrideColor, old->overridePattern);
  }
  UpdateHighlights();
}

void MultiplicationSquare::ToggleFrame() {
  SetFrame(22 - maxNumber);
  Input::IgnoreSecondTap();  // a second tap would switch back
}

// --- Zooming

void MultiplicationSquare::SetZoom(int newZoom) {
  constexpr int closest = 4;
  if (newZoom < 1 || newZoom > closest) return;
  zoom = newZoom;
  frameBounds->SetScale(float(zoom));
  SetPan(0, 0);
  zoomIn->SetEnabled(zoom < closest);
  for (const Ref<CompositeButton>& button : {zoomOut, panLeft, panRight, panUp, panDown}) button->SetEnabled(zoom > 1);
}

// The child can pan a little beyond the right and bottom edges, so that the large numbers there aren't right at the
// edge of the view.
void MultiplicationSquare::SetPan(int dx, int dy) {
  constexpr float step = 60;
  const Vec2 most = frameBounds->Size() * 0.5f * (1 - 1.f / zoom);
  const Vec2 place = panned->LocalPosition() + Vec2(dx, dy) * step;
  panned->SetLocalPosition({std::clamp(place.x, -1.2f * most.x, most.x), std::clamp(place.y, -most.y, 1.2f * most.y)});
}

// --- Colours

void MultiplicationSquare::ToggleColorPopup() {
  colorPopup->SetActive(!colorPopup->ActiveSelf());
  Input::IgnoreSecondTap();  // a second tap would close the popup
}

void MultiplicationSquare::SetColor(const Color& colour, int pattern) {
  currentColor = colour;
  currentPattern = pattern;
  colorIcon->SetColor(colour);
  colorPopup->SetActive(false);
  for (const Ref<MSColorPicker>& swatch : colorPopup->GetAllInSubtree<MSColorPicker>(true))
    swatch->object->SetSize(swatch->overrideColor == colour ? Vec2(196, 196) : Vec2(180, 180));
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
  for (const auto* tiles : {&tenTiles, &twelveTiles})
    for (const Ref<MSTile>& tile : *tiles)
      if (tile->type == MSTile::Type::Internal) tile->SetColor(Palette::surface, 1);
  ClearCanvas();
}

// --- Highlights

void MultiplicationSquare::UpdateTiles(int value, MSTile::Type type, bool shouldHighlight) {
  if (type == MSTile::Type::Internal) {
    ClearHighlights();
    if (shouldHighlight) HighlightProduct(value);
    return;
  }
  std::set<int>& active = type == MSTile::Type::Row ? activeRows : activeColumns;
  if (type == MSTile::Type::Square) areSquaresActive = shouldHighlight;
  else if (shouldHighlight) active.insert(value);
  else active.erase(value);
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
      case Internal:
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
    const int lit = tile->type == Row ? GetRow(number) : tile->type == Column ? GetColumn(number) : number;
    tile->SetHighlight(tile->type != Square && tile->number == lit);
  }
}
