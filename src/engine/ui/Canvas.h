// Screens are laid out in canvas units. The app sets the canvas size that its screens are designed for, and how the
// canvas adapts to a window of another shape.
#pragma once

#include "engine/values/Geometry.h"

enum class CanvasFit {
  ByHeight,  // always as high as the reference; the width follows the window
  Whole      // always shows the whole reference; spare room makes the canvas wider or taller
};

namespace Canvas {

void SetReferenceSize(Vec2 size, CanvasFit fit);

void SetWindowSize(Vec2 pixels);  // call this whenever the window's size changes
float Aspect();                   // the window's width divided by its height

}  // namespace Canvas
