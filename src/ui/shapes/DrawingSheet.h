// A sheet on which the child draws with a finger, and rubs out whole strokes. Its graphic takes the touches.
//
//   <shape component="DrawingSheet" reach="20" lineTemplate="pen"> … <object name="lineLayer" stretch="0"/> </shape>
#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/graphics/Line.h"
#include "engine/input/Pointer.h"
#include "ui/Callback.h"

class DrawingSheet : public Component, public HandlesPointerDown, public HandlesDrag, public HandlesPointerUp {
 public:
  Ref<Line> lineTemplate;      // template for strokes; must be hidden and outside the layer
  Ref<SceneObject> lineLayer;  // must only contain the strokes
  float reach = 50;            // radius of the eraser when it moves slowly
  bool erasing = false;
  std::vector<Ref<Line>> lines;  // in drawing order
  Callback<> onLineDrawn;        // called when the finger lifts, with the pen or the eraser

  void BeginStroke(Vec2 canvasPosition);
  void DrawOrEraseTo(Vec2 canvasPosition);
  void Reset();
  void RemoveLinesOutside();  // removes strokes outside the sheet, because the eraser can't reach them

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override { DrawOrEraseTo(event.position); }
  void OnPointerUp(const PointerEvent& event) override;
  void OnDisable() override { EndStroke(); }

  FIELDS(lineTemplate, lineLayer, reach)

 private:
  Ref<Line> currentLine;          // the pen's current stroke; the eraser leaves no trail
  std::optional<Vec2> lastPoint;  // not set between strokes

  void EndStroke();
  void EraseLineNear(Vec2 point, float radius);
};
