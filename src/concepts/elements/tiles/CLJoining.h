// Two groups of two to four tiles, which the child joins in pairs with lines. Group 1 is the left column of the
// horizontal form, or the top row of the vertical one.
#pragma once

#include "concepts/elements/tiles/TaskTile.h"
#include "engine/drawing/graphics/Line.h"
#include "engine/ui/Groups.h"

class CLJoining;

class CFJoining : public TaskTile {
 public:
  Ref<Graphic> lineSource;
  Ref<Line> connectingLine;  // only set for tiles in group 1
  Ref<CFJoining> targetTile, attachedToTile;
  Color BorderColor, FillColor;
  bool isInGroup1 = false, correct = false, selected = false;

  std::string Key() const;  // "3" for "Frame3"
  void SelectTile();
  void DeselectTile();
  void SetSelectedState();  // shows if the tile is selected
  void SetJoinedState();
  void MarkTileAsCorrect();
  void MarkTileAsIncorrect();

  void Update() override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

  FIELDS(lineSource)

 protected:
  void OnTap() override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

 private:
  bool playAttachedToAudio = false;

  CLJoining& JoiningLayout() const;
  bool IsLayoutHorizontal() const;  // the groups are side by side, in two columns
  void SetLook(Color fillColor, Color borderColor, bool pressed);
};

class CLJoining : public Layout {
 public:
  using Tiles = std::vector<Ref<CFJoining>>;

  Ref<LinearGroup> columns, rows, leftColumn, rightColumn, topRow, bottomRow;
  Ref<SceneObject> lines;
  Template lineTemplate;
  Tiles TilesGroup1, TilesGroup2;   // the visible tiles, in the record's order
  Ref<CFJoining> currentSelection;  // the tile waiting for a partner
  Ref<Line> dragLine;

  void SetUpFrames() override;
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  bool Ungraded() const override { return false; }
  bool AllowReset() const override { return true; }

  bool IsLayoutHorizontal() const { return record.isLayoutHorizontal; }  // in two columns, not in two rows
  int NumberOfPairs() const { return std::clamp(record.numberOfPairs, 2, 4); }
  void AttachTiles(CFJoining& tile, CFJoining& partner);
  void DetachTiles(CFJoining& tile);  // separates the tile from its partner, if it has one
  void DrawLine(Line& line, const CFJoining& from, Vec2 canvasEnd);
  // Finds the nearest tile in the other group, comparing only y in columns, and only x in rows. Returns null if they're
  // all correct.
  Ref<CFJoining> NearestPartner(const CFJoining& forTile, Vec2 canvasPosition) const;

  FIELDS(columns, rows, leftColumn, rightColumn, topRow, bottomRow, lines, lineTemplate)

 private:
  struct ColumnSizes {
    float leftWidth = 0, rightWidth = 0, tileHeight = 0;
  };

  SceneObject& Container(bool ofGroup1) const;
  const Tiles* GroupNamed(const std::string& side) const;
  Ref<CFJoining> FindTile(const std::string& side, const std::string& key) const;
  void SizeTilesInRows();
  void SetFrameSizes();
  Vec2 WantedSizeOf(const CFJoining& tile) const;
  ColumnSizes MeasureColumns() const;
  void UpdateBorderColors();
  void ShuffleFrames();
  void ApplyStartingState();
};
