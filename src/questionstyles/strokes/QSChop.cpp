#include "questionstyles/strokes/QSChop.h"

#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/input/CancelledTouches.h"
#include "engine/values/Log.h"

QUESTION_STYLE(QSChop, {"chop"})

namespace chop {

constexpr float lineRadius = 200, animationTime = 1.5f;
constexpr float degreesOfGrace = 8, minStrokeLength = 320, nearCentre = 500, farFromCentre = 300;

// Returns the direction in degrees, counter-clockwise from the vertical.
static float DegreesFromVertical(Vec2 direction) {
  return std::atan2(-direction.x, direction.y) * 180 / std::numbers::pi_v<float>;
}
static bool AreAnglesAligned(float first, float second) {
  return std::abs(std::remainder(first - second, 180.f)) < degreesOfGrace;
}

}  // namespace chop

void QSChop::LoadQuestion(const Question& question) {
  for (const std::string& text : Chars::Split(question.b, "|")) {
    const float angle = ParseFloat(text, NAN);
    if (std::isfinite(angle)) angles.push_back(std::fmod(angle, 180.f));
    else Log::Warning("Question {}: \"{}\" is not an angle", question.id, text);
  }
  if (angles.empty()) throw std::invalid_argument("there is no angle to cut at");
  LoadContent(*leftSide, question.a);
  LoadContent(*rightSide, question.a);

  SceneObject& canvas = *drawingCanvas;
  ListenToPointer(canvas, PointerKind::BeginDrag, this, [this](const PointerEvent& event) { BeginStroke(event); });
  ListenToPointer(canvas, PointerKind::Drag, this, [this](const PointerEvent& event) { UpdateStroke(event); });
  ListenToPointer(canvas, PointerKind::EndDrag, this, [this](const PointerEvent& event) { EndStroke(event); });
  LoadImageStage();
}

void QSChop::LoadImageStage() {
  if (++angleIndex >= std::ssize(angles)) {
    submitStatus = 1;
    return;
  }
  SetInteractionEnabled(true);
  const float angle = angles[angleIndex];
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
  stroke->SetColor(BrandColor::Grey.WithAlpha(std::clamp(0.0015f * Distance(lineStart, lineEnd), 0.3f, 1.f)));
  stroke->SetPoints({lineStart, lineEnd});
}

void QSChop::EndStroke(const PointerEvent& event) {
  if (!std::exchange(isDrawing, false)) return;
  const bool isAttempt = !Input::IsCancelled(event) && Distance(lineStart, lineEnd) > chop::minStrokeLength &&
                         std::abs(lineStart.x + lineEnd.x) / 2 < chop::farFromCentre;
  if (!isAttempt) return FadeStroke(BrandColor::Grey);
  if (IsStrokeAlongCut()) return Split();
  submitStatus = -1;
  FadeStroke(BrandColor::Red);
}

bool QSChop::IsStrokeAlongCut() const {
  const float angle = chop::DegreesFromVertical(lineEnd - lineStart);
  const bool spansAcross = (lineStart.x < lineEnd.x) == (0 < lineEnd.x) || std::abs(lineStart.x) < chop::nearCentre;
  const bool spansDown = (lineEnd.y < 0) == (0 < lineStart.y) || std::abs(lineStart.y) < chop::nearCentre;
  // Use the end farther from the centre, so that the direction of the stroke doesn't matter.
  const Vec2 end = lineStart.Length() > lineEnd.Length() ? lineStart : lineEnd;
  return chop::AreAnglesAligned(angle, angles[angleIndex]) &&
         chop::AreAnglesAligned(angle, chop::DegreesFromVertical(end)) && spansAcross && spansDown;
}

void QSChop::FadeStroke(const Color& color) {
  stroke->SetColor(color.WithAlpha(stroke->Opacity()));
  strokeFade = Tweens::FadeTo(*stroke, 0, 1);
}

void QSChop::Split() {
  SetInteractionEnabled(false);
  swoosh->Play();
  FadeStroke(BrandColor::Green);
  auto slide = [this](SceneObject& half, float side) {
    const Vec2 place = drawingCanvas->LocalPosition() + Vec2(side * chop::lineRadius, 0);
    Tweens::MoveLocalTo(*half.Parent(), place, chop::animationTime);
    Tweens::RotateTo(*half.Parent(), angles[angleIndex] - side * 30, chop::animationTime);
    return Tweens::FadeTo(*half.Get<Group>(), 0.5f, chop::animationTime);
  };
  slide(*leftSide, -1);
  slide(*rightSide, 1).Then(this, [this] { LoadImageStage(); });
}
