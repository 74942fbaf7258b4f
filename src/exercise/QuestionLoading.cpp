#include "core/Constants.h"
#include "core/Deployment.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/content/AssetManager.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/input/Pause.h"
#include "engine/ui/Layout.h"
#include "engine/values/Log.h"
#include "engine/values/Pattern.h"
#include "exercise/AnswersArea.h"
#include "exercise/ExerciseManager.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"

// Only returns true for the first call for each question, so that it can't be left twice.
bool ExerciseManager::TryLeaveQuestion(int question) {
  if (!IsQuestionActive(question)) return false;
  lastLeftQuestion = question;
  return true;
}

Task<void> ExerciseManager::LoadNextQuestion(int leavingQuestion) {
  if (TryLeaveQuestion(leavingQuestion)) co_await ShowNextQuestion();
}

Task<void> ExerciseManager::ShowNextQuestion() {
  StopTTSCoRoutineIfRunning();
  helpMenu->Close();
  exerciseWalkthroughs->CancelWalkthroughs();
  if (questionIndex >= 0) RecordResponse();
  if (questionStyle) Destroy(*questionStyle->object);
  answersArea->Get<AnswersArea>()->Clear();

  // Questions that were right at the first attempt aren't asked again.
  do ++questionIndex;
  while (questionIndex < int(responses.size()) && responses[questionIndex].IsCorrectOnFirstAttempt());
  if (questionIndex >= int(questions.size())) {
    ShowResults();
    co_return;
  }

  BeginQuestion();
  SetUpControlsForQuestion();
  ShowQuestionText();
  bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  bool isComprehension = questionData.show_hide == 1 && BuildSettings::IsCurrentProduct(Constants::ENGLISH);
  const int question = questionIndex;
  co_await LoadExampleContent(isSpelling ? questionData.d : questionData.question, isComprehension);
  if (questionIndex != question) co_return;  // the child has left the question while its story was loading
  SetUpDebugLabel();
  if (!TryCreateQuestionStyle()) co_await SkipBrokenQuestion();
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
    isSubmitted = false;
    co_await SkipQuestion();
    co_return;
  }
  skipped = true;
  ShowStar(questionIndex, "star");
  co_await LoadNextQuestion(questionIndex);
}

void ExerciseManager::BeginQuestion() {
  incorrectCount = 0;
  markedTricky = skipped = false;
  manipulativesAccessed.clear();
  ClearAudioToRead();
  helpMenu->hintOverride = nullptr;
  timeAttemptStarted = Clock::Now();
  attempts =
      questionIndex < int(responses.size()) ? responses[questionIndex].attempts : std::vector<AssessmentResponse>();

  questionData = questions[questionIndex];
  questionData.question_type = questionData.StyleCode();
  if (BuildSettings::IsCurrentProduct(Constants::SPELL) && questionData.question_type == "ftrace") {
    questionData.question_type = "lcwc";
    questionData.b.clear();
  }
}

void ExerciseManager::SetUpControlsForQuestion() {
  int product = BuildSettings::Instance->productId;
  bool isSampleBuild = BuildSettings::Instance->sampleQuestionsBuild;
  bool hasConcept = questionData.concept_id != -1 && !IsCustomExercise();

  questionNumber->GetInSubtree<Text>()->SetText(Format(Terms::labelQuestionNumber(), {{"%n", questionIndex + 1}}));
  questionNumber->Get<Graphic>()->SetColor(BrandColor::GetBackgroundColor());
  questionSpeaker->object->SetActive(hasConcept && ILocalizationManager::HasVoice());
  // Without accounts, nobody reads the reports.
  toolbar->reportQuestionButton->object->SetActive(hasConcept && Deployment::Get().hasAccounts);
  bool hasSquare = product == Constants::TABLES && questionData.question_number <= 40;
  toolbar->tools->Reset(hasSquare ? std::vector<std::string>{"MultiplicationSquare"} : std::vector<std::string>());

  help->SetActive((!InAssessment() && !IsCustomExercise()) || isSampleBuild);
  helpMenu->hintButton->object->SetActive(!questionData.hint.empty() || questionData.question_type == "ws");
  helpMenu->explanationButton->object->SetActive(product != Constants::TABLES && hasConcept);
  if (isSampleBuild) helpMenu->trickyQuestionsButton->object->SetActive(false);
  bool isFullBuild = !isSampleBuild && !BuildSettings::Instance->previewExtrasBuild;
  if (SceneParameters::exercise == ExerciseNames::sampleQuestions && questionIndex == 2 && isFullBuild)
    exerciseWalkthroughs->ShowHelpWalkthroughIfRequired();
}

