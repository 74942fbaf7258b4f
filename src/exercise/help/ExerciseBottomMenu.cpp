#include "exercise/help/ExerciseBottomMenu.h"

#include <algorithm>

#include "engine/values/Clock.h"
#include "exercise/ExerciseManager.h"
#include "localisation/Terms.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/dialogs/ModalBackdrop.h"

COMPONENT(ExerciseBottomMenu)
using ExerciseBottomMenuTab = ExerciseBottomMenu::Tab;
COMPONENT(ExerciseBottomMenuTab)

void ExerciseBottomMenu::Initialise() {
  tools->object->SetActive(false);
  reportQuestionModal->object->SetActive(false);
  toolbarHeight = object->Height();
  openPosition = object->AnchoredPosition();
  closePosition = openPosition - Vec2(0, toolbarHeight);

  magnifyingGlassButton->onClick.Add(this, [this] { ToggleMagnifier(); });
  toolsButton->onClick.Add(this, [this] { OpenTools(); });
  exitToolsButton->onClick.Add(this, [this] { OnToolsClosed(); });
  reportQuestionButton->onClick.Add(this, [this] { OpenQuestionReport(); });
  exitButton->onClick.Add(this, [this] { ConfirmQuit(); });
  skipButton->onClick.Add(this, [this] { exerciseManager->EndEarly(); });
  tab->onClick.Add(this, [this] { OnTabClicked(); });
  background->object->Get<Button>()->onClick.Add(this, [this] { SlideClosed(); });
  tab->object->Add<Tab>();

  Close(0, /*playAudio=*/false);
  object->SetActive(true);
}

void ExerciseBottomMenu::OnTabClicked() {
  Input::IgnoreSecondTap();  // on a slow device, a second tap comes before the tab moves, and would undo the first
  if (isOpen) SlideClosed();
  else Open(slideTime);
}

// Usually shows the button that leaves the exercise. Once a tricky question is right, it's the one that ends the
// exercise and shows the results.
void ExerciseBottomMenu::ShowExitOrSkip() {
  const bool hasRightAnswer =
      std::ranges::any_of(exerciseManager->responses, &QuestionResponse::IsCorrectOnFirstAttempt);
  const bool canEndEarly = hasRightAnswer && SceneParameters::exercise == ExerciseNames::trickyQuestions;
  skipButton->object->SetActive(canEndEarly);
  exitButton->object->SetActive(!canEndEarly);
}

void ExerciseBottomMenu::Open(float time) {
  exerciseManager->exerciseWalkthroughs->CancelWalkthroughs();
  ShowExitOrSkip();

  menuSwipeIn->Play();
  isOpen = true;
  MoveTo(openPosition, time);
  FadeBackdrop(backdropOpacity, time);
  tabOpen->SetActive(false);
  tabClose->SetActive(true);
  tabClose->SetScale(0);
  Tweens::ScaleTo(*tabClose, 1, 0.3f).With(Ease::OutBack);
}

void ExerciseBottomMenu::Close(float time, bool playAudio) {
  if (playAudio) menuSwipeOut->Play();
  isOpen = false;
  MoveTo(closePosition, time);
  FadeBackdrop(0, time);
  tabClose->SetActive(false);
  tabOpen->SetActive(true);
}

void ExerciseBottomMenu::MoveTo(Vec2 position, float time) {
  moving.Stop();
  if (time <= 0) return object->SetAnchoredPosition(position);
  moving = Tweens::MoveAnchoredTo(*object, position, time);
}

void ExerciseBottomMenu::FadeBackdrop(float opacity, float time) {
  const bool isVisible = opacity > 0;
  fading.Stop();
  background->catchesTouches = isVisible;
  background->object->GetOrAdd<ModalBackdrop>()->SetEnabled(isVisible);
  auto setOpacity = [this](float value) { background->SetOpacity(value); };
  if (time > 0) fading = Tweens::Number(*background, background->Opacity(), opacity, time, setOpacity);
  else setOpacity(opacity);
}

// --- Dragging the tab

void ExerciseBottomMenu::Tab::OnDrag(const PointerEvent& event) {
  if (parent) parent->Drag(event.position.y);
}
void ExerciseBottomMenu::Tab::OnEndDrag(const PointerEvent&) {
  if (parent) parent->OpenOrCloseAfterDrag();
}

