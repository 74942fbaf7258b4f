#include "ui/shapes/DrawingSheet.h"

#include <algorithm>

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
  const bool isOnSheet = object->LocalRect().Contains(object->CanvasToLocal(canvasPosition));
  if (!isOnSheet) return;
  if (!lastPoint) BeginStroke(canvasPosition);

  const Vec2 point = lineLayer->CanvasToLocal(canvasPosition);
  if (erasing) {
    const float radius = std::max(reach, Distance(*lastPoint, point));  // leaves no gaps if the finger moves fast
    EraseLineNear(point, radius);
  } else if (currentLine) {
    currentLine->Add(point);
  }
  lastPoint = point;
}

void DrawingSheet::OnPointerUp(const PointerEvent& event) {
  const bool wasCancelled = currentLine && event.isCancelled;  // by the device, as it may have been a palm
  if (wasCancelled) {
    std::erase(lines, currentLine);
    Destroy(currentLine->object);
  }
  EndStroke();
  onLineDrawn.Call();
}

void DrawingSheet::EndStroke() {
  const bool isTap = currentLine && currentLine->Count() == 1;
  if (isTap) currentLine->Add(*lastPoint + Vec2(0.1f, 0));  // a line with a single point would be invisible
  currentLine = nullptr;
  lastPoint.reset();
}

// Rubs out one stroke per call, the oldest first.
void DrawingSheet::EraseLineNear(Vec2 point, float radius) {
  auto isNear = [&](Vec2 linePoint) { return Distance(linePoint, point) < radius; };
  auto isTouched = [&](const Ref<Line>& line) { return std::ranges::any_of(line->Points(), isNear); };
  const auto touched = std::ranges::find_if(lines, isTouched);
  if (touched == lines.end()) return;
  Destroy((*touched)->object);
  lines.erase(touched);
}

void DrawingSheet::RemoveLinesOutside() {
  auto isOnSheet = [this](Vec2 point) {
    return object->LocalRect().Contains(lineLayer->ConvertPointTo(*object, point));
  };
  std::erase_if(lines, [&](const Ref<Line>& line) {
    const bool isOutside = std::ranges::none_of(line->Points(), isOnSheet);
    if (isOutside) Destroy(line->object);
    return isOutside;
  });
}

void DrawingSheet::Reset() {
  EndStroke();
  for (const Ref<Line>& line : std::exchange(lines, {})) Destroy(line->object);
}
