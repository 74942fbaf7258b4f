// A grid of four to ten cells that the child fills with tiles of one to ten squares.
//
// Tiles are two squares wide. Squares and grid cells are numbered from the bottom up, starting with the right column.
#pragma once

#include "concepts/scrolling/Element.h"
#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Graphic.h"
#include "engine/objects/Layouts.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Groups.h"

class CENumberTile;

class NumberTileSquare : public Component {
 public:
  Ref<Graphic> face, innerCircle;
  std::vector<Ref<SceneObject>> borders;  // left, top, right, bottom

  void SetNumberTileColours(int numberOfTiles, bool inactive);

  FIELDS(face, innerCircle, borders)
};

// The child drags a tile, or picks it up with a tap. It then follows the pointer until the next tap.
class NumberTileOption : public Component, public HandlesPointerDown, public HandlesPointerClick {
 public:
  int value = 0;
  bool IsSelected = false, IsDragging = false;
  std::vector<int> cells;  // the cells it covers; empty unless it's on the grid

  void DropAt(Vec2 canvasPosition);
  void FlyBack(Ease ease);
  void DisableInput();

  void Awake() override;
  void Update() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;

 private:
  bool isPressed = false;  // the finger that's down pressed this tile, not something else
  Tween flight;

  CENumberTile& Parent() const;
  void OnBeginDrag();
  void LeaveCells();
  void DragTo(Vec2 canvasPosition);
  void RefreshDisplay();
};

class CENumberTile : public Element {
 public:
  static constexpr float cellDistance = 70;

  Ref<AudioSource> clickSound;
  Ref<Grid> tileFramesContainer;
  Ref<LinearGroup> tileOptionsContainer;
  Ref<SceneObject> activeNumberTilesContainer, temporaryTileOptionContainer;
  Template numberTile, tileFrame, tileOptionButton, columnTemplate;
  std::vector<Ref<NumberTileOption>> options;

  std::string Type() const override { return ConceptConstants::elementNumberTile; }
  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  void OnPointerDown(const PointerEvent& event) override;

  int MaxValue() const { return record.maxValue >= 4 && record.maxValue <= 10 ? record.maxValue : 10; }
  int StartingValue() const { return std::clamp(record.startingValue, 0, MaxValue()); }
  int FinalValue() const { return std::clamp(record.finalValue, 0, MaxValue()); }
  int CurrentTileValue() const;
  Ref<NumberTileOption> SelectedTileOption() const;  // returns the tile that was picked up with a tap

  // Returns the free cell under the centre of each square, or nothing if one of the squares isn't over a free cell.
  std::vector<int> FreeCellsUnder(const NumberTileOption& option) const;
  void Preview(const std::vector<int>& cells);
  void PlaceTileOption(NumberTileOption& option, const std::vector<int>& cells);

  FIELDS(clickSound, tileFramesContainer, tileOptionsContainer, activeNumberTilesContainer,
         temporaryTileOptionContainer, numberTile, tileFrame, tileOptionButton, columnTemplate)

 private:
  std::vector<int> previewed;

  int CellsPerColumn() const { return (MaxValue() + 1) / 2; }
  SceneObject& Cell(int index) const { return *tileFramesContainer->object->Child(index); }
  std::optional<int> CellUnder(const SceneObject& square) const;
  bool IsCovered(int cell) const;
  void AddTilesToContainer(int numberOfTiles, SceneObject& container, bool inactive);
  void SetTileOptions();
  void AddOption(const SceneObject& slot, int value, int rotation);
  void SnapTo(SceneObject& tile, int firstCell);
};
