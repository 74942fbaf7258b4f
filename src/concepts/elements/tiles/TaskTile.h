// What the tiles of ordering, joining and sorting share: a face that can be pressed in, the marks, and the finger.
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

  void SetUp();  // when its elements are there
  void Resize(Vec2 size);
  void SetDepressed(bool on);
  void SetColors(Color fillColor, Color borderColor);
  void ShowMarks(bool tick, bool cross);
  void LeaveDragsToPage();  // it will not move again

  void Awake() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) final;
  void PassPress(const PointerEvent& event) override { OnPointerDown(event); }
  void PassClick(const PointerEvent& event) override { OnPointerClick(event); }

  FIELDS(border, marks, correctIcon, incorrectIcon, lockIcon)

 protected:
  virtual void OnTap() = 0;
  virtual void OnBeginDrag(const PointerEvent& event) = 0;
  virtual void OnDrag(const PointerEvent& event) = 0;
  virtual void OnEndDrag(const PointerEvent& event) = 0;
  void PrioritiseLayout();
};
