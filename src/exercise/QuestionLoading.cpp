#include "core/Constants.h"
#include "core/Deployment.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/content/AssetManager.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/input/IgnoredInput.h"
#include "engine/ui/Layout.h"
#include "engine/values/Log.h"
#include "engine/values/Pattern.h"
#include "exercise/ExerciseManager.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"

// Only returns true for the first call for each question, so that it can't be left twice.
bool ExerciseManager::TryStartLeavingQuestion(int question) {
  if (!IsQuestionActive(question)) return false;
  lastLeftQuestion = question;
  return true;
}

Task<void> ExerciseManager::LoadNextQuestion(int leavingQuestion) {
  if (TryStartLeavingQuestion(leavingQuestion)) co_await ShowNextQuestion();
}

Task<void> ExerciseManager::ShowNextQuestion() {
  CloseQuestion();
  ++questionIndex;
  while (WasCorrectBefore(questionIndex)) ++questionIndex;  // these questions aren't asked again
  const bool isOver = questionIndex >= int(questions.size());
  if (isOver) {
    ShowResults();
    co_return;
  }

  BeginQuestion();
  SetUpControlsForQuestion();
  ShowQuestionText();
  const int question = questionIndex;
  co_await LoadExampleContent();
  if (questionIndex != question) co_return;  // the child has left the question while its story was loading

  SetUpDebugLabel();
  const bool isPlayable = TryCreateQuestionStyle();
  if (!isPlayable) co_await SkipBrokenQuestion();
}

// Records the current question, if there is one, and removes it from the screen.
void ExerciseManager::CloseQuestion() {
  StopTTSCoRoutineIfRunning();
  helpMenu->Close();
  exerciseWalkthroughs->CancelWalkthroughs();
  if (questionIndex >= 0) RecordResponse();
  if (questionStyle) Destroy(*questionStyle->object);
  answersArea->Clear();
}

// Returns false if the question can't be shown. Some come from teachers or updates, and nobody has checked them.
bool ExerciseManager::TryCreateQuestionStyle() {
  try {
    CreateQuestionStyle();
    return true;
  } catch (const std::exception& problem) {
    Log::Error("Question {} ({}) cannot be played: {}", questionData.id, questionData.question_type, problem.what());
    return false;
  }
}

// Skips a question that can't be shown. This isn't the child's fault, so it doesn't cost a star. In the placement, the
// question mustn't count as known.
Task<void> ExerciseManager::SkipBrokenQuestion() {
  StopTTSCoRoutineIfRunning();
  if (questionStyle) Destroy(*questionStyle->object);
  if (InAssessment()) {
    isSubmitted = false;  // if it's still true from the last question, SkipQuestion does nothing
    co_await SkipQuestion();
    co_return;
  }
  skipped = true;
  ShowStar(questionIndex, "star");
  co_await LoadNextQuestion(questionIndex);
}

// In the spelling app, the child writes words from memory instead of tracing them.
static void ReplaceTracing(Question& question) {
  const bool isTracing = question.question_type == "ftrace";
  if (!BuildSettings::IsCurrentProduct(Constants::SPELL) || !isTracing) return;
  question.question_type = "lcwc";
  question.b.clear();  // any text of its own would be about tracing
}

void ExerciseManager::BeginQuestion() {
  incorrectCount = 0;
  markedTricky = false;
  skipped = false;
  manipulativesAccessed.clear();
  ClearAudioToRead();
  helpMenu->hintOverride = nullptr;
  timeAttemptStarted = Clock::Now();
  attempts.clear();
  const bool isPlayedAgain = questionIndex < int(responses.size());
  if (isPlayedAgain) attempts = responses[questionIndex].attempts;  // the new ones are added to these

  questionData = questions[questionIndex];
  questionData.question_type = questionData.StyleCode();
  ReplaceTracing(questionData);
}

bool ExerciseManager::HasConcept() const { return questionData.concept_id != -1 && !IsCustomExercise(); }

void ExerciseManager::SetUpControlsForQuestion() {
  questionNumber->GetInSubtree<Text>()->SetText(Format(Terms::labelQuestionNumber(), {{"%n", questionIndex + 1}}));
  questionNumber->Get<Graphic>()->SetColor(BrandColor::GetBackgroundColor());
  questionSpeaker->object->SetActive(HasConcept() && ILocalizationManager::HasVoice());
  SetUpTools();
  SetUpHelp();
}

