#include "questionstyles/instruments/QSMeasureAngle.h"

#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"

QUESTION_STYLE(QSMeasureAngle, {"measureangle", MeasuringTheme})

void QSMeasureAngle::LoadQuestion(const Question& question) {
  std::vector<std::string> answers;
  for (const std::string& answer : Chars::Split(question.c, "|"))
    if (!Chars::IsBlank(answer)) answers.push_back(Chars::Trim(answer) + "°");
  PrepareFollowUp(question, *mcStage, answers);

  // A reflex angle is mirrored, so that both arms stay in the upper half.
  const float degrees = std::abs(ParseFloat(question.a) - ParseFloat(question.b));
  angle->Find("LineB")->SetRotation(degrees);
  angle->Find("Circle")->Get<Image>()->SetFill(degrees / 360);
  if (degrees > 180) angle->SetScale(Vec2(1, -1));
  stageHiddenYPosition = bottomMenu->LocalPosition().y - (bottomMenu->Height() / 2 + 110);

  ListenToPointer(*protractor, PointerKind::BeginDrag, this,
                  [this](const PointerEvent& event) { BeginDrag(Local(event.pressPosition)); });
  ListenToPointer(*protractor, PointerKind::Drag, this, [this](const PointerEvent& event) {
    finger = Local(event.position);
    Drag();
  });
}

void QSMeasureAngle::BeginDrag(Vec2 pressedAt) {
  dragOffset = protractor->LocalPosition() - pressedAt;
  if (phase == Phase::Locked) BeginRotation(pressedAt);
  if (phase != Phase::InMenu) return;
  phase = Phase::Free;
  Tweens::SizeTo(*bottomMenu, {bottomMenu->Width(), 200}, 0.5f);
  menuMove = Tweens::MoveLocalYTo(*bottomMenu, stageHiddenYPosition, 0.5f);
}

void QSMeasureAngle::Drag() {
  constexpr float lockDistance = 50;
  if (phase == Phase::Locked)
    protractor->SetRotation(SignedAngleInDegrees(finger - angle->LocalPosition()) - rotationOffset);
  if (phase != Phase::Free) return;
  protractor->SetLocalPosition(ClampToBounds(finger + dragOffset));
  if (Distance(protractor->LocalPosition(), angle->LocalPosition()) < lockDistance) Lock();
}

void QSMeasureAngle::Lock() {
  phase = Phase::Locking;
  AskFollowUp();
  bottomMenu->SetAsLastSibling();  // otherwise, the protractor could cover answers when it's upside down
  menuMove.Stop();
  menuMove = Tweens::MoveLocalYTo(*bottomMenu, stageHiddenYPosition + 210, 0.5f);
  DONaturalLocalMove(*protractor, angle->LocalPosition(), 0.1f).Then(this, [this] {
    phase = Phase::Locked;
    BeginRotation(finger);
  });
}

void QSMeasureAngle::BeginRotation(Vec2 grip) {
  rotationOffset = SignedAngleInDegrees(grip - angle->LocalPosition()) - protractor->Rotation();
}
