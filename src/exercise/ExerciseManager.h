// The question screen. It takes the questions from SceneParameters, shows each in its style, marks the answers and goes
// on to the results:
//
//   StartExercise → LoadNextQuestion → the child answers → CheckAnswer → LoadNextQuestion → … → "Results"
//
// One class over several files, one for each step; the sections below are in their order. Styles see only the part of
// it that QuestionScreen has.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/records/AssessmentData.h"
#include "data/records/AverageResponse.h"
#include "data/records/QuestionResponse.h"
#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/text/formulas/FormulaText.h"
#include "exercise/help/ExampleAreaResizer.h"
#include "exercise/help/ExerciseBottomMenu.h"
#include "exercise/help/ExerciseHelpMenu.h"
#include "questionstyles/QuestionStyle.h"
#include "scheduling/placement/BlaProgressBar.h"
#include "ui/adultcheck/PinModalManager.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/tours/Walkthrough.h"

class ExerciseManager : public QuestionScreen {
 public:
  static constexpr int maxQuestionCount = 15;  // slots of the star row

  // --- Set in the layout file
  Ref<AudioSource> baselineSound, correctSound, incorrectSound;  // the first after every answer of the placement
  Ref<AudioSource> exampleContentAudioSource, questionAudioSource;
  Ref<Image> starTemplate;  // flies into the star row
  Ref<Button> cheatButton, helpButton;
  Ref<ExerciseBottomMenu> toolbar;
  Ref<ExerciseHelpMenu> helpMenu;
  Ref<SceneObject> blaProgressLayout, skipButton, help, starGroup;
  Ref<ChoiceModal> choiceModal;
  Ref<PinModalManager> pinModalManager;
  Ref<SceneObject> conceptStarOverlay, conceptStarsDisplay, conceptStarToAnimate;
  Ref<SceneObject> questionNumber;
  Ref<SceneObject> exampleFrameCanvas, exampleFrame, exampleFramePosition;
  Ref<ExampleAreaResizer> exampleResizer;
  Ref<ExampleAreaDragger> exampleDragger;
  Ref<Walkthrough> walkthrough;
  Ref<Text> questionLabel;
  Ref<FormulaText> fractionQuestionLabel;  // in place of the other one, for texts with fractions, powers or formulas
  Ref<SceneObject> questionLabelPosition;
  Ref<SceneObject> questionPlate, answerSheet;  // what text and answers stand on where the background is colourful
  Ref<SceneObject> answersRoom, answers;        // where the style stands
  Ref<SceneObject> answersStopper;              // lies over it while nothing can be answered
  Ref<Text> questionAndConceptDebugLabel;

  // --- The exercise so far
  std::vector<Question> questions;
  std::vector<QuestionResponse> responses;
  int questionIndex = -1;
  bool exerciseLoaded = false;
  Ref<QuestionStyle> questionStyle;

  // --- The running question
  int incorrectCount = 0;
  bool markedTricky = false, skipped = false;
  bool isSubmitted = false;                // an answer is being marked
  std::vector<int> manipulativesAccessed;  // tools that were opened: 1 drawing pad, 2 multiplication square
  std::vector<AssessmentResponse> attempts;
  bool showingWalkthrough = false;

  // --- Start and end (ExerciseManager.cpp)
  Task<void> StartExercise();
  void EndEarly();  // with the results of what has been answered so far
  void Quit();
  bool InAssessment() const override;
  bool IsHelpMenuOpen() const override { return helpMenu->object->ActiveSelf(); }
  void SetHintOverride(Callback<> showHint) override { helpMenu->hintOverride = showHint; }
  // White text on a product's colour; -1 changes no colour. The default text gives way to the question's own `b` in
  // spelling.
  void SetTheme(int productId);
  void SetTheme(int productId, const std::string& defaultQuestionText);
  void ShowIconPopup(const std::string& title, Callback<> onClick, bool ignoreBackgroundOnClick);

  // --- Loading a question (QuestionLoading.cpp)
  // Records the question that the caller acts for, by its index, and shows the next one or the results. There is one
  // way on from each question: what comes later, such as a second tap, is dropped.
  Task<void> LoadNextQuestion(int leavingQuestion);
  bool IsAsking(int question) const { return question == questionIndex && leftQuestion != question; }
  void SetQuestionText(const std::string& text) override;
  void PreloadQuestionImages();

  // --- The worked example beside the question (ExampleFrame.cpp)
  Task<void> LoadExampleContent(std::string content, bool isComprehension);

  // --- The lessons that show a child its controls (ExerciseLessons.cpp)
  void DropOpenLesson();  // for what would lie below it

