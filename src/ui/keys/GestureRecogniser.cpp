#include "ui/keys/GestureRecogniser.h"

#include <algorithm>
#include <filesystem>

#include "engine/assets/Catalogue.h"
#include "engine/input/CancelledTouches.h"
#include "engine/objects/Stage.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/tasks/Waits.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Log.h"
#include "engine/widgets/Button.h"

COMPONENT(GestureRecogniser)

static void AddSample(std::vector<Gesture>& samples, const std::string& xml) {
  if (auto gesture = Gesture::Read(xml)) samples.push_back(*gesture);
}

void GestureRecogniser::LoadGestures() {
  // Copy the list before adding to it, because the pads of all later questions share the original.
  trainingSet = std::make_shared<std::vector<Gesture>>(*trainingSet);
  for (const std::string& key : Assets::Keys(Assets::Kind::Text, "GestureSet/Numeric"))
    AddSample(*trainingSet, Assets::LoadText(key).text);

  if (DataFolder::Path().empty()) return;
  std::error_code none;
  for (const auto& file : std::filesystem::directory_iterator(DataFolder::Path(), none)) {
    if (file.path().extension() != ".xml") continue;
    AddSample(*trainingSet, Files::Read(file.path()).value_or(""));
    Log::Warning(
        "The gesture file {} is in the data folder. If it is still needed, move it to the packaged gesture files",
        file.path().string());
  }
}

void GestureRecogniser::Reset() {
  RemoveLines();
  object->GetInSubtree<Text>(true)->SetText("");
  strokeId = -1;
  points.clear();
  isRecognised = false;
}

void GestureRecogniser::RemoveLines() {
  for (const Ref<SceneObject>& child : object->Children())
    if (child->Get<Line>()) Destroy(child);
}

// --- Drawing. A press only becomes a stroke when the finger moves, so a mere tap leaves no trace.

void GestureRecogniser::OnPointerDown(const PointerEvent&) {
  wasRecognitionPending = recognition.IsRunning();
  recognition.Stop();
  strokeHasBegun = false;
}

void GestureRecogniser::OnPointerUp(const PointerEvent&) {
  if (!strokeHasBegun && wasRecognitionPending) recognition = DelayRecognition();
}

void GestureRecogniser::OnDrag(const PointerEvent& event) {
  if (!strokeHasBegun) BeginStroke(event);
  if (!limitedArea || touchWithinTouchArea) AddPoint(event.position);
}

void GestureRecogniser::BeginStroke(const PointerEvent& event) {
  if (isRecognised) {
    points.clear();
    RemoveLines();
  }
  isRecognised = false;
  strokeHasBegun = true;
  ++strokeId;
  linesOfStroke.clear();
  BeginLine();
  AddPoint(event.pressPosition);
  OnInteractionStart.Call(event);
}

void GestureRecogniser::BeginLine() {
  currentGestureLineRenderer = Duplicate(gestureLineRenderer, object.Get());
  currentGestureLineRenderer->object->SetPosition(object->Position());
  currentGestureLineRenderer->SetInWorldUnits(true);
  currentGestureLineRenderer->Clear();
  linesOfStroke.push_back(currentGestureLineRenderer);
}

void GestureRecogniser::AddPoint(Vec2 canvasPosition) {
  points.push_back({{canvasPosition.x, -canvasPosition.y}, strokeId});
  if (currentGestureLineRenderer) currentGestureLineRenderer->Add(canvasPosition / Stage::CanvasUnitsPerWorldUnit());
}

// If the finger comes back, the same stroke continues, but no line is drawn across the gap.
void GestureRecogniser::OnPointerExit(const PointerEvent& event) {
  touchWithinTouchArea = false;
  if (limitedArea && event.isDragging && strokeHasBegun) BeginLine();
}

void GestureRecogniser::OnEndDrag(const PointerEvent& event) {
  strokeHasBegun = false;
  OnInteractionEnd.Call(event);  // call this first, because a tap presses the pad's button, which selects the pad
  if (Input::IsCancelled(event)) RemoveLastStroke();
  else if (MayBeTap()) HandleAsTap();
  else recognition = DelayRecognition();
}

