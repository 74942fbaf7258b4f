// The screen as the screen check sees it: upright boxes on the canvas, in the order of drawing.
#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/graphics/Graphic.h"
#include "engine/ui/Unchecked.h"

namespace ScreenCheck {

// What the objects above something do to it.
struct Surroundings {
  std::optional<Rect> mask;  // nothing is seen outside it
  bool scrolls = false, moves = false;
  bool catchesTouches = true, isFaded = false;
  std::vector<ScreenFault> meant;
  int control = -1;  // the nearest one, by its place in the list

  bool Means(ScreenFault fault) const { return std::ranges::count(meant, fault) > 0; }
};

struct ShownGraphic {
  Ref<Graphic> graphic;
  Rect box;  // as far as masks show it
  bool catchesTouches, isSeen, isOpaque;
  Surroundings around;
};

// An object that takes taps or drags.
struct ShownControl {
  Ref<SceneObject> object;
  bool isDragged;
  Surroundings around;
  std::vector<size_t> graphics;  // its own, without those of controls below it
};

struct ShownThings {
  std::vector<ShownGraphic> graphics;
  std::vector<ShownControl> controls;
};
ShownThings ListShownThings();

Rect OnCanvas(const SceneObject& object, const Rect& local);
Rect Common(const Rect& a, const Rect& b);  // without width or height when there is nothing

}  // namespace ScreenCheck