void ExerciseManager::SetUpTools() {
  // Without accounts, nobody reads the reports.
  toolbar->reportQuestionButton->object->SetActive(HasConcept() && Deployment::Get().hasAccounts);

  constexpr int lastQuestionWithSquare = 40;
  const bool isTables = BuildSettings::IsCurrentProduct(Constants::TABLES);
  std::vector<std::string> extraTools;
  if (isTables && questionData.question_number <= lastQuestionWithSquare) extraTools = {"MultiplicationSquare"};
  toolbar->tools->Reset(extraTools);
}

void ExerciseManager::SetUpHelp() {
  const bool isTables = BuildSettings::IsCurrentProduct(Constants::TABLES);
  const bool isSampleBuild = BuildSettings::Instance->sampleQuestionsBuild;
  const bool hasHelp = isSampleBuild || (!InAssessment() && !IsCustomExercise());
  const bool isWordSearch = questionData.question_type == "ws";  // it has a hint of its own
  help->SetActive(hasHelp);
  helpMenu->hintButton->object->SetActive(!questionData.hint.empty() || isWordSearch);
  helpMenu->explanationButton->object->SetActive(!isTables && HasConcept());
  if (isSampleBuild) helpMenu->trickyQuestionsButton->object->SetActive(false);

  // In the full app, the sample questions include a lesson about the Help button.
  constexpr int indexWithHelpLesson = 2;
  const bool isFullBuild = !isSampleBuild && !BuildSettings::Instance->previewExtrasBuild;
  const bool isSampleExercise = SceneParameters::exercise == ExerciseNames::sampleQuestions;
  const bool hasHelpLesson = isFullBuild && isSampleExercise && questionIndex == indexWithHelpLesson;
  if (hasHelpLesson) exerciseWalkthroughs->ShowHelpWalkthroughIfRequired();
}

void ExerciseManager::ShowQuestionText() {
  questionLabel->SetColor(BrandColor::Grey);
  questionLabel->SetBold(false);
  SetQuestionText(questionData.question);

  LayoutNow(*questionLabel->object);
  const bool isLong = questionLabel->Layout().Lines().size() > 3;
  const float raisedBy = isLong ? 5 : 0;
  const float x = questionLabel->object->LocalPosition().x;
  const float y = questionLabelPosition->LocalPosition().y + raisedBy;
  questionLabel->object->SetLocalPosition({x, y});
}

// Finds two sentences in a text of at least `minLength` characters, if neither of them is longer than about
// `maxSentence`.
static Pattern TwoSentences(int minLength, int maxSentence) {
  const std::string isLong = fmt::format("(?=.{{{}}})", minLength);
  const std::string first = fmt::format(R"(([^.?!:"]{{8,{}}}[.?:]))", maxSentence);
  const std::string second = fmt::format(R"(([\p{{Lu}}"…].{{0,{}}}))", maxSentence);
  return Pattern("^" + isLong + first + " " + second + "$");
}

// Puts the sentence on its own line, to separate it from the task: "What kind of sentence is this? Shut the door."
// Doesn't do that if the text is short enough for the largest letters, or a part is too long for a narrow window.
static std::string BreakAfterFirstSentence(const std::string& text, bool hasExample) {
  static const Pattern onWholeWidth = TwoSentences(/*minLength=*/40, /*maxSentence=*/42);
  static const Pattern nextToExample = TwoSentences(/*minLength=*/34, /*maxSentence=*/29);
  const Pattern& sentences = hasExample ? nextToExample : onWholeWidth;
  return sentences.Replace(text, "$1\n$2");
}

// Removes everything that isn't shown as text: examples between "§" or "@", picture names that begin with "#", and all
// parts after the first bar.
static std::string VisibleQuestionText(const std::string& question) {
  std::string text = question + " ";  // the pattern for picture names needs a space after each of them
  for (const char* hiddenPart : {"§.*§", "#.+? +", "@.*@", R"(\|.*)"}) text = Pattern(hiddenPart).Replace(text, "");
  return Chars::Trim(text);
}

static bool NeedsFormulaText(const std::string& text) {
  static const Pattern fraction(Constants::fractionRegex);
  static const Pattern power(Constants::powerRegex);
  const bool hasLatex = Culture::Invariant().Lower(text).contains(Constants::latexSpecifier);
  return fraction.IsFoundIn(text) || power.IsFoundIn(text) || hasLatex;
}

