// The handle for enlarging and shrinking the worked example, by a tap or a drag. The frame's top right corner stays in
// place if there's room.
#pragma once

#include <string>

#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"
#include "engine/tweens/Tween.h"
#include "exercise/help/ExampleHandle.h"

class ExampleAreaResizer : public ExampleHandle, public HandlesEndDrag {
 public:
  Ref<SceneObject> touchStopper;  // active while the handle is being dragged
  Ref<Image> iconImage;
  Picture growSprite, shrinkSprite;
  Ref<SceneObject> toolTip, toolTipPositionGuide;

  void EnableInput(bool drag, bool tap);
  void ResizeOnClick();
  void ExpandToMaxSize();
  void ReturnToStartSize();
  void ResetResizeImage();

  static std::string GetToolTipLocalization(bool makeBigger);
  void ShowToolTip(const std::string& message, bool isNewExample);
  void HideToolTip(bool endingWalkthrough);

  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnDisable() override;
  void LateUpdate() override;  // moves the tooltip with the frame

  FIELDS(touchStopper, iconImage, growSprite, shrinkSprite, toolTip, toolTipPositionGuide)
  ACTIONS(ResizeOnClick)

 private:
  bool enableDragToResize = true, enableTapToResize = true;
  bool isEnlarged = false;
  bool toolTipWalkthroughEnded = false;  // the child has shrunk the frame as told; hidden until the next example
  Vec2 oppositeCorner;                   // stays where it is during a drag
  Vec2 offsetAtFullSize;                 // what CurrentOffset is, or would be, at full size
  Routine toolTipShowing;

  bool IsResizing() const { return touchStopper->ActiveSelf(); }
  float StartScale() const;
  float GrowthFraction() const;
  // How far the frame is from where it would be if its top right corner had stayed in place. That keeps it on screen.
  Vec2 CurrentOffset() const { return offsetAtFullSize * GrowthFraction(); }
  void SetCurrentOffset(Vec2 offset);
  Vec2 PositionAtScale(float scale) const;
  Tween ResizeTo(float scale);
  void MarkAsEnlarged(bool enlarged);
  void UpdateToolTipText();
  Vec2 OffsetOntoScreen(Vec2 middle, float scale) const;
  void HideToolTipImmediately();
  Routine ShowToolTipFor(float seconds);
};
