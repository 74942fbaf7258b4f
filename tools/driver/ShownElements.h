// The screen as the screen check sees it: upright boxes on the canvas, in drawing order.
#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/graphics/Graphic.h"
#include "engine/ui/ScreenCheckExemption.h"

namespace ScreenCheck {

// How an object's ancestors affect it.
struct InheritedState {
  std::optional<Rect> mask;  // nothing outside it is visible
  bool scrolls = false, moves = false;
  bool catchesTouches = true, isFaded = false;
  std::vector<ScreenFault> meant;
  int control = -1;  // index of the nearest control, or -1

  bool IsIntended(ScreenFault fault) const { return std::ranges::count(meant, fault) > 0; }
};

struct ShownGraphic {
  Ref<Graphic> graphic;
  Rect box;  // only the part that masks leave visible
  bool catchesTouches, isSeen, isOpaque;
  InheritedState around;
};

// An object that takes taps or drags.
struct ShownControl {
  Ref<SceneObject> object;
  bool isDragged;
  InheritedState around;
  std::vector<size_t> graphics;  // indices of its own graphics, without those of controls below it
};

struct ShownElements {
  std::vector<ShownGraphic> graphics;
  std::vector<ShownControl> controls;
};
ShownElements ListShownElements();

Rect ToCanvasRect(const SceneObject& object, const Rect& local);

}  // namespace ScreenCheck
