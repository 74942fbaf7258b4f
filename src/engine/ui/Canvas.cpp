#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/objects/Stage.h"

namespace {
Vec2 canvasReference{1920, 1090}, canvasWindow{1920, 1090};
CanvasFit canvasFit = CanvasFit::ByHeight;

void FitCanvas() {
  float pixelsPerUnit = canvasWindow.y / canvasReference.y;
  if (canvasFit == CanvasFit::Whole) pixelsPerUnit = std::min(pixelsPerUnit, canvasWindow.x / canvasReference.x);
  Stage::SetSize(canvasWindow / pixelsPerUnit);
}
}  // namespace

void Canvas::SetReferenceSize(Vec2 size, CanvasFit fit) {
  canvasReference = size;
  canvasFit = fit;
  FitCanvas();
}

void Canvas::SetWindowSize(Vec2 pixels) {
  if (pixels.x < 1 || pixels.y < 1) return;  // minimised
  canvasWindow = pixels;
  FitCanvas();
}
float Canvas::Aspect() { return canvasWindow.x / canvasWindow.y; }
