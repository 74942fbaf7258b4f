#include "ui/shapes/DrawingSheet.h"

#include <algorithm>

#include "engine/input/CancelledTouches.h"

COMPONENT(DrawingSheet)

void DrawingSheet::BeginStroke(Vec2 canvasPosition) {
  EndStroke();
  lastPoint = lineLayer->CanvasToLocal(canvasPosition);
  if (erasing) return;
  currentLine = Duplicate(lineTemplate, lineLayer.Get());
  currentLine->object->SetLocalPosition({});
  currentLine->object->SetScale(1);
  currentLine->SetPoints({*lastPoint});
  lines.push_back(currentLine);
}

// Tapping with the eraser also rubs out.
void DrawingSheet::OnPointerDown(const PointerEvent& event) {
  BeginStroke(event.position);
  if (erasing) EraseLineNear(*lastPoint, reach);
}

// A drag can also start a stroke, because something on the sheet may have taken the first touch. The stroke pauses
// while the finger is outside the sheet.
void DrawingSheet::DrawOrEraseTo(Vec2 canvasPosition) {
  if (!object->LocalRect().Contains(object->CanvasToLocal(canvasPosition))) return;
  if (!lastPoint) BeginStroke(canvasPosition);
  const Vec2 point = lineLayer->CanvasToLocal(canvasPosition);
  if (erasing) EraseLineNear(point, std::max(reach, Distance(*lastPoint, point)));
  else if (currentLine) currentLine->Add(point);
  lastPoint = point;
}

void DrawingSheet::OnPointerUp(const PointerEvent& event) {
  if (currentLine && Input::IsCancelled(event)) {  // the device has cancelled the touch, which may have been a palm
    std::erase(lines, currentLine);
    Destroy(currentLine->object);
  }
  EndStroke();
  onLineDrawn.Call();
}

void DrawingSheet::EndStroke() {
  if (currentLine && currentLine->Count() == 1) currentLine->Add(*lastPoint + Vec2(0.1f, 0));  // a tap draws a dot
  currentLine = nullptr;
  lastPoint.reset();
}

// Rubs out one stroke per call, the oldest first.
void DrawingSheet::EraseLineNear(Vec2 point, float radius) {
  const auto touched = std::ranges::find_if(lines, [&](const Ref<Line>& line) {
    return std::ranges::any_of(line->Points(), [&](Vec2 own) { return Distance(own, point) < radius; });
  });
  if (touched == lines.end()) return;
  Destroy((*touched)->object);
  lines.erase(touched);
}

void DrawingSheet::RemoveLinesOutside() {
  std::erase_if(lines, [this](const Ref<Line>& line) {
    const bool isOutside = std::ranges::none_of(line->Points(), [this](Vec2 point) {
      return object->LocalRect().Contains(lineLayer->ConvertPointTo(*object, point));
    });
    if (isOutside) Destroy(line->object);
    return isOutside;
  });
}

void DrawingSheet::Reset() {
  EndStroke();
  for (const Ref<Line>& line : std::exchange(lines, {})) Destroy(line->object);
}
