// A sheet to draw on with a finger, and to rub out whole strokes from. Its graphic takes the touches.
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
  Ref<Line> lineTemplate;      // what a stroke looks like; hidden, and outside the layer
  Ref<SceneObject> lineLayer;  // holds nothing but the strokes
  float reach = 50;            // of an eraser that moves slowly
  bool erasing = false;
  std::vector<Ref<Line>> lines;  // as they were drawn
  Callback<> onLineDrawn;        // the finger has lifted, with pen or eraser

  void BeginStroke(Vec2 canvasPosition);
  void DrawTo(Vec2 canvasPosition);
  void Reset();
  void DropLinesOutside();  // no eraser would reach them

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override { DrawTo(event.position); }
  void OnPointerUp(const PointerEvent& event) override;
  void OnDisable() override { EndStroke(); }

  FIELDS(lineTemplate, lineLayer, reach)

 private:
  Ref<Line> currentLine;          // of the pen: the eraser leaves no trail
  std::optional<Vec2> lastPoint;  // none between strokes

  void EndStroke();
  void RubOutAround(Vec2 point, float radius);
};