void ExerciseManager::ShowQuestionText() {
  questionLabel->SetColor(BrandColor::Grey);
  questionLabel->SetBold(false);
  SetQuestionText(questionData.question);
  LayoutNow(*questionLabel->object);
  bool isLong = questionLabel->Layout().Lines().size() > 3;
  float height = questionLabelPosition->LocalPosition().y + (isLong ? 5 : 0);
  questionLabel->object->SetLocalPosition({questionLabel->object->LocalPosition().x, height});
}

// Puts the sentence on its own line, to separate it from the task: "What kind of sentence is this? Shut the door."
// Doesn't do that if the text is short enough for the largest letters, or a part is too long for a narrow window.
static std::string BreakAfterFirstSentence(const std::string& text, bool hasExample) {
  static const Pattern twoParts(R"(^(?=.{40})([^.?!:"]{8,42}[.?:]) ([\p{Lu}"…].{0,42})$)"),
      twoShortParts(R"(^(?=.{34})([^.?!:"]{8,29}[.?:]) ([\p{Lu}"…].{0,29})$)");
  return (hasExample ? twoShortParts : twoParts).Replace(text, "$1\n$2");
}

void ExerciseManager::SetQuestionText(const std::string& text) {
  static const Pattern fraction(Constants::fractionRegex), power(Constants::powerRegex);
  bool isFormula = fraction.IsFoundIn(text) || power.IsFoundIn(text) ||
                   Culture::Invariant().Lower(text).contains(Constants::latexSpecifier);
  std::string shown = text + " ";
  for (const char* mark : {"§.*§", "#.+? +", "@.*@", R"(\|.*)"}) shown = Pattern(mark).Replace(shown, "");
  shown = Chars::Trim(shown);
  if (!isFormula && BuildSettings::IsCurrentProduct(Constants::ENGLISH))
    shown = BreakAfterFirstSentence(shown, text.contains('#') || text.contains("§"));

  questionLabel->SetText(isFormula ? "" : shown);
  fractionQuestionLabel->SetText(isFormula ? Util::ParseForFormulaText(shown) : "");
  questionLabel->object->SetActive(!isFormula);
  fractionQuestionLabel->object->SetActive(isFormula);
  questionBackground->Get<Graphic>()->SetEnabled(!shown.empty());  // an empty plate would look like a dark bar
}

void ExerciseManager::SetUpDebugLabel() {
  if (!BuildSettings::Instance->enableQuestionAndConceptDebugLabel) return;
  std::string text = fmt::format("Question ID: {}\nQuestion #: {}\nConcept ID: {}", questionData.id,
                                 questionData.question_number, questionData.concept_id);
  questionAndConceptDebugLabel->SetText(text);
  Log::Info("{}", text);
}

void ExerciseManager::CreateQuestionStyle() {
  StyleRow style = StyleTable::Find(questionData.question_type);
  ApplyTheme(style.theme(questionData));
  questionStyle = Instantiate<QuestionStyle>(style.layout, answers.Get());
  questionSpeaker->onClick.RemoveAllListeners();
  questionSpeaker->onClick.Add(this, [this] { PlayQuestionAudio(true); });
  SetAudioToRead(GetInitialAudioToReadForQuestion(questionData));
  questionStyle->LoadQuestion(questionData);
  answersArea->Get<AnswersArea>()->Arrange();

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
  if (theme.background) background->SetColor(*theme.background);
  if (theme.rightInset > 0) SetQuestionRightInset(theme.rightInset);

  bool isColourful = theme.productId != -1;
  for (const Ref<SceneObject>& sheet : {questionBackground, answersBackground}) sheet->SetActive(isColourful);
  for (const Ref<SceneObject>& rim : {questionNumber, questionSpeaker->object})
    rim->Get<Outline>()->SetEnabled(isColourful);
  for (const Ref<SceneObject>& text : {questionLabel->object, fractionQuestionLabel->object}) {
    float padding = isColourful ? 40 : 0;  // on the plate
    Edges plate = questionBackground->OffsetsFromAnchors(), own = text->OffsetsFromAnchors();
    text->SetOffsetsFromAnchors({plate.left + padding, plate.right + padding, own.top, own.bottom});
  }
  fractionQuestionLabel->SetColor(questionLabel->GetColor());
}

// --- Preloading. If the exercise is played again, everything has been loaded already.

Task<void> ExerciseManager::PreloadQuestionAudio() {
  if (questions.size() != responses.size()) co_await LoadQuestionClips(questions);
}

void ExerciseManager::PreloadQuestionImages() {
  if (questions.size() == responses.size()) return;
  std::vector<std::string> names;
  for (const Question& question : questions)
    for (const std::string& name : Util::GetImagesInQuestion(question)) names.push_back(name);
  if (!names.empty()) AssetManager::SetQuestionSprites(names);
}
