// The times tables up to 10 or 12 as a grid. The child can colour the cells, highlight rows, columns and square
// numbers, zoom in, and draw on the grid.
#pragma once

#include <optional>
#include <set>
#include <vector>

#include "engine/objects/Layouts.h"
#include "exercise/tools/Manipulative.h"
#include "exercise/tools/SquareParts.h"
#include "ui/buttons/CompositeButton.h"

class Toolbar;

class MultiplicationSquare : public Manipulative, public HandlesPointerDown {
 public:
  Ref<SceneObject> frameBounds;  // the part that's visible at zoom 1; zooming scales it
  Ref<SceneObject> panned;       // inside frameBounds; contains both grids and the drawings
  Ref<SceneObject> tenFrame, twelveFrame;
  Template tileTemplate, headingTemplate;
  Ref<CompositeButton> tenButton, twelveButton, panDown, panLeft, panRight, panUp, zoomIn, zoomOut;
  Ref<Graphic> colorIcon;
  Ref<SceneObject> colorPopup;

  Color currentColor = Color(1, 1, 1, 1);
  int currentPattern = 1;
  std::optional<MSTile::Type> startingType;  // type of the cell where the press began
  int maxNumber = 10, zoom = 1;

  int Id() const override { return 2; }
  std::string Title() const override;
  std::string Description() const override;
  void LogSelection(const std::string& questionId) const override;

  void SetColor(const Color& colour, int pattern);
  void UpdateTiles(int value, MSTile::Type type, bool shouldHighlight);
  void ClearTiles();
  void ConfirmClear();
  void ToggleColorPopup();
  void ToggleFrame();
  void ZoomIn() { SetZoom(zoom + 1); }
  void ZoomOut() { SetZoom(zoom - 1); }
  void PanLeft() { SetPan(1, 0); }
  void PanRight() { SetPan(-1, 0); }
  void PanUp() { SetPan(0, -1); }
  void PanDown() { SetPan(0, 1); }
  Ref<MSTile> TileAt(int row, int column) const;  // returns the cell in the current grid

  void OnEnable() override;
  void OnDisable() override { startingType.reset(); }
  void OnPointerDown(const PointerEvent&) override { ClearHighlights(); }  // called for presses outside the cells

  FIELDS(frameBounds, panned, tenFrame, twelveFrame, tileTemplate, headingTemplate, tenButton, twelveButton, panDown,
         panLeft, panRight, panUp, zoomIn, zoomOut, colorIcon, colorPopup)
  ACTIONS(ConfirmClear, ToggleColorPopup, ToggleFrame, ZoomIn, ZoomOut, PanLeft, PanRight, PanUp, PanDown)

 protected:
  void StartExtension() override;  // resets the square for the next question

 private:
  std::vector<Ref<MSTile>> tenTiles, twelveTiles;  // created when the square is first shown
  std::set<int> activeRows, activeColumns;
  bool areSquaresActive = false;

  const std::vector<Ref<MSTile>>& Tiles() const { return maxNumber == 10 ? tenTiles : twelveTiles; }
  // The products are numbered down the columns.
  static int GetRow(int number, int gridSize) { return (number - 1) % gridSize + 1; }
  static int GetColumn(int number, int gridSize) { return (number - 1) / gridSize + 1; }
  int GetRow(int number) const { return GetRow(number, maxNumber); }
  int GetColumn(int number) const { return GetColumn(number, maxNumber); }
  std::vector<Ref<MSTile>> CreateTiles(SceneObject& frame, int size);
  Ref<MSTile> CreateTile(const MSGroup& group, int number, const std::string& text);
  void SetFrame(int newMax);
  void SetZoom(int newZoom);
  void SetPan(int dx, int dy);
  void ClearHighlights();
  void UpdateHighlights();
  void HighlightProduct(int number);
};
