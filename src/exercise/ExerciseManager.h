// The question screen. It takes the questions from SceneParameters, shows each in its style, marks the answers and goes
// on to the results:
//
//   StartExercise → ShowNextQuestion → the child answers → CheckAnswer → ShowNextQuestion → … → "Results"
//
// The class has several source files, one for each step, and the sections below are in the same order. Question styles
// only use its base class, QuestionScreen. Two tasks have their own classes: ReadingScreen reads aloud, and
// ExerciseWalkthroughs explains the controls to the child.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/records/AssessmentData.h"
#include "data/records/AverageResponse.h"
#include "data/records/QuestionResponse.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/text/formulas/FormulaText.h"
#include "exercise/AnswersArea.h"
#include "exercise/ReadingScreen.h"
#include "exercise/help/ExampleAreaResizer.h"
#include "exercise/help/ExerciseBottomMenu.h"
#include "exercise/help/ExerciseHelpMenu.h"
#include "exercise/help/ExerciseWalkthroughs.h"
#include "scheduling/placement/BlaProgressBar.h"
#include "ui/adultcheck/PinModalManager.h"
#include "ui/dialogs/ChoiceModal.h"

class ExerciseManager : public ReadingScreen {
 public:
  static constexpr int maxQuestionCount = 15;  // the number of slots in the star row

  // --- Set in the layout file
  Ref<AudioSource> baselineSound, correctSound, incorrectSound;  // the first plays after every answer in the placement
  Ref<Image> starTemplate;                                       // flies into the star row
  Ref<Button> cheatButton, helpButton;
  Ref<ExerciseBottomMenu> toolbar;
  Ref<ExerciseHelpMenu> helpMenu;
  Ref<ExerciseWalkthroughs> exerciseWalkthroughs;
  Ref<SceneObject> blaProgressLayout, skipButton, help, starGroup;
  Ref<ChoiceModal> choiceModal;
  Ref<PinModalManager> pinModalManager;
  Ref<SceneObject> conceptStarOverlay, conceptStarsDisplay, conceptStarToAnimate;
  Ref<SceneObject> questionNumber;
  Ref<SceneObject> exampleFrameCanvas, exampleFrame, exampleFramePosition;
  // The frame shows one of these, or the speaker of ReadingScreen.
  Ref<PagedConceptManager> exampleStory;
  Ref<SceneObject> examplePicture, exampleText;
  Ref<ExampleAreaResizer> exampleResizer;
  Ref<ExampleAreaDragger> exampleDragger;
  Ref<Walkthrough> walkthrough;
  Ref<Text> questionLabel;
  Ref<FormulaText> fractionQuestionLabel;  // replaces questionLabel if the text has fractions, powers or formulas
  Ref<SceneObject> questionLabelPosition;
  Ref<SceneObject> questionBackground,
      answersBackground;  // behind the text and the answers if the background is colourful
  Ref<AnswersArea> answersArea;
  Ref<SceneObject> answers;  // contains the question's style
  Ref<Text> questionAndConceptDebugLabel;

  // --- The exercise so far
  std::vector<Question> questions;
  std::vector<QuestionResponse> responses;
  int questionIndex = -1;
  bool exerciseLoaded = false;
  Ref<QuestionStyle> questionStyle;

  // --- The current question
  int incorrectCount = 0;
  bool markedTricky = false, skipped = false;
  bool isSubmitted = false;                // an answer is being marked
  std::vector<int> manipulativesAccessed;  // IDs of the tools that were chosen: 1 drawing pad, 2 multiplication square
  std::vector<AssessmentResponse> attempts;
  bool showingWalkthrough = false;  // a lesson about the controls is open

  // --- Start and end (ExerciseManager.cpp)
  Task<void> StartExercise();
  void EndEarly();  // shows the results of the questions answered so far
  void Quit();
  bool InAssessment() const override;
  bool IsHelpMenuOpen() const override { return helpMenu->object->ActiveSelf(); }
  void SetHintOverride(Callback<> showHint) override { helpMenu->hintOverride = showHint; }
  // Shows white text on the product's colour, or keeps the colours if `productId` is -1. In spelling, the question's
  // own text (its field `b`) replaces the default text.
  void SetTheme(int productId);
  void SetTheme(int productId, const std::string& defaultQuestionText);
  void ShowIconPopup(const std::string& title, Callback<> onClick, bool ignoreBackgroundOnClick);