  // --- Marking (AnswerMarking.cpp)
  void Update() override;  // looks for an answer
  Task<void> CheckAnswer(bool isCorrect, std::optional<AssessmentResponse> overrideResponse = {});  // once an answer
  void HandleFirstIncorrectAttempt();
  void HandleSecondIncorrectAttempt();
  Task<void> HandleSubsequentIncorrectAttempt();
  void SetIncorrectStar();
  void ShowTrickyQuestionsPopup();              // offers to keep the question for another day
  void KeepAsTricky(int question, int64_t id);  // and goes on, unless that question is over already
  void EnableAllKeypadsAndKeyboards() { SwitchTyping(true); }
  void DisableAllKeypadsAndKeyboards() { SwitchTyping(false); }

  // --- The placement assessment moves on (AssessmentStep.cpp)
  void SkipQuestionButton();
  Task<void> SkipQuestion();
  Task<void> AdvanceAssessment(AssessmentResponse currentAttempt);

  // --- Reading aloud (ReadAloud.cpp)
  using QuestionScreen::SetAudioToRead;
  void SetAudioToRead(std::vector<std::string> keys) override;
  const std::vector<std::string>& AudioToRead() const { return audioToRead; }
  void PlayQuestionAudio(bool showOfflinePopupIfRequired, Ref<ExerciseSpeaker> speaker = {}) override;
  bool ShouldQuestionTextAutoRead() const override;
  bool IsReading() const override;
  void StopTTSCoRoutineIfRunning();  // the question and its example
  void PlayExampleContentAudio();
  Task<void> PreloadQuestionAudio();
  static std::vector<std::string> GetInitialAudioToReadForQuestion(const Question& question);
  static std::vector<std::string> GetAudioKeysToReadFromSpellQuestion(const Question& question);
  static std::string RemoveImageNamesFromString(const std::string& text);

  void Start() override { StartExercise(); }

  FIELDS(baselineSound, correctSound, incorrectSound, exampleContentAudioSource, questionAudioSource, starTemplate,
         cheatButton, helpButton, toolbar, helpMenu, blaProgressLayout, skipButton, help, starGroup, choiceModal,
         pinModalManager, conceptStarOverlay, conceptStarsDisplay, conceptStarToAnimate, questionNumber,
         exampleFrameCanvas, exampleFrame, exampleFramePosition, questionLabel, fractionQuestionLabel,
         questionLabelPosition, questionPlate, answerSheet, answersRoom, answers, answersStopper,
         questionAndConceptDebugLabel, exampleResizer, exampleDragger, walkthrough)

 private:
  std::optional<float> firstSampleQuestionAge;  // the learning age of the first question, in the sample-questions build
  std::shared_ptr<AssessmentData> assessmentData;
  double timeAttemptStarted = 0;  // in game time: while the device sleeps, nobody works on the question
  double nextMistakeFrom = 0;     // by Clock::Now: a wrong answer before that is the last one again
  int excessTimeTaken = 0;        // seconds of walkthroughs in the running question
  int leftQuestion = -1;          // the last one that somebody has left, or is leaving
  std::vector<std::string> audioToRead;
  Routine ttsCoroutine, exampleReading;

  bool IsCustom() const;
  void SetUpButtons();
  void ShowStarsSoFar();
  void ShowResults();
  void ShowStar(int question, const std::string& picture);
  void ShowConceptStars();

  bool Leave(int question);
  Task<void> ShowNextQuestion();
  void BeginQuestion();
  void ShowControlsOfQuestion();
  void ShowQuestionText();
  void ShowDebugLabel();
  bool TryToShowStyle();
  void ShowStyle();
  Task<void> GiveUpQuestion();
  void ApplyTheme(const QuestionTheme& theme);
  void ResetExampleFrame();
  void SetRightInset(float inset);

  // --- Those lessons
  bool showExampleFrameWalkthrough = false;
  double timeWalkthroughStarted = 0;
  Routine questionLessons, helpLesson;
  Ref<SceneObject> pulsingControl;
  Tween pulse;

  void FindWalkthroughsToShow();
  Routine ShowWalkthroughsForCurrentQuestion();
  void ShowHelpWalkthroughIfRequired();
  Routine ShowHelpMenuWalkthrough();
  void AddSkipButtonWalkthroughToQueue();
  void AddExampleFrameTapResizeWalkthroughToQueue();
  void AddExampleFrameDragWalkthroughToQueue();
  void BeginLesson(SceneObject& pulsing, float scale);
  void EndLesson();
  bool IsQuestionInSight() const;

  Decimal TakeAttemptSeconds();
  Task<void> RewardAnswer();
  void FlyStarToSlot();
  Task<void> HandleIncorrectAttempt();
  void LetAnswerAgain();
  void SwitchTyping(bool on);
  void RecordResponse();

  Task<std::optional<AverageResponse>> GetAverageOfConcept();
  Task<void> MarkInAssessment(AssessmentResponse attempt);
  Task<void> FillProgressBar();
  void AskWhetherToSkip();

  Routine PlayAudioToRead(std::vector<std::string> keys, Ref<ExerciseSpeaker> speaker, bool showOfflinePopup);
  Routine ReadExample();
  void SayThatClipsAreMissing();
};
