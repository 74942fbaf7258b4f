// The child sorts two to eight tiles into two or three boxes, by dragging or by tapping. In the horizontal form, the
// tiles are on the left and the boxes on the right. In the vertical form, the tiles are above the boxes.
#pragma once

#include "concepts/elements/tiles/TaskTile.h"
#include "engine/drawing/graphics/Line.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Groups.h"

class CLSorting;

class SortingBox : public Component, public HandlesPointerClick, public HandlesPointerEnter, public HandlesPointerExit {
 public:
  Ref<Graphic> fill, border;
  Ref<Line> dottedBorder;
  Ref<Frame> title;
  Ref<LinearGroup> content, horizontalFormContent;
  Color FillColor;
  int index = -1;

  LinearGroup& Content() const;  // returns the group of its tiles in the current form
  int TileCount() const { return Content().object->ChildCount(); }
  int MaxTiles() const;
  void Resize(Vec2 size);

  void SetDefaultState();
  void SetReadyState();
  void SetHoverState();

  void OnPointerClick(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

  FIELDS(fill, border, dottedBorder, title, content, horizontalFormContent)

 private:
  CLSorting& Sorting() const;
  void FitTitle(float width);
  void DrawDottedBorder(Vec2 size);
};

class CFSortingTile : public TaskTile {
 public:
  Ref<SceneObject> marker;  // where the tile starts
  int bottomIndex = -1;     // index of the box that contains the tile, or -1
  bool locked = false;      // stays in its box, because it's right or started there
  bool selected = false;

  int CategorySelected() const;  // returns the index of the right box
  bool IsSorted() const { return bottomIndex >= 0; }
  bool IsCorrect() const { return bottomIndex == CategorySelected(); }

  void SetSelected(bool on);
  void MoveInto(SortingBox& box);
  void FlyBack();
  void MoveToStartingCategory();
  void Grade();
  void SetSelectedState();  // shows if the tile is selected

  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

 protected:
  void OnTap() override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

 private:
  Vec2 dragOffset;
  bool isDragging = false;
  int hoveredBoxIndex = -1;  // the highlighted box, which gets the tile when it's dropped
  Tween flight;

  CLSorting& SortingLayout() const;
  bool HighlightsOnHover() const;
  void ShowResult(bool isCorrect);
  void TakeOutOfBox();
  void ReparentTo(SceneObject& parent);
  void SetLook(Color fillColor, Color borderColor, bool pressed, float degrees = 0);
};

class CLSorting : public Layout, public HandlesPointerClick {
 public:
  static constexpr int sortTileToNone = -1;

  Ref<SceneObject> verticalForm, horizontalForm, bottomTilesContainer, rightTilesContainer;
  Ref<Grid> topTilesContainer, leftTilesContainer;
  Template tileTemplate, markerTemplate, boxTemplate;
  std::vector<Ref<CFSortingTile>> OptionTiles;
  std::vector<Ref<SortingBox>> AnswerTiles;  // the boxes

  void SetUpFrames() override;
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  bool Ungraded() const override { return false; }
  bool AllowReset() const override { return true; }
  void OnPointerClick(const PointerEvent& event) override;

  bool IsLayoutHorizontal() const { return record.isLayoutHorizontal; }
  int NumberOfTopTiles() const { return std::clamp(record.numberOfTopTiles, 2, MaxTopTiles()); }
  int NumberOfBottomTiles() const { return std::clamp(record.numberOfBottomTiles, 2, 3); }
  bool UseTwoColumn() const { return NumberOfTopTiles() > 6; }
  Ref<CFSortingTile> SelectedTile() const;  // returns the tile that's selected or being dragged

  void SortTile(CFSortingTile& tile, int boxIndex);  // or back to its start, with sortTileToNone
  // Returns the index of the nearest box that the tile overlaps, or sortTileToNone.
  int GetClosestAnswerTile(const CFSortingTile& tile) const;
  void ResizeBoxes(int boxToEnlarge = sortTileToNone);
  void SetAnswerTilesToDefaultState();
  void SetAnswerTilesToReadyState(int hovered = sortTileToNone);

  FIELDS(verticalForm, horizontalForm, bottomTilesContainer, rightTilesContainer, topTilesContainer, leftTilesContainer,
         tileTemplate, markerTemplate, boxTemplate)

 private:
  int MaxTopTiles() const { return IsLayoutHorizontal() ? 8 : 6; }
  Grid& Markers() const { return *(IsLayoutHorizontal() ? leftTilesContainer : topTilesContainer); }
  SceneObject& Boxes() const { return *(IsLayoutHorizontal() ? rightTilesContainer : bottomTilesContainer); }
  void SetUpTilePositions();
  void AddTile(const Ref<SceneObject>& marker);
  int ExpectedTileCount(const SortingBox& box, int boxToEnlarge) const;
  float MinTileSpaces(int boxToEnlarge) const;
  void ScaleBoxesToFit(float totalLength);
  void SetFrameSizes();
  void UpdateAnswerTileColors();
};
