// Base class of the tiles for ordering, joining and sorting: a face that looks pressed, tick and cross, taps and drags.
#pragma once

#include "concepts/scrolling/Layout.h"
#include "engine/objects/Layouts.h"

class TaskTile : public Frame,
                 public HandlesPointerDown,
                 public HandlesPointerClick,
                 public HandlesPointerEnter,
                 public HandlesPointerExit {
 public:
  static constexpr float fillOffsetDepressed = 4, fillOffsetUndepressed = 10, contentPadding = 40;

  Ref<Graphic> border;
  Ref<SceneObject> marks, correctIcon, incorrectIcon, lockIcon;
  bool depressed = false;

  void SetUp();  // called once the tile has its elements
  void Resize(Vec2 size);
  void SetDepressed(bool on);
  void SetColors(Color fillColor, Color borderColor);
  void SetMarksVisible(bool tick, bool cross);
  void DisableDragging();  // call this once the tile can't move any more; dragging on it then scrolls the page

  void Awake() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) final;
  void OnElementPressed(const PointerEvent& event) override { OnPointerDown(event); }
  void OnElementClicked(const PointerEvent& event) override { OnPointerClick(event); }

  FIELDS(border, marks, correctIcon, incorrectIcon, lockIcon)

 protected:
  virtual void OnTap() = 0;
  virtual void OnBeginDrag(const PointerEvent& event) = 0;
  virtual void OnDrag(const PointerEvent& event) = 0;
  virtual void OnEndDrag(const PointerEvent& event) = 0;
  void PrioritiseLayout();
};
