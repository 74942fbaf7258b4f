#include "ui/keys/GestureRecogniser.h"

#include <algorithm>
#include <filesystem>

#include "engine/assets/Catalogue.h"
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

static void AddSamplesFromDataFolder(std::vector<Gesture>& samples) {
  if (DataFolder::Path().empty()) return;
  std::error_code ignoredError;
  for (const auto& file : std::filesystem::directory_iterator(DataFolder::Path(), ignoredError)) {
    if (file.path().extension() != ".xml") continue;
    AddSample(samples, Files::Read(file.path()).value_or(""));
    Log::Warning(
        "The gesture file {} is in the data folder. If it is still needed, move it to the packaged gesture files",
        file.path().string());
  }
}

void GestureRecogniser::LoadGestures() {
  // Copy the list before adding to it, because the pads of all later questions share the original.
  trainingSet = std::make_shared<std::vector<Gesture>>(*trainingSet);
  for (const std::string& key : Assets::Keys(Assets::Kind::Text, "GestureSet/Numeric"))
    AddSample(*trainingSet, Assets::LoadText(key).text);
  AddSamplesFromDataFolder(*trainingSet);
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

// Doesn't read the drawing while the finger is down, because it may be adding a stroke.
void GestureRecogniser::OnPointerDown(const PointerEvent&) {
  wasRecognitionPending = recognition.IsRunning();
  recognition.Stop();
  strokeHasBegun = false;
}

void GestureRecogniser::OnPointerUp(const PointerEvent&) {
  const bool hasNoNewStroke = !strokeHasBegun;
  if (hasNoNewStroke && wasRecognitionPending) recognition = DelayRecognition();
}

void GestureRecogniser::OnDrag(const PointerEvent& event) {
  if (!strokeHasBegun) BeginStroke(event);
  if (!limitedArea || touchWithinTouchArea) AddPoint(event.position);
}

void GestureRecogniser::BeginStroke(const PointerEvent& event) {
  if (isRecognised) ClearDrawing();  // the last digit is complete, so this stroke begins a new one
  isRecognised = false;
  strokeHasBegun = true;

  ++strokeId;
  linesOfStroke.clear();
  BeginLine();
  AddPoint(event.pressPosition);  // where the finger went down, because it has moved since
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
  if (event.isCancelled) RemoveLastStroke();
  else if (MayBeTap()) HandleAsTap();
  else recognition = DelayRecognition();
}

float GestureRecogniser::MaxTapMovement() const {
  constexpr float fractionOfPad = 0.4f;  // digits are larger than this
  const float padHeight = object->Height() * object->CanvasScale().y;
  return std::min(PointerEvent::maxTapSlide, padHeight * fractionOfPad);
}

// Small fingers slide when they tap, and tremble when they rest, so a short stroke may be a tap.
bool GestureRecogniser::MayBeTap() const {
  const float maxDistance = MaxTapMovement();
  auto isNearStart = [&](const GesturePoint& point) {
    return Distance(point.position, points.front().position) < maxDistance;
  };
  return std::ranges::all_of(points, isNearStart);
}

// Presses the pad's button. But keeps a longer line and reads it later, because it may be the ring of a small 9 whose
// stem is still to come.
void GestureRecogniser::HandleAsTap() {
  const bool isShort = LengthOfStrokes(points) < MaxTapMovement();
  if (isShort) ClearDrawing();
  else recognition = DelayRecognition();
  const Ref<Button> button = object->Get<Button>();
  if (button) button->Press();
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
  Vec2 low = drawing.front().position;
  Vec2 high = low;
  for (const GesturePoint& point : drawing) {
    low = {std::min(low.x, point.position.x), std::min(low.y, point.position.y)};
    high = {std::max(high.x, point.position.x), std::max(high.y, point.position.y)};
  }
  return Distance(low, high);
}

void GestureRecogniser::Read() {
  if (points.empty()) return;
  const bool isTiny = MayBeTap() && BoundsDiagonal(points) < MaxTapMovement();
  const bool showsDigit = !object->GetInSubtree<Text>(true)->GetText().empty();
  const bool isTapOnDigit = isTiny && showsDigit;
  if (isTapOnDigit) return ClearDrawing();  // the digit stays

  const GestureMatch match = FindNearest(Gesture(points), *trainingSet);
  const bool isUnclear = isTiny || match.score <= minimumRequiredConfidenceScore;
  if (isUnclear) {
    const bool hadLeadingTap = RemoveLeadingTap();
    if (hadLeadingTap) return Read();  // the other strokes may be clear on their own
    return OnUnmatchedGesture.Call();  // `isRecognised` stays false, as more strokes may follow
  }

  isRecognised = true;
  const bool isExpected = expectedGesture.empty() || expectedGesture == match.name;
  if (isExpected) AcceptMatch(match);
  else OnMatchedGesture.Call("IncorrectSymbol", 1);
}

// A finger that trembles while it taps draws a long line in a small area. The ring of a 9 has a shorter line for its
// size.
static bool LooksLikeTremble(const std::vector<GesturePoint>& stroke, const std::vector<GesturePoint>& drawing) {
  constexpr float maxFractionOfDrawing = 0.5f, minLengthPerSize = 3;
  const float size = BoundsDiagonal(stroke);
  const bool isSmall = size < BoundsDiagonal(drawing) * maxFractionOfDrawing;
  return isSmall && LengthOfStrokes(stroke) >= size * minLengthPerSize;
}

// Removes the first stroke if it comes from a finger that trembled while tapping the pad, and returns true if it did.
// Only called if no digit was recognised, so that no digit loses a stroke.
bool GestureRecogniser::RemoveLeadingTap() {
  const auto nextStroke = std::ranges::upper_bound(points, points.front().strokeId, {}, &GesturePoint::strokeId);
  const std::vector firstStroke(points.begin(), nextStroke);
  if (!LooksLikeTremble(firstStroke, points)) return false;
  points.erase(points.begin(), nextStroke);
  return true;
}

void GestureRecogniser::AcceptMatch(const GestureMatch& match) {
  const Ref<Text> label = object->GetInSubtree<Text>(true);
  label->SetText(match.name);
  OnMatchedGesture.Call(match.name, match.score);

  const float opacity = label->Opacity();
  Tweens::Number(*label, 0, opacity, 0.5f, [label](float current) { label->SetOpacity(current); }).With(Ease::OutQuad);
  RemoveLines();
}
