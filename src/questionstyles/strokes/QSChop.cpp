#include "questionstyles/strokes/QSChop.h"

#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/values/Log.h"

QUESTION_STYLE(QSChop, {"chop"})

namespace chop {

constexpr float lineRadius = 200, animationTime = 1.5f;
constexpr float degreesOfGrace = 8, minStrokeLength = 320, nearCentre = 500;
constexpr float maxSidewaysDistance = 300;  // farther to the side, a stroke hardly touches the picture

// Returns the direction in degrees, counter-clockwise from the vertical.
static float DegreesFromVertical(Vec2 direction) {
  return std::atan2(-direction.x, direction.y) * 180 / std::numbers::pi_v<float>;
}
static bool AreAnglesAligned(float first, float second) {
  return std::abs(std::remainder(first - second, 180.f)) < degreesOfGrace;
}

// Takes the x or y positions of a stroke's ends, relative to the centre. Returns true if the stroke leads to the other
// side of the centre, or began near it.
static bool LeadsAcross(float start, float end) {
  const bool endsOnOtherSide = (start > 0) == (end < 0);
  return endsOnOtherSide || std::abs(start) < nearCentre;
}

}  // namespace chop

void QSChop::LoadQuestion(const Question& question) {
  const std::string& picture = question.a;
  for (const std::string& text : Chars::Split(question.b, "|")) {
    const float angle = ParseFloat(text, NAN);
    const bool isAngle = std::isfinite(angle);
    if (isAngle) angles.push_back(std::fmod(angle, 180.f));
    else Log::Warning("Question {}: \"{}\" is not an angle", question.id, text);
  }
  if (angles.empty()) throw std::invalid_argument("there is no angle to cut at");

  LoadContent(*leftSide, picture);
  LoadContent(*rightSide, picture);
  SceneObject& canvas = *drawingCanvas;
  ListenToPointer(canvas, PointerKind::BeginDrag, this, [this](const PointerEvent& event) { BeginStroke(event); });
  ListenToPointer(canvas, PointerKind::Drag, this, [this](const PointerEvent& event) { UpdateStroke(event); });
  ListenToPointer(canvas, PointerKind::EndDrag, this, [this](const PointerEvent& event) { EndStroke(event); });
  LoadImageStage();
}

void QSChop::LoadImageStage() {
  ++angleIndex;
  const bool isFinished = angleIndex >= std::ssize(angles);
  if (isFinished) return MarkAnswer(true);

  SetInteractionEnabled(true);
  ShowWholePicture(angles[angleIndex]);
}

// Turns the guide line to this angle. The masks of the two halves turn with it, so that they meet at the line, and the
// pictures turn back to stay upright.
void QSChop::ShowWholePicture(float angle) {
  for (const Ref<SceneObject>& half : {leftSide, rightSide}) {
    half->SetRotation(-angle);
    half->Parent()->SetRotation(angle);
    half->Parent()->SetLocalPosition(drawingCanvas->LocalPosition());
    half->Get<Group>()->SetOpacity(1);
  }
  initialLine->SetRotation(angle);
}

// --- The stroke

void QSChop::BeginStroke(const PointerEvent& event) {
  isDrawing = IsInteractionEnabled();
  if (!isDrawing) return;
  strokeFade.Stop();
  lineStart = drawingCanvas->CanvasToLocal(event.pressPosition);
  UpdateStroke(event);
}

void QSChop::UpdateStroke(const PointerEvent& event) {
  if (!isDrawing) return;
  lineEnd = drawingCanvas->CanvasToLocal(event.position);
  const float length = Distance(lineStart, lineEnd);
  const float opacity = std::clamp(0.0015f * length, 0.3f, 1.f);
  stroke->SetColor(BrandColor::Grey.WithAlpha(opacity));
  stroke->SetPoints({lineStart, lineEnd});
}

// Doesn't count short strokes and strokes beside the picture as mistakes.
void QSChop::EndStroke(const PointerEvent& event) {
  if (!isDrawing) return;
  isDrawing = false;
  const bool isLongEnough = Distance(lineStart, lineEnd) > chop::minStrokeLength;
  const float sidewaysDistance = std::abs(lineStart.x + lineEnd.x) / 2;  // from the centre to the stroke's middle
  const bool isOverPicture = sidewaysDistance < chop::maxSidewaysDistance;
  const bool isAttempt = isLongEnough && isOverPicture && !event.isCancelled;
  if (!isAttempt) return FadeStroke(BrandColor::Grey);

  if (IsStrokeAlongCut()) return Split();
  MarkAnswer(false);
  FadeStroke(BrandColor::Red);
}

bool QSChop::IsStrokeAlongCut() const {
  const float angle = chop::DegreesFromVertical(lineEnd - lineStart);
  const bool isParallelToCut = chop::AreAnglesAligned(angle, angles[angleIndex]);
  // Seen from the centre, the far end of a stroke through the centre is in the stroke's own direction.
  const Vec2 farEnd = lineStart.Length() > lineEnd.Length() ? lineStart : lineEnd;
  const bool passesCentre = chop::AreAnglesAligned(angle, chop::DegreesFromVertical(farEnd));
  const bool leadsAcross = chop::LeadsAcross(lineStart.x, lineEnd.x) && chop::LeadsAcross(lineStart.y, lineEnd.y);
  return isParallelToCut && passesCentre && leadsAcross;
}

void QSChop::FadeStroke(const Color& color) {
  stroke->SetColor(color.WithAlpha(stroke->Opacity()));
  strokeFade = Tweens::FadeTo(*stroke, 0, 1);
}

void QSChop::Split() {
  SetInteractionEnabled(false);
  swoosh->Play();
  FadeStroke(BrandColor::Green);
  SlideAway(*leftSide, -1);
  SlideAway(*rightSide, 1).Then(this, [this] { LoadImageStage(); });
}

// `direction` is -1 for the left half and 1 for the right one.
Tween QSChop::SlideAway(SceneObject& half, float direction) {
  constexpr float tiltInDegrees = 30;
  const Vec2 target = drawingCanvas->LocalPosition() + Vec2(direction * chop::lineRadius, 0);
  Tweens::MoveLocalTo(*half.Parent(), target, chop::animationTime);
  Tweens::RotateTo(*half.Parent(), angles[angleIndex] - direction * tiltInDegrees, chop::animationTime);
  return Tweens::FadeTo(*half.Get<Group>(), 0.5f, chop::animationTime);
}
