// A grid on which the child builds a rectangle of counters, either by tapping its tiles and swiping across them, or
// with loose counters from a pile next to it.
#pragma once

#include "concepts/scrolling/Element.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/drawing/graphics/Line.h"
#include "engine/objects/Layouts.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Groups.h"

class CEArrays;

class UnsortedCounter : public Component,
                        public HandlesPointerClick,
                        public HandlesBeginDrag,
                        public HandlesDrag,
                        public HandlesEndDrag {
 public:
  static constexpr int noTile = -1;

  Ref<Image> image;
  Vec2 initialPosition;
  int index = noTile;  // index of the tile this counter is on

  void SortToTile(int tileIndex, bool instant);
  void ReturnToPile();

  void OnPointerClick(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  FIELDS(image)

 private:
  Vec2 dragOffset;
  Tween move;

  CEArrays& Parent() const;
  void LeaveTile();
};

class StaticTile : public Component, public HandlesPointerDown, public HandlesPointerUp, public HandlesPointerClick {
 public:
  Ref<Image> image;
  Ref<SceneObject> overlay;
  int index = 0;
  bool locked = false;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(image, overlay)

 private:
  CEArrays& Parent() const;
  void PlaceNextCounter();
  void Toggle();
};

// Handles swipes across a grid without a pile.
class TileCanvas : public Component, public HandlesBeginDrag, public HandlesDrag, public HandlesEndDrag {
 public:
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

 private:
  // Until the finger leaves this tile, the drag counts as a tap, so that a small slip doesn't clear the grid.
  Ref<StaticTile> tapped;
  Vec2 lastDragPosition;

  CEArrays& Parent() const;
  Ref<StaticTile> TileAt(Vec2 canvasPosition) const;
  void ExtendPathTo(const Ref<StaticTile>& tile);
};

class CEArrays : public Element {
 public:
  static constexpr int maxUnsortedCounters = 24, maxTilesAlongXAxis = 12, maxTilesAlongYAxis = 6;

  Ref<SceneObject> arraysLayoutFitter, unsortedCountersContainer;
  Ref<Grid> staticTilesContainer;
  Template tileCounterTemplate, unsortedCounterTemplate;
  std::vector<Vec2> unsortedPositions;
  std::vector<Ref<StaticTile>> staticTiles;
  std::vector<Ref<UnsortedCounter>> unsortedCounters;
  std::vector<int> selectedTileIndices;  // filled by the child, in the order of the swipe

  std::string Type() const override { return ConceptConstants::elementArrays; }
  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;

  int NumberOfUnsortedCounters() const { return std::clamp(record.numberOfUnsortedCounters, 0, maxUnsortedCounters); }
  bool StartsWithUnsortedCounters() const { return NumberOfUnsortedCounters() > 0; }
  // Returns the greatest number of columns. With a pile, there's only room for half of them.
  int MaxValue() const { return StartsWithUnsortedCounters() ? 6 : maxTilesAlongXAxis; }
  int NumberOfTilesAlongXAxis() const { return std::clamp(record.numberOfTilesAlongXAxis, 1, MaxValue()); }
  int NumberOfTilesAlongYAxis() const { return std::clamp(record.numberOfTilesAlongYAxis, 1, maxTilesAlongYAxis); }

  bool IsFilled(int tile) const { return staticTiles[tile]->locked || std::ranges::count(selectedTileIndices, tile); }
  Ref<UnsortedCounter> CounterOn(int tile) const;
  Ref<UnsortedCounter> NextLooseCounter() const { return CounterOn(UnsortedCounter::noTile); }
  void UpdateTiles(bool withOverlays = false);

  FIELDS(arraysLayoutFitter, unsortedCountersContainer, staticTilesContainer, tileCounterTemplate,
         unsortedCounterTemplate, unsortedPositions)

 private:
  void CreateTiles();
  void CreateUnsortedCounters();
  bool CheckAnswer() const;
  void DisableInput();
};
