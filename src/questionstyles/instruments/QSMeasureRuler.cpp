#include "questionstyles/instruments/QSMeasureRuler.h"

#include "core/Util.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/overlap/Area.h"

QUESTION_STYLE(QSMeasureRuler, {"measureruler", MeasuringTheme})

void QSMeasureRuler::LoadQuestion(const Question& question) {
  constexpr int alignByHand = 0, snapIntoPlace = 2;
  const int mode = ParseInt(question.d.substr(0, question.d.find('|')));
  snapToLine = mode != alignByHand;
  slideAlongLine = mode != snapIntoPlace;

  constexpr float horizontal = 90;
  const float slope = ParseFloat(question.b) - horizontal;
  const float lengthInDivisions = std::max(0.f, ParseFloat(question.a));
  SetUpLine(lengthInDivisions, slope);
  menuVertical = std::abs(slope) >= 45;
  ShowMenu();
  PrepareFollowUp(question, menuVertical ? *sideMCOptions : *bottomMCOptions, Chars::Split(question.c, "|"));

  SetUpRotationHandle(*rotateRulerLeft);
  SetUpRotationHandle(*rotateRulerRight);
  ListenToPointer(*ruler, PointerKind::BeginDrag, this,
                  [this](const PointerEvent& event) { BeginDrag(Local(event.pressPosition)); });
  ListenToPointer(*ruler, PointerKind::Drag, this,
                  [this](const PointerEvent& event) { DragTo(Local(event.position) + dragOffset); });
}

void QSMeasureRuler::SetUpLine(float lengthInDivisions, float slope) {
  line->SetWidth(lengthInDivisions * division->Width());
  line->Get<Area>()->areaSize = line->Size() + Vec2(0, 80);  // children hold the ruler next to the line, so add room
  line->SetRotation(slope);
}

// The menu is below the line, with the ruler on it. For a steep line, it's on the right, and the ruler stands upright.
void QSMeasureRuler::ShowMenu() {
  menu = menuVertical ? sideMenu : bottomMenu;
  menu->SetActive(true);
  menuPosition = menu->LocalPosition();
  if (!menuVertical) return;

  line->SetLocalPosition(steepLinePlace->LocalPosition());
  ruler->SetRotation(90);
  ruler->SetLocalPosition(menuPosition - Vec2(ruler->Height() / 2, 0));
}

// Dragging a handle rotates the ruler around its pivot, so that the handle stays under the finger.
void QSMeasureRuler::SetUpRotationHandle(SceneObject& handle) {
  handle.SetActive(!snapToLine);
  auto directionTo = [this](Vec2 finger) { return SignedAngleInDegrees(Local(finger) - ruler->LocalPosition()); };
  ListenToPointer(handle, PointerKind::BeginDrag, this, [this, directionTo](const PointerEvent& event) {
    rotationOffset = directionTo(event.pressPosition) - ruler->Rotation();
  });
  ListenToPointer(handle, PointerKind::Drag, this, [this, directionTo](const PointerEvent& event) {
    if (IsInteractionEnabled()) ruler->SetRotation(directionTo(event.position) - rotationOffset);
  });
}

// The first drag takes the ruler out of the menu, which then slides away.
void QSMeasureRuler::BeginDrag(Vec2 pressedAt) {
  dragOffset = ruler->LocalPosition() - pressedAt;
  const bool isOutOfMenu = menuHidden;
  if (isOutOfMenu) return;
  menuHidden = true;
  menuMove = DOLocalTranslateX(*menu, menuVertical ? menu->Width() : -menu->Width(), 0.5f);
}

void QSMeasureRuler::DragTo(Vec2 target) {
  if (!IsInteractionEnabled()) return;
  const bool canSlide = slideAlongLine && line->Width() > 0;  // SlideTo divides by the line's length
  if (phase == Phase::Free) {
    ruler->SetLocalPosition(ClampToBounds(target));
    if (!questionRead && Util::Intersects(*ruler, *line)) OnRulerTouchedLine();
  } else if (phase == Phase::Attached && canSlide) {
    SlideTo(target);
  }
}

// Moves the ruler to the nearest point of the line. It may also go beyond each end, by half the line's length.
void QSMeasureRuler::SlideTo(Vec2 target) {
  const Vec2 start = PositionOf(*startOfLine);
  const Vec2 lineVector = PositionOf(*endOfLine) - start;
  const float fraction = Dot(target - start, lineVector) / Dot(lineVector, lineVector);
  ruler->SetLocalPosition(start + lineVector * std::clamp(fraction, -0.5f, 1.5f));
}

void QSMeasureRuler::OnRulerTouchedLine() {
  questionRead = true;
  AskFollowUp();
  menuMove.Stop();
  menuMove = Tweens::MoveLocalTo(*menu, menuPosition, 1);
  if (snapToLine) Snap();
}

Task<void> QSMeasureRuler::Snap() {
  constexpr float seconds = 0.3f;
  phase = Phase::Snapping;
  menu->SetAsLastSibling();  // otherwise, the ruler could cover answers, and the child couldn't move it away
  co_await Tweens::RotateTo(*ruler, line->Rotation(), seconds);
  co_await DONaturalLocalMove(*ruler, line->LocalPosition(), seconds);
  if (!slideAlongLine) {
    const Vec2 offset = PositionOf(*startOfLine) - PositionOf(*zeroMark);
    DOLocalTranslate(*ruler, offset, seconds);
  }
  phase = Phase::Attached;
}
