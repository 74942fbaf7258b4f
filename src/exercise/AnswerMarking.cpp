#include <algorithm>
#include <limits>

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
  constexpr int noAnswer = 0, rightAnswer = 1;  // any other status is a wrong answer
  const bool hasNewAnswer = questionStyle && !isSubmitted && questionStyle->SubmitStatus() != noAnswer;
  if (!hasNewAnswer) return;

  const bool isCorrect = questionStyle->SubmitStatus() == rightAnswer;
  const bool isRepeatedPress = Clock::Now() < ignoreMistakesUntil;
  // The lesson's "Next" button may just have been in the same place, so the tap was probably meant for the lesson.
  const bool isMeantForLesson = exerciseWalkthroughs->IsExampleWalkthroughOpen() && !InAssessment();
  const bool isAccident = !isCorrect && (isRepeatedPress || isMeantForLesson);
  if (!isAccident) {
    CheckAnswer(isCorrect);
    return;
  }

  if (!isRepeatedPress) walkthrough->Dismiss(false);     // or a double tap would also dismiss the lesson's next step
  ignoreMistakesUntil = Clock::Now() + doublePressTime;  // also ignores any others that follow quickly
  questionStyle->SetSubmitStatus(noAnswer);
}

Task<void> ExerciseManager::CheckAnswer(bool isCorrect, std::optional<AssessmentResponse> overrideResponse) {
  if (isSubmitted) co_return;
  isSubmitted = true;

  const AssessmentResponse currentAttempt = {.correct = isCorrect,
                                             .timeTaken = TakeAttemptSeconds(),
                                             .conceptId = questionData.concept_id,
                                             .exerciseAttempt = SceneParameters::exerciseAttempt};
  const AssessmentResponse attempt = overrideResponse.value_or(currentAttempt);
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

// Returns whole seconds, without the time spent on the lesson about Skip.
Decimal ExerciseManager::TakeAttemptSeconds() {
  constexpr double maxSeconds = std::numeric_limits<int32_t>::max();  // the record of the question stores an int32_t
  const double secondsSinceStart = Clock::Now() - timeAttemptStarted;
  const int walkthroughSeconds = exerciseWalkthroughs->TakeWalkthroughSeconds();
  return int64_t(std::clamp(secondsSinceStart - walkthroughSeconds, 0.0, maxSeconds));
}

// --- Right

static constexpr float starFlightSeconds = 1;

Task<void> ExerciseManager::HandleCorrectAnswer() {
  if (!TryStartLeavingQuestion(questionIndex)) co_return;
  if (questionStyle) questionStyle->SetInteractionEnabled(false);
  correctSound->Play();
  if (incorrectCount == 0 && questionIndex < maxQuestionCount) FlyStarToSlot();
  LogSampleAnswer("Correct Answer");
  co_await Seconds(starFlightSeconds);
  co_await ShowNextQuestion();
}

void ExerciseManager::FlyStarToSlot() {
  const Ref<SceneObject> slot = starGroup->Child(questionIndex);
  const Ref<SceneObject> star = Duplicate(*starTemplate->object, starTemplate->object->Parent());
  star->SetActive(true);

  const float slotWidth = slot->Width() * slot->CanvasScale().x;
  auto land = [this, question = questionIndex, star] {
    ShowStar(question, "star");
    Destroy(*star);
  };
  Tweens::RotateBy(*star, 720, starFlightSeconds);
  Tweens::ScaleTo(*star, slotWidth / star->Width(), starFlightSeconds);
  Tweens::MoveToCanvasPosition(*star, slot->Position(), starFlightSeconds).Then(this, land);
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
  Input::IgnorePressesFor(doublePressTime);              // ignores a double tap
  ignoreMistakesUntil = Clock::Now() + doublePressTime;  // ignores the Return key, which isn't a press
  SetIncorrectStar();
  EnableAllKeypadsAndKeyboards();
  ClearSubmission();
  LogSampleAnswer("Incorrect First Attempt");
}

void ExerciseManager::HandleSecondIncorrectAttempt() {
  const bool canHelp = helpButton->object->IsActive() && helpButton->IsPressable();
  const std::string message = canHelp ? Terms::messageTryPressingHelp() : Terms::messageSecondMistakeNoHint();
  auto letTryAgain = [this] {
    // Some styles keep the wrong answer, which mustn't count again.
    ignoreMistakesUntil = Clock::Now() + doublePressTime;
    EnableAllKeypadsAndKeyboards();
  };
  ShowIconPopup(message, {this, letTryAgain}, /*ignoreBackgroundOnClick=*/true);
  ClearSubmission();
  LogSampleAnswer("Incorrect Second Attempt");
}

Task<void> ExerciseManager::HandleSubsequentIncorrectAttempt() {
  const ExerciseKind exercise = SceneParameters::exercise;
  // Tricky questions have been saved already, and a grown-up's own questions are never saved.
  if (exercise == ExerciseNames::trickyQuestions || IsCustomExercise()) {
    auto goOn = [this, question = questionIndex] { LoadNextQuestion(question); };
    ShowIconPopup(Terms::messageNotQuiteRightComeBackToThisLater(), {this, goOn}, /*ignoreBackgroundOnClick=*/true);
  } else if (exercise == ExerciseNames::sampleQuestions) {
    LogSampleAnswer("Incorrect Third Attempt");
    co_await LoadNextQuestion(questionIndex);
  } else {
    ShowTrickyQuestionsPopup();
    ClearSubmission();
  }
}

void ExerciseManager::ShowTrickyQuestionsPopup() {
  auto save = [this, question = questionIndex, id = questionData.id] { SaveAsTricky(question, id); };
  auto goOn = [this, question = questionIndex] {
    if (!IsQuestionActive(question)) return;
    SetIncorrectStar();
    LoadNextQuestion(question);
  };
  choiceModal->ShowPopup({.title = Terms::messageAddToTrickyQuestions(),
                          .message = Terms::messageOfferTrickyQuestions(),
                          .primaryLabel = Terms::buttonYes(),
                          .secondaryLabel = Terms::buttonNo(),
                          .titleIcon = ChoiceModal::TitleIcon::Warning,
                          .titleIconColour = ChoiceModal::IconColour::Yellow,
                          .primaryButtonOnClick = {this, save},
                          .secondaryButtonOnClick = {this, goOn},
                          .closeButtonOnClick = {this, goOn},
                          .ignoreBackgroundOnClick = true});
}

void ExerciseManager::SaveAsTricky(int question, int64_t id) {
  auto trickyQuestions = CurrentStateManager::GetJsonPropertyList(StateKeys::trickyQuestions);
  const bool isSaved = std::ranges::count(trickyQuestions, id) > 0;
  if (!isSaved) trickyQuestions.push_back(id);
  CurrentStateManager::SetJsonProperty(StateKeys::trickyQuestions, trickyQuestions);
  UserManager::SaveStudentSoon();
  if (!IsQuestionActive(question)) return;

  markedTricky = true;
  incorrectCount = maxAttempts;  // without a right answer, the question mustn't count as known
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
  Decimal attemptSeconds;
  for (const AssessmentResponse& attempt : attempts) attemptSeconds += attempt.timeTaken;
  // Each attempt's time already excludes the lesson about Skip, unless the lesson ended after the last attempt.
  const Decimal walkthroughSeconds(exerciseWalkthroughs->TakeWalkthroughSeconds());

  QuestionResponse response;
  response.question = questionData;
  response.attempts = attempts;
  response.manipulatives.assign(manipulativesAccessed.begin(), manipulativesAccessed.end());
  response.timeTaken = int32_t((attemptSeconds - walkthroughSeconds).Round().ToInt64());
  response.grade = incorrectCount;
  response.markedTricky = markedTricky;
  response.skipped = skipped;
  if (incorrectCount > 0 && questionStyle) response.incorrectInfo = questionStyle->AnswerChosen();

  const bool isPlayedAgain = questionIndex < int(responses.size());
  if (isPlayedAgain) responses[questionIndex] = response;
  else responses.push_back(response);
}
