#include "questionstyles/instruments/QSMeasureAngle.h"

#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "questionstyles/parts/Entries.h"

QUESTION_STYLE(QSMeasureAngle, {"measureangle", MeasuringTheme})

static constexpr float answerMenuHeight = 200;
// While the answers' menu is hidden, it's this far below the bottom edge of the first menu.
static constexpr float hiddenMenuMargin = 10;

static std::vector<std::string> AnswersInDegrees(const std::string& field) {
  std::vector<std::string> answers = SplitList(field, "|");
  for (std::string& answer : answers) answer += "°";
  return answers;
}

void QSMeasureAngle::LoadQuestion(const Question& question) {
  PrepareFollowUp(question, *mcStage, AnswersInDegrees(question.c));
  const float firstDirection = ParseFloat(question.a);
  const float secondDirection = ParseFloat(question.b);
  ShowAngle(std::abs(firstDirection - secondDirection));
  const float bottomEdge = bottomMenu->LocalPosition().y - bottomMenu->Height() / 2;
  stageHiddenYPosition = bottomEdge - hiddenMenuMargin - answerMenuHeight / 2;

  ListenToPointer(*protractor, PointerKind::BeginDrag, this,
                  [this](const PointerEvent& event) { BeginDrag(Local(event.pressPosition)); });
  ListenToPointer(*protractor, PointerKind::Drag, this, [this](const PointerEvent& event) {
    finger = Local(event.position);
    Drag();
  });
}

void QSMeasureAngle::ShowAngle(float degrees) {
  const bool isReflex = degrees > 180;
  secondArm->SetRotation(degrees);
  arc->SetFill(degrees / 360);
  if (isReflex) angle->SetScale(Vec2(1, -1));  // mirrored, so that both arms stay in the upper half
}

// The first drag takes the protractor out of the menu.
void QSMeasureAngle::BeginDrag(Vec2 pressedAt) {
  dragOffset = protractor->LocalPosition() - pressedAt;
  if (phase == Phase::Locked) BeginRotation(pressedAt);
  if (phase != Phase::InMenu) return;
  phase = Phase::Free;
  HideMenu();
}

// The menu slides out of sight. Once the protractor is in place, it comes back with the answers.
void QSMeasureAngle::HideMenu() {
  constexpr float seconds = 0.5f;
  Tweens::SizeTo(*bottomMenu, {bottomMenu->Width(), answerMenuHeight}, seconds);
  menuMove = Tweens::MoveLocalYTo(*bottomMenu, stageHiddenYPosition, seconds);
}

void QSMeasureAngle::Drag() {
  constexpr float lockDistance = 50;
  if (phase == Phase::Locked) {
    const float fingerDirection = SignedAngleInDegrees(finger - angle->LocalPosition());
    protractor->SetRotation(fingerDirection - rotationOffset);
  } else if (phase == Phase::Free) {
    protractor->SetLocalPosition(ClampToBounds(finger + dragOffset));
    const bool isAtCorner = Distance(protractor->LocalPosition(), angle->LocalPosition()) < lockDistance;
    if (isAtCorner) Lock();
  }
}

void QSMeasureAngle::Lock() {
  constexpr float menuRise = answerMenuHeight + hiddenMenuMargin;  // up to where the first menu was
  phase = Phase::Locking;
  AskFollowUp();
  bottomMenu->SetAsLastSibling();  // otherwise, the protractor could cover answers when it's upside down
  menuMove.Stop();
  menuMove = Tweens::MoveLocalYTo(*bottomMenu, stageHiddenYPosition + menuRise, 0.5f);
  DONaturalLocalMove(*protractor, angle->LocalPosition(), 0.1f).Then(this, [this] {
    phase = Phase::Locked;
    BeginRotation(finger);  // if the finger is still down, it goes on by rotating the protractor
  });
}

void QSMeasureAngle::BeginRotation(Vec2 grip) {
  rotationOffset = SignedAngleInDegrees(grip - angle->LocalPosition()) - protractor->Rotation();
}