void ExerciseManager::SetQuestionText(const std::string& text) {
  const bool isFormula = NeedsFormulaText(text);
  const bool hasExample = text.contains('#') || text.contains("§");
  std::string visibleText = VisibleQuestionText(text);
  if (!isFormula && BuildSettings::IsCurrentProduct(Constants::ENGLISH))
    visibleText = BreakAfterFirstSentence(visibleText, hasExample);

  questionLabel->SetText(isFormula ? "" : visibleText);
  fractionQuestionLabel->SetText(isFormula ? Util::ParseForFormulaText(visibleText) : "");
  questionLabel->object->SetActive(!isFormula);
  fractionQuestionLabel->object->SetActive(isFormula);
  questionBackground->Get<Graphic>()->SetEnabled(!visibleText.empty());  // an empty plate would look like a dark bar
}

void ExerciseManager::SetUpDebugLabel() {
  if (!BuildSettings::Instance->enableQuestionAndConceptDebugLabel) return;
  const std::string text = fmt::format("Question ID: {}\nQuestion #: {}\nConcept ID: {}", questionData.id,
                                       questionData.question_number, questionData.concept_id);
  questionAndConceptDebugLabel->SetText(text);
  Log::Info("{}", text);
}

void ExerciseManager::CreateQuestionStyle() {
  const StyleRow style = StyleTable::Find(questionData.question_type);
  ApplyTheme(style.theme(questionData));
  questionStyle = Instantiate<QuestionStyle>(style.layout, answers.Get());
  questionSpeaker->onClick.RemoveAllListeners();
  questionSpeaker->onClick.Add(this, [this] { PlayQuestionAudio(true); });
  SetAudioToRead(GetInitialAudioToReadForQuestion(questionData));
  questionStyle->LoadQuestion(questionData);  // may change the text and the speech, so they have to be set before this
  answersArea->Arrange();
  LetChildAnswer();
}

void ExerciseManager::LetChildAnswer() {
  // The last question's buttons may have been in the same place, so ignore taps for a moment.
  constexpr double timeToNotice = 0.4;
  Input::IgnoreInputFor(timeToNotice);
  isSubmitted = false;
  cheatButton->SetPressable(BuildSettings::Instance->enableCheatButton);
  EnableAllKeypadsAndKeyboards();
  exerciseWalkthroughs->ShowWalkthroughsForCurrentQuestion();
}

void ExerciseManager::ApplyTheme(const QuestionTheme& theme) {
  background->SetColor(Palette::surface);
  if (theme.text) SetTheme(theme.productId, *theme.text);
  else SetTheme(theme.productId);
  if (theme.whiteText) {
    questionLabel->SetBold(true);
    questionLabel->SetColor(Palette::surface);
  }
  if (theme.textColor) questionLabel->SetColor(*theme.textColor);
  fractionQuestionLabel->SetColor(questionLabel->GetColor());
  if (theme.background) background->SetColor(*theme.background);
  if (theme.rightInset > 0) answersArea->SetQuestionRightInset(theme.rightInset);
  ShowPlates(/*isColourful=*/theme.productId != -1);
}

// On a colourful background, the text and the answers have a plate behind them, and the controls have an outline.
void ExerciseManager::ShowPlates(bool isColourful) {
  questionBackground->SetActive(isColourful);
  answersBackground->SetActive(isColourful);
  questionNumber->Get<Outline>()->SetEnabled(isColourful);
  questionSpeaker->object->Get<Outline>()->SetEnabled(isColourful);

  const Edges plate = questionBackground->OffsetsFromAnchors();
  const float padding = isColourful ? 40 : 0;  // between the text and the edges of its plate
  for (const Ref<SceneObject>& text : {questionLabel->object, fractionQuestionLabel->object}) {
    const Edges offsets = text->OffsetsFromAnchors();
    text->SetOffsetsFromAnchors({plate.left + padding, plate.right + padding, offsets.top, offsets.bottom});
  }
}

// --- Preloading. If the exercise is played again, everything has been loaded already.

Task<void> ExerciseManager::PreloadQuestionAudio() {
  if (!IsPlayedAgain()) co_await LoadQuestionClips(questions);
}

void ExerciseManager::PreloadQuestionImages() {
  if (IsPlayedAgain()) return;

  std::vector<std::string> pictureNames;
  for (const Question& question : questions) {
    for (const std::string& name : Util::GetImagesInQuestion(question)) pictureNames.push_back(name);
  }
  if (!pictureNames.empty()) AssetManager::SetQuestionSprites(pictureNames);
}