  // --- Loading a question (QuestionLoading.cpp)
  // Records the question with the index `leavingQuestion`, and shows the next one or the results. Each question can
  // only be left once, so later calls, for example from a second tap, do nothing.
  Task<void> LoadNextQuestion(int leavingQuestion);
  bool IsQuestionActive(int question) const { return question == questionIndex && lastLeftQuestion != question; }
  void SetQuestionText(const std::string& text) override;
  Task<void> PreloadQuestionAudio();
  void PreloadQuestionImages();

  // --- The worked example next to the question (ExampleFrame.cpp)
  Task<void> LoadExampleContent();

  // --- Marking (AnswerMarking.cpp)
  void Update() override;  // checks whether there is an answer
  // Marks an answer, unless one is being marked already. `overrideResponse` replaces the record of the attempt.
  Task<void> CheckAnswer(bool isCorrect, std::optional<AssessmentResponse> overrideResponse = {});
  void HandleFirstIncorrectAttempt();
  void HandleSecondIncorrectAttempt();
  Task<void> HandleSubsequentIncorrectAttempt();
  void SetIncorrectStar();
  void ShowTrickyQuestionsPopup();              // offers to save the question for later
  void SaveAsTricky(int question, int64_t id);  // also goes on to the next question, unless this one is already over
  void EnableAllKeypadsAndKeyboards() { SetTypingEnabled(true); }
  void DisableAllKeypadsAndKeyboards() { SetTypingEnabled(false); }

  // --- Continuing the placement assessment (AssessmentStep.cpp)
  void SkipQuestionButton();
  Task<void> SkipQuestion();
  Task<void> AdvanceAssessment(AssessmentResponse currentAttempt);

  void Start() override { StartExercise(); }

  FIELDS(baselineSound, correctSound, incorrectSound, starTemplate, cheatButton, helpButton, toolbar, helpMenu,
         exerciseWalkthroughs, blaProgressLayout, skipButton, help, starGroup, choiceModal, pinModalManager,
         conceptStarOverlay, conceptStarsDisplay, conceptStarToAnimate, questionNumber, exampleFrameCanvas,
         exampleFrame, exampleFramePosition, exampleStory, examplePicture, exampleText, questionLabel,
         fractionQuestionLabel, questionLabelPosition, questionBackground, answersBackground, answersArea, answers,
         questionAndConceptDebugLabel, exampleResizer, exampleDragger, walkthrough)

 private:
  std::shared_ptr<AssessmentData> assessmentData;
  double timeAttemptStarted = 0;   // in game time, which stops while the device is asleep
  double ignoreMistakesUntil = 0;  // by Clock::Now; a wrong answer before this isn't a new mistake
  static constexpr int maxAttempts = 3;
  int lastLeftQuestion = -1;  // the last question that was left, or is being left

  bool IsCustomExercise() const;
  Task<void> FindAgeOfSampleQuestions();
  void SetUpButtons();
  void ListenToStopReading();
  void SetUpProgressBar();
  void SetUpStarSlots();
  bool IsPlayedAgain() const { return questions.size() == responses.size(); }  // only valid before the first question
  // Returns true if the question was right at the first attempt when the exercise was played before.
  bool WasCorrectBefore(int question) const;
  void ShowResults();
  void ShowStar(int question, const std::string& picture);
  void SetUpConceptStars();
  void FlyConceptStarsToBadge(const std::string& starCount);
  void ShowMissingClipsPopup() override;

  bool TryStartLeavingQuestion(int question);
  Task<void> ShowNextQuestion();
  void CloseQuestion();
  void BeginQuestion();
  bool HasConcept() const;  // returns false for questions that an adult has written
  void SetUpControlsForQuestion();
  void SetUpTools();
  void SetUpHelp();
  void ShowQuestionText();
  void SetUpDebugLabel();
  bool TryCreateQuestionStyle();
  void CreateQuestionStyle();
  void LetChildAnswer();
  Task<void> SkipBrokenQuestion();
  void ApplyTheme(const QuestionTheme& theme);
  void ShowPlates(bool isColourful);
  void ResetExampleFrame();
  Task<void> ShowExampleStory();
  void ShowExamplePicture(const std::string& content);
  void ShowExampleText(const std::string& content);
  void ShowExampleSpeaker();
  void SetUpExampleHandles();

  Decimal TakeAttemptSeconds();
  Task<void> HandleCorrectAnswer();
  void FlyStarToSlot();
  Task<void> HandleIncorrectAttempt();
  void ClearSubmission();
  void SetTypingEnabled(bool on);
  void RecordResponse();

  Task<std::optional<AverageResponse>> GetAverageOfConcept();
  Task<void> RecordAssessmentAttempt(AssessmentResponse attempt);
  Task<void> AdvanceProgressBar();
  void ConfirmSkip();
  Task<void> RecordSkippedAttempts();
};
