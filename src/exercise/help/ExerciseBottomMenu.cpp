#include "exercise/help/ExerciseBottomMenu.h"

#include <algorithm>

#include "engine/values/Clock.h"
#include "exercise/ExerciseManager.h"
#include "localisation/Terms.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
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
  tabOpen = tab->object->Find("Overlay");
  tabClose = tab->object->Find("Close");

  magnifyingGlassButton->onClick.Add(this, [this] { ToggleMagnifier(); });
  toolsButton->onClick.Add(this, [this] { OpenTools(); });
  exitToolsButton->onClick.Add(this, [this] { OnToolsClosed(); });
  reportQuestionButton->onClick.Add(this, [this] { OpenQuestionReport(); });
  exitButton->onClick.Add(this, [this] { ConfirmQuit(); });
  skipButton->onClick.Add(this, [this] { exerciseManager->EndEarly(); });
  tab->onClick.Add(this, [this] {
    Input::IgnoreSecondTap();  // on a slow device, a second tap comes before the tab moves, and would undo the first
    isOpen ? Close(0.1f, true) : Open(0.1f);
  });
  background->object->Get<Button>()->onClick.Add(this, [this] { Close(0.1f, true); });
  tab->object->Add<Tab>();
  Close(0, false);
  object->SetActive(true);
}

void ExerciseBottomMenu::Open(float time) {
  exerciseManager->exerciseWalkthroughs->CancelWalkthroughs();
  bool hasRightAnswer = std::ranges::any_of(exerciseManager->responses, [](const auto& one) { return one.grade == 0; });
  bool canEndEarly = hasRightAnswer && SceneParameters::exercise == ExerciseNames::trickyQuestions;
  skipButton->object->SetActive(canEndEarly);
  exitButton->object->SetActive(!canEndEarly);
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
  fading.Stop();
  background->catchesTouches = opacity > 0;
  background->object->GetOrAdd<ModalBackdrop>()->SetEnabled(opacity > 0);
  auto set = [this](float value) { background->SetOpacity(value); };
  if (time > 0) fading = Tweens::Number(*background, background->Opacity(), opacity, time, set);
  else set(opacity);
}

// --- Dragging the tab

void ExerciseBottomMenu::Tab::OnDrag(const PointerEvent& event) {
  if (parent) parent->Drag(event.position.y);
}
void ExerciseBottomMenu::Tab::OnEndDrag(const PointerEvent&) {
  if (parent) parent->OpenOrCloseAfterDrag();
}

void ExerciseBottomMenu::Drag(float pointerHeight) {
  moving.Stop();
  fading.Stop();
  object->SetAnchoredPosition(closePosition + Vec2(0, std::clamp(pointerHeight * 2, 0.f, toolbarHeight)));
  background->SetOpacity(std::clamp(pointerHeight * 0.005f, 0.f, backdropOpacity));
}

void ExerciseBottomMenu::OpenOrCloseAfterDrag() {
  float shown = background->Opacity();
  if (openPosition.y - object->AnchoredPosition().y < 50) Open(backdropOpacity - shown);
  else Close(shown, true);
}

// --- The drawer's buttons

void ExerciseBottomMenu::ToggleMagnifier() {
  SetMagnifierSwitch(!tools->magnifier->ActiveSelf());
  tools->SetMagnifier(magnifierIsOn);
  if (magnifierIsOn) Close(0.1f, true);
}

void ExerciseBottomMenu::SetMagnifierSwitch(bool isOn) {
  magnifierIsOn = isOn;
  magnifyingGlassButton->object->Find("face/row/icon")->Get<Image>()->SetPicture(isOn ? magnifyingOn : magnifyingOff);
}

// Hides the tab, because it would cover part of the child's drawing.
void ExerciseBottomMenu::OpenTools() {
  Close(0.1f, true);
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
  int64_t today = Days::Today();
  Json reported = CurrentStateManager::GetJsonProperty<Json>("reportedQuestions", "versioned", Json::Object());
  if (reported.Get("currentDay", int64_t(0)) < today) {
    reported.Set("currentDay", today);
    reported.Set("questionIds", Json::List());
  }
  std::vector<Json> ids = reported["questionIds"].Items();
  bool isReported =
      std::ranges::any_of(ids, [&](const Json& id) { return id.ToInt64() == exerciseManager->questionData.id; });
  if (isReported) {
    exerciseManager->choiceModal->ShowPopup({.title = Terms::labelError(),
                                             .message = Terms::messageAlreadyReportedQuestion(),
                                             .primaryLabel = Terms::buttonContinue(),
                                             .titleIcon = ChoiceModal::TitleIcon::Warning,
                                             .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight});
  } else {
    const bool hasNoPin = !UserManager::HasAccount();
    exerciseManager->DisableAllKeypadsAndKeyboards();
    exerciseManager->pinModalManager->ShowWithAction(
        {this, [this] { reportQuestionModal->ShowPopup(); }},
        {this, [this] { exerciseManager->EnableAllKeypadsAndKeyboards(); }}, {}, {}, hasNoPin);
  }
  Close(0.1f, true);
}

void ExerciseBottomMenu::ConfirmQuit() {
  Close(0.1f, true);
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
