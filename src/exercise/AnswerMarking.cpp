#include <algorithm>

#include "core/Util.h"
#include "engine/input/Pointer.h"
#include "engine/tasks/Waits.h"
#include "exercise/ExerciseManager.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/keys/Keyboard.h"
#include "ui/keys/Keypad.h"

static void LogSampleAnswer(const std::string& result) {
  if (SceneParameters::exercise == ExerciseNames::sampleQuestions)
    AnalyticsManager::LogEvent("sample_question_answered", "correct_or_incorrect", result);
}

// A double tap, or pressing Return repeatedly, doesn't count as a second mistake.
static constexpr double doublePressTime = 0.3;

void ExerciseManager::Update() {
  if (!questionStyle || isSubmitted || questionStyle->SubmitStatus() == 0) return;
  const bool isCorrect = questionStyle->SubmitStatus() == 1;
  if (!isCorrect && Clock::Now() < ignoreMistakesUntil) {
    ignoreMistakesUntil = Clock::Now() + doublePressTime;
    return questionStyle->SetSubmitStatus(0);
  }
  if (!isCorrect && exerciseWalkthroughs->IsExampleWalkthroughOpen() && !InAssessment()) {
    // Ignore this wrong answer, and any others that follow quickly. The lesson's "Next" button may just have been in
    // the same place, so the taps were probably meant for the lesson.
    walkthrough->Dismiss(false);
    ignoreMistakesUntil = Clock::Now() + doublePressTime;
    return questionStyle->SetSubmitStatus(0);
  }
  CheckAnswer(isCorrect);
}

Task<void> ExerciseManager::CheckAnswer(bool isCorrect, std::optional<AssessmentResponse> overrideResponse) {
  if (std::exchange(isSubmitted, true)) co_return;
  AssessmentResponse attempt = overrideResponse.value_or(AssessmentResponse{
      isCorrect, 0, TakeAttemptSeconds(), questionData.concept_id, false, SceneParameters::exerciseAttempt});
  helpMenu->object->SetActive(false);  // hide the menu first, because that enables typing again
  DisableAllKeypadsAndKeyboards();

  if (InAssessment()) {
    co_await RecordAssessmentAttempt(attempt);
    co_return;
  }
  attempts.push_back(attempt);
  if (isCorrect) co_await HandleCorrectAnswer();
  else co_await HandleIncorrectAttempt();
}

// Returns whole seconds, without the time spent on walkthroughs.
Decimal ExerciseManager::TakeAttemptSeconds() {
  const double seconds = Clock::Now() - timeAttemptStarted;
  return int64_t(std::clamp(seconds - exerciseWalkthroughs->TakeWalkthroughSeconds(), 0.0, 2147483647.0));
}

// --- Right

Task<void> ExerciseManager::HandleCorrectAnswer() {
  if (!TryLeaveQuestion(questionIndex)) co_return;
  if (questionStyle) questionStyle->SetInteractionEnabled(false);
  correctSound->Play();
  if (incorrectCount == 0 && questionIndex < maxQuestionCount) FlyStarToSlot();
  LogSampleAnswer("Correct Answer");
  co_await Seconds(1);
  co_await ShowNextQuestion();
}

void ExerciseManager::FlyStarToSlot() {
  Ref<SceneObject> slot = starGroup->Child(questionIndex);
  Ref<SceneObject> star = Duplicate(*starTemplate->object, starTemplate->object->Parent());
  star->SetActive(true);
  Tweens::RotateBy(*star, 720, 1);
  Tweens::ScaleTo(*star, slot->Width() * slot->WorldScale().x / star->Width(), 1);
  Tweens::MoveToCanvasPosition(*star, slot->Position(), 1).Then(this, [this, question = questionIndex, star] {
    ShowStar(question, "star");
    Destroy(*star);
  });
}

// --- Wrong

Task<void> ExerciseManager::HandleIncorrectAttempt() {
  ++incorrectCount;
  incorrectSound->Play();
  timeAttemptStarted = Clock::Now();
  if (incorrectCount == 1) HandleFirstIncorrectAttempt();
  else if (incorrectCount == 2) HandleSecondIncorrectAttempt();
  else co_await HandleSubsequentIncorrectAttempt();
}

void ExerciseManager::ClearSubmission() {
  questionStyle->SetSubmitStatus(0);
  isSubmitted = false;
}

void ExerciseManager::HandleFirstIncorrectAttempt() {
  Input::IgnorePressesFor(doublePressTime);
  ignoreMistakesUntil = Clock::Now() + doublePressTime;
  SetIncorrectStar();
  EnableAllKeypadsAndKeyboards();
  ClearSubmission();
  LogSampleAnswer("Incorrect First Attempt");
}