void ExerciseBottomMenu::Drag(float pointerHeight) {
  constexpr float speed = 2;  // the drawer moves faster than the finger
  constexpr float opacityPerUnit = 0.005f;
  moving.Stop();
  fading.Stop();
  const float visibleHeight = std::clamp(pointerHeight * speed, 0.f, toolbarHeight);
  object->SetAnchoredPosition(closePosition + Vec2(0, visibleHeight));
  background->SetOpacity(std::clamp(pointerHeight * opacityPerUnit, 0.f, backdropOpacity));
}

// The less the backdrop still has to fade, the less time the drawer takes.
void ExerciseBottomMenu::OpenOrCloseAfterDrag() {
  constexpr float opacityPerSecond = 1;
  const float timeToClose = background->Opacity() / opacityPerSecond;
  const float timeToOpen = (backdropOpacity - background->Opacity()) / opacityPerSecond;
  const float distanceToOpen = openPosition.y - object->AnchoredPosition().y;
  const bool isNearlyOpen = distanceToOpen < 50;
  if (isNearlyOpen) Open(timeToOpen);
  else Close(timeToClose, /*playAudio=*/true);
}

// --- The drawer's buttons

void ExerciseBottomMenu::ToggleMagnifier() {
  const bool isOn = !tools->magnifier->ActiveSelf();
  SetMagnifierSwitch(isOn);
  tools->SetMagnifier(isOn);
  if (isOn) SlideClosed();
}

void ExerciseBottomMenu::SetMagnifierSwitch(bool isOn) {
  magnifierIsOn = isOn;
  magnifyingGlassIcon->SetPicture(isOn ? magnifyingOn : magnifyingOff);
}

// Hides the tab, because it would cover part of the child's drawing.
void ExerciseBottomMenu::OpenTools() {
  SlideClosed();
  tab->object->SetActive(false);
  tools->SetMagnifier(false);
  tools->object->SetActive(true);
}

void ExerciseBottomMenu::OnToolsClosed() {
  tab->object->SetActive(true);
  tools->SetMagnifier(magnifierIsOn);
}

// Each question can be reported once a day.
void ExerciseBottomMenu::OpenQuestionReport() {
  if (CurrentStateManager::currentState.IsNull()) return;

  const int64_t questionId = exerciseManager->questionData.id;
  const std::vector<Json> reportedIds = ReportForm::IdsReportedToday("reportedQuestions", "questionIds").Items();
  const bool isReported = std::ranges::any_of(reportedIds, [&](const Json& id) { return id.ToInt64() == questionId; });
  if (isReported) ShowAlreadyReportedPopup();
  else AskAdultToReport();
  SlideClosed();
}

void ExerciseBottomMenu::ShowAlreadyReportedPopup() {
  exerciseManager->choiceModal->ShowPopup({.title = Terms::labelError(),
                                           .message = Terms::messageAlreadyReportedQuestion(),
                                           .primaryLabel = Terms::buttonContinue(),
                                           .titleIcon = ChoiceModal::TitleIcon::Warning,
                                           .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight});
}

void ExerciseBottomMenu::AskAdultToReport() {
  const bool hasNoPin = !UserManager::HasAccount();
  auto showReport = [this] { reportQuestionModal->ShowPopup(); };
  auto enableTyping = [this] { exerciseManager->EnableAllKeypadsAndKeyboards(); };
  exerciseManager->DisableAllKeypadsAndKeyboards();
  exerciseManager->pinModalManager->ShowWithAction({this, showReport}, {this, enableTyping}, /*pinTitleText=*/{},
                                                   /*pinMessageText=*/{}, /*forceParentalGate=*/hasNoPin);
}

void ExerciseBottomMenu::ConfirmQuit() {
  SlideClosed();
  exerciseManager->choiceModal->ShowPopup({.title = Terms::messageAreYouSureYouWantToQuit(),
                                           .message = Terms::messageYouWontBeAbleToCollectTheStarsYouveEarned(),
                                           .primaryLabel = Terms::buttonExit(),
                                           .secondaryLabel = Terms::buttonReturnToQuestion(),
                                           .primaryRightIcon = CTAButton::ButtonIcon::Close,
                                           .secondaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
                                           .primaryColour = CTAButton::ColourTheme::White,
                                           .secondaryColour = CTAButton::ColourTheme::Blue,
                                           .primaryButtonOnClick = {this, [this] { exerciseManager->Quit(); }}});
}
