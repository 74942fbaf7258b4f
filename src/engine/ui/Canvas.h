// The canvas in whose units everything is measured. It follows the window: the app gives the size that its
// screens are drawn for, and how that size fits into a window of another shape.
#pragma once

#include "engine/values/Geometry.h"

enum class CanvasFit {
  ByHeight,  // always as high as the reference; wider or narrower with the window
  Whole      // the whole reference is seen; the canvas grows in the other direction
};

namespace Canvas {

void SetReference(Vec2 size, CanvasFit fit);

void SetWindow(Vec2 pixels);  // whenever the window's size changes
float Aspect();               // of the window: width divided by height

}  // namespace Canvas
