#include "questionstyles/instruments/QSMeasureRuler.h"

#include "core/Util.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/overlap/Area.h"

QUESTION_STYLE(QSMeasureRuler, {"measureruler", MeasuringTheme})

void QSMeasureRuler::LoadQuestion(const Question& question) {
  const int mode = ParseInt(question.d.substr(0, question.d.find('|')));
  snapToLine = mode != 0;
  slideAlongLine = mode != 2;
  const float slope = ParseFloat(question.b) - 90;
  line->SetWidth(std::max(0.f, ParseFloat(question.a)) * division->Width());
  line->Get<Area>()->areaSize = line->Size() + Vec2(0, 80);  // children hold the ruler next to the line, so add room
  line->SetRotation(slope);

  menuVertical = std::abs(slope) >= 45;
  menu = menuVertical ? sideMenu : bottomMenu;
  menu->SetActive(true);
  menuPosition = menu->LocalPosition();
  if (menuVertical) {
    line->SetLocalPosition(steepLinePlace->LocalPosition());
    ruler->SetRotation(90);
    ruler->SetLocalPosition(menuPosition - Vec2(ruler->Height() / 2, 0));
  }
  PrepareFollowUp(question, menuVertical ? *sideMCOptions : *bottomMCOptions, Chars::Split(question.c, "|"));

  SetUpRotationHandle(*rotateRulerLeft);
  SetUpRotationHandle(*rotateRulerRight);
  ListenToPointer(*ruler, PointerKind::BeginDrag, this,
                  [this](const PointerEvent& event) { BeginDrag(Local(event.pressPosition)); });
  ListenToPointer(*ruler, PointerKind::Drag, this,
                  [this](const PointerEvent& event) { DragTo(Local(event.position) + dragOffset); });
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

void QSMeasureRuler::BeginDrag(Vec2 pressedAt) {
  dragOffset = ruler->LocalPosition() - pressedAt;
  if (std::exchange(menuHidden, true)) return;
  menuMove = DOLocalTranslateX(*menu, menuVertical ? menu->Width() : -menu->Width(), 0.5f);
}

void QSMeasureRuler::DragTo(Vec2 target) {
  if (!IsInteractionEnabled()) return;
  if (phase == Phase::Free) {
    ruler->SetLocalPosition(ClampToBounds(target));
    if (!questionRead && Util::Intersects(*ruler, *line)) OnRulerTouchedLine();
  } else if (phase == Phase::Attached && slideAlongLine && line->Width() > 0) {
    const Vec2 start = PositionOf(*startOfLine), way = PositionOf(*endOfLine) - start;
    ruler->SetLocalPosition(start + way * std::clamp(Dot(target - start, way) / Dot(way, way), -0.5f, 1.5f));
  }
}

void QSMeasureRuler::OnRulerTouchedLine() {
  questionRead = true;
  AskFollowUp();
  menuMove.Stop();
  menuMove = Tweens::MoveLocalTo(*menu, menuPosition, 1);
  if (snapToLine) Snap();
}

Task<void> QSMeasureRuler::Snap() {
  phase = Phase::Snapping;
  menu->SetAsLastSibling();  // otherwise, the ruler could cover answers, and the child couldn't move it away
  co_await Tweens::RotateTo(*ruler, line->Rotation(), 0.3f);
  co_await DONaturalLocalMove(*ruler, line->LocalPosition(), 0.3f);
  if (!slideAlongLine) DOLocalTranslate(*ruler, PositionOf(*startOfLine) - PositionOf(*ruler->Find("ZeroCM")), 0.3f);
  phase = Phase::Attached;
}