float GestureRecogniser::MaxTapMovement() const {
  const float height = object->Height() * object->WorldScale().y;
  return std::min(PointerEvent::maxTapSlide, height * 0.4f);  // digits are larger than this
}

// Small fingers slide when they tap, and tremble when they rest, so a short stroke may be a tap.
bool GestureRecogniser::MayBeTap() const {
  return std::ranges::all_of(points, [this, longest = MaxTapMovement()](const GesturePoint& point) {
    return Distance(point.place, points.front().place) < longest;
  });
}

// Presses the pad's button. But keeps a longer line and reads it later, because it may be the ring of a small 9 whose
// stem is still to come.
void GestureRecogniser::HandleAsTap() {
  if (LengthOfStrokes(points) < MaxTapMovement()) ClearDrawing();
  else recognition = DelayRecognition();
  if (const Ref<Button> button = object->Get<Button>()) button->Press();
}

// Removes a stroke that the device has cancelled, such as the touch of a palm. Earlier strokes are still read.
void GestureRecogniser::RemoveLastStroke() {
  std::erase_if(points, [this](const GesturePoint& point) { return point.strokeId == strokeId; });
  for (const Ref<Line>& line : linesOfStroke)
    if (line) Destroy(line->object);
  if (!points.empty()) recognition = DelayRecognition();
}

void GestureRecogniser::ClearDrawing() {
  RemoveLines();
  points.clear();
}

// --- Reading

Routine GestureRecogniser::DelayRecognition() {
  co_await Seconds(recognitionDelay);
  Read();
}

void GestureRecogniser::RecogniseNow() {
  if (!recognition.IsRunning()) return;
  recognition.Stop();
  Read();
}

// Returns the diagonal of the bounding box.
static float BoundsDiagonal(const std::vector<GesturePoint>& drawing) {
  Vec2 low = drawing.front().place, high = low;
  for (const GesturePoint& point : drawing) {
    low = {std::min(low.x, point.place.x), std::min(low.y, point.place.y)};
    high = {std::max(high.x, point.place.x), std::max(high.y, point.place.y)};
  }
  return Distance(low, high);
}

void GestureRecogniser::Read() {
  if (points.empty()) return;
  const bool isTiny = MayBeTap() && BoundsDiagonal(points) < MaxTapMovement();
  if (isTiny && !object->GetInSubtree<Text>(true)->GetText().empty()) return ClearDrawing();  // keep the existing digit
  const GestureMatch match = FindNearest(Gesture(points), *trainingSet);
  if (isTiny || match.score <= minimumRequiredConfidenceScore)
    return RemoveLeadingTap() ? Read()
                              : OnUnmatchedGesture.Call();  // `isRecognised` stays false, as more strokes may follow
  isRecognised = true;
  if (expectedGesture.empty() || expectedGesture == match.name) AcceptMatch(match);
  else OnMatchedGesture.Call("IncorrectSymbol", 1);
}

// Removes the first stroke if it comes from a finger that trembled while tapping the pad. Such a stroke is a long line
// in a small area. The ring of a 9 has a shorter line for its size. Only called if no digit was recognised, so that no
// digit loses a stroke.
bool GestureRecogniser::RemoveLeadingTap() {
  const auto next = std::ranges::upper_bound(points, points.front().strokeId, {}, &GesturePoint::strokeId);
  const std::vector first(points.begin(), next);
  const float size = BoundsDiagonal(first);
  if (size >= BoundsDiagonal(points) / 2 || LengthOfStrokes(first) < size * 3) return false;
  points.erase(points.begin(), next);
  return true;
}

void GestureRecogniser::AcceptMatch(const GestureMatch& match) {
  auto label = object->GetInSubtree<Text>(true);
  label->SetText(match.name);
  OnMatchedGesture.Call(match.name, match.score);
  float opacity = label->Opacity();
  Tweens::Number(*label, 0, opacity, 0.5f, [label](float now) { label->SetOpacity(now); }).With(Ease::OutQuad);
  RemoveLines();
}