void ExerciseManager::HandleSecondIncorrectAttempt() {
  bool canHelp = helpButton->object->IsActive() && helpButton->IsPressable();
  auto letTryAgain = [this] {
    ignoreMistakesUntil =
        Clock::Now() + doublePressTime;  // some styles keep the wrong answer, which mustn't count again
    EnableAllKeypadsAndKeyboards();
  };
  ShowIconPopup(canHelp ? Terms::messageTryPressingHelp() : Terms::messageSecondMistakeNoHint(), {this, letTryAgain},
                true);
  ClearSubmission();
  LogSampleAnswer("Incorrect Second Attempt");
}

Task<void> ExerciseManager::HandleSubsequentIncorrectAttempt() {
  const ExerciseKind exercise = SceneParameters::exercise;
  if (exercise == ExerciseNames::trickyQuestions || IsCustomExercise()) {
    ShowIconPopup(Terms::messageNotQuiteRightComeBackToThisLater(),
                  {this, [this, question = questionIndex] { LoadNextQuestion(question); }}, true);
  } else if (exercise == ExerciseNames::sampleQuestions) {
    LogSampleAnswer("Incorrect Third Attempt");
    co_await LoadNextQuestion(questionIndex);
  } else {
    ShowTrickyQuestionsPopup();
    ClearSubmission();
  }
}

void ExerciseManager::ShowTrickyQuestionsPopup() {
  auto goOn = [this, question = questionIndex] {
    if (!IsQuestionActive(question)) return;
    SetIncorrectStar();
    LoadNextQuestion(question);
  };
  auto keep = [this, question = questionIndex, id = questionData.id] { SaveAsTricky(question, id); };
  choiceModal->ShowPopup({.title = Terms::messageAddToTrickyQuestions(),
                          .message = Terms::messageOfferTrickyQuestions(),
                          .primaryLabel = Terms::buttonYes(),
                          .secondaryLabel = Terms::buttonNo(),
                          .titleIcon = ChoiceModal::TitleIcon::Warning,
                          .titleIconColour = ChoiceModal::IconColour::Yellow,
                          .primaryButtonOnClick = {this, keep},
                          .secondaryButtonOnClick = {this, goOn},
                          .closeButtonOnClick = {this, goOn},
                          .ignoreBackgroundOnClick = true});
}

void ExerciseManager::SaveAsTricky(int question, int64_t id) {
  auto kept = CurrentStateManager::GetJsonPropertyList(StateKeys::trickyQuestions);
  if (std::ranges::count(kept, id) == 0) kept.push_back(id);
  CurrentStateManager::SetJsonProperty(StateKeys::trickyQuestions, kept);
  UserManager::SaveStudentSoon();
  if (!IsQuestionActive(question)) return;
  markedTricky = true;
  incorrectCount = 3;  // without a right answer, the question mustn't count as known
  SetIncorrectStar();
  LoadNextQuestion(question);
}

void ExerciseManager::SetIncorrectStar() { ShowStar(questionIndex, "starIncorrect"); }

// Only changes the flags, and doesn't call Keyboard::Enable, because a style may have disabled its keyboard until the
// child covers the word.
void ExerciseManager::SetTypingEnabled(bool on) {
  for (const Ref<Keypad>& keypad : object->GetAllInSubtree<Keypad>(true)) keypad->keypadEnabled = on;
  for (const Ref<Keyboard>& keyboard : object->GetAllInSubtree<Keyboard>(true)) keyboard->keyboardEnabled = on;
  if (questionStyle) questionStyle->SetKeyboardInteractionEnabled(on);
}

// --- The record. If a question is played again, the new record replaces the old one.

void ExerciseManager::RecordResponse() {
  QuestionResponse response;
  Decimal seconds;
  for (const AssessmentResponse& attempt : attempts) seconds += attempt.timeTaken;
  response.timeTaken = int32_t((seconds - Decimal(exerciseWalkthroughs->TakeWalkthroughSeconds())).Round().ToInt64());
  response.attempts = attempts;
  response.manipulatives.assign(manipulativesAccessed.begin(), manipulativesAccessed.end());
  if (incorrectCount > 0 && questionStyle) response.incorrectInfo = questionStyle->AnswerChosen();
  response.question = questionData;
  response.markedTricky = markedTricky;
  response.grade = incorrectCount;
  response.skipped = skipped;

  if (questionIndex < int(responses.size())) responses[questionIndex] = response;
  else responses.push_back(response);
}
