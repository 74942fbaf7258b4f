#include "scheduling/QuestionScheduler.h"

#include "core/BuildSettings.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Chars.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "scheduling/placement/AssessmentManager.h"
#include "scheduling/today/LZBaselineIcon.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/Days.h"
#include "state/progress/StreakManager.h"

COMPONENT(QuestionScheduler)

using enum CTAButton::ButtonIcon;
using enum CTAButton::ColourTheme;

namespace {

// When this is destroyed, it hides the loading overlay, unless another scene follows. The overlay may have appeared
// while questions were chosen.
struct ScopedIntroOverlay {
  bool sceneFollows = false;
  ~ScopedIntroOverlay() {
    if (!sceneFollows && LoadingIndicator::Instance) LoadingIndicator::Instance->Hide();
  }
};

}  // namespace

// --- Opening

void QuestionScheduler::Start() {
  unixTimeOnSceneOpen = Days::Now();
  questionTester->SetActive(false);

  // The child has to complete the placement first.
  ExerciseKind& exercise = SceneParameters::exercise;
  if (!CurrentStateManager::IsAssessmentDone() &&
      (exercise == ExerciseNames::words || exercise == ExerciseNames::xADay)) {
    exercise = ExerciseNames::assessment;
    SceneParameters::viewToShow.clear();
  }
  ShowLoading();
  Open();
}

void QuestionScheduler::ShowLoading() {
  const ExerciseKind exercise = SceneParameters::exercise;
  backButton->Initialise(Terms::labelBack(), Return);
  primaryButton->Initialise(FirstToUpper(Terms::labelLoading()), None, None, Blue, false);
  primaryButton->object->SetActive(exercise != ExerciseNames::learn);
  secondaryButton->object->SetActive(false);
  LogPresses(primaryButton, "exercise_primary_press");
  LogPresses(secondaryButton, "exercise_secondary_press");
  SetTitleText("");
  SetMessageText("");
  auto colors = BrandColor::GetExerciseColors(exercise.Name());
  outline->SetColor(colors.primary);
  background->SetColor(colors.secondary);

  bool isLearnExercise = exercise == ExerciseNames::learn;
  Ref<View> view = isLearnExercise ? learnView : exerciseView;
  Ref<View> iconView = isLearnExercise ? learnIconView : exerciseIconView;
  view->onVisibility.Add(this, [=](float visibility) {
    if (visibility > 0.9f) iconView->Show();
  });
  view->Show();
  ShowIcon(iconView);
}

void QuestionScheduler::LogPresses(const Ref<CTAButton>& button, const char* event) {
  button->button->onClick.Add(this, [=] { AnalyticsManager::LogEvent(event, "content", button->label->GetText()); });
}

Ref<SceneObject> QuestionScheduler::IconTemplate() const {
  const std::map<ExerciseKind, Ref<SceneObject>> icons = {
      {ExerciseNames::xADay, xADayIcon},
      {ExerciseNames::assessment, baselineIcon},
      {ExerciseNames::revise, reviseIcon},
      {ExerciseNames::trickyQuestions, trickyQuestionsIcon},
      {ExerciseNames::newThisWeek, newThisWeekIcon},
      {ExerciseNames::powerUp, powerUpIcon},
      {ExerciseNames::words, newWordsIcon},
      {ExerciseNames::learn, learnIcon},
      {ExerciseNames::sampleQuestions, sampleQuestionsIcon},
      {ExerciseNames::addedExtra, addedExtrasIcon},
      {ExerciseNames::addedExtraTest, addedExtrasIcon},
      {ExerciseNames::customAddedExtra, addedExtrasIcon},
      {ExerciseNames::customAddedExtraTest, addedExtrasIcon},
  };
  auto icon = icons.find(SceneParameters::exercise);
  return icon == icons.end() ? Ref<SceneObject>() : icon->second;
}

Task<void> QuestionScheduler::ShowIcon(Ref<View> panel) {
  Ref<SceneObject> pattern = IconTemplate();
  if (!pattern) co_return;
  Ref<SceneObject> icon = Duplicate(*pattern, &*panel->object);
  icon->SetAnchoredPosition({});
  if (SceneParameters::exercise == ExerciseNames::xADay) {
    int questions = co_await Util::GetNumberOfQuestionsInXADay();
    icon->GetInSubtree<Text>()->SetText(std::to_string(questions));
  }
  if (auto baseline = icon->GetInSubtree<LZBaselineIcon>()) {
    auto record = CurrentStateManager::GetAssessmentData();
    int finished = record ? int(record->iterationScores.size()) : 0;
    baseline->PopulateValues(finished + 1, AssessmentManager::GetMaxIterations());
  }
}

Task<void> QuestionScheduler::Open() {
  if (SceneParameters::exercise == ExerciseNames::questionTester) LoadQuestionTesterForm();
  {
    ScopedIntroOverlay cover;
    auto exercise = co_await QuestionSchedulerManager::GetScheduledExerciseData(SceneParameters::exercise);
    practiceQuestions = exercise.practiceQuestions;
    questions = exercise.questions;
    testQuestions = exercise.testQuestions;
    SetTitleText(exercise.title);
    SetMessageText(exercise.message);
  }
  for (const Ref<TablesButton>& table : tablesSelection->tablesButtons) {
    table->button->onClick.RemoveAllListeners();
    table->button->onClick.Add(this, [this, table] { StartTable(ParseInt(table->Table(), 1)); });
  }
  ShowButtons();
  questionsLoaded = true;
}

void QuestionScheduler::ShowButtons() {
  bool canTest = !testQuestions.empty(), canPractise = !practiceQuestions.empty();
  if (SceneParameters::exercise == ExerciseNames::learn) return;
  if (!canTest && !canPractise) {
    bool canStart = !questions.empty() || SceneParameters::exercise == ExerciseNames::questionTester;
    primaryButton->Initialise(Terms::labelStartExercise(), None, ArrowRight, Blue, canStart);
    primaryButton->button->onClick.Add(this, [this] { StartButtonPressed(); });
    return;
  }
  // If there is a test, it's the main button.
  primaryButton->Initialise(Terms::labelTest(), None, ArrowRight, canTest ? Blue : White, canTest, !canTest);
  primaryButton->button->onClick.Add(this, [this] { StartTest(); });
  secondaryButton->Initialise(Terms::labelPractise(), None, ArrowRight, canTest ? White : Blue, canPractise,
                              !canPractise);
  secondaryButton->button->onClick.Add(this, [this] { StartPractice(); });
  secondaryButton->object->SetActive(true);
}

void QuestionScheduler::SetTextOrHide(const Ref<Text>& text, const std::string& content) {
  text->SetText(content);
  text->object->SetActive(!Chars::IsBlank(content));
}

// --- Starting the exercise

Task<void> QuestionScheduler::StartButtonPressed() {
  const ExerciseKind exercise = SceneParameters::exercise;
  if (exercise == ExerciseNames::questionTester) {
    questions = co_await TesterQuestions();
    if (questions.empty()) {
      errorLog->SetText("No questions found.");
      co_return;
    }
  }
  int concept_ = SceneParameters::conceptId;
  bool hasConceptExplanation = concept_ >= 1 && !exercise.IsCustom() && exercise != ExerciseNames::learn &&
                               !BuildSettings::IsCurrentProduct(Constants::TABLES);
  std::string scene = "Questions";
  if (hasConceptExplanation) {
    primaryButton->SetInteractable(false);  // the next step may take a while
    bool isScrolling = co_await QuestionSchedulerManager::IsScrollingConcept(concept_);
    primaryButton->SetInteractable(true);
    scene = isScrolling ? "ScrollingConceptExplanation" : "ConceptExplanation";
  }
  if (exercise == ExerciseNames::sampleQuestions) LogTimeSpent("sample_questions_intro");
  SceneParameters::LoadScene(scene, {.questions = questions,
                                     .isYesterdaysWork = StreakManager::IsYesterdaysWork(),
                                     .conceptId = concept_,
                                     .tablesQuestion = SceneParameters::tablesQuestion,
                                     .exercise = exercise,
                                     .assignmentId = SceneParameters::assignmentId});
}

void QuestionScheduler::StartTest() {
  SceneParameters::LoadScene("Questions", {.questions = testQuestions,
                                           .isYesterdaysWork = StreakManager::IsYesterdaysWork(),
                                           .conceptId = SceneParameters::conceptId,
                                           .exercise = SceneParameters::exercise.Test(),
                                           .assignmentId = SceneParameters::assignmentId});
}

void QuestionScheduler::StartPractice() {
  const ExerciseKind exercise = SceneParameters::exercise;
  if (exercise.IsAssignment()) {
    CurrentStateManager::SetJsonProperty(StateKeys::currentQuarterAddedExtras,
                                         ExerciseBuilders::QuarterReachedInAssignment());
    CurrentStateManager::SetJsonProperty(StateKeys::currentAddedExtraId, SceneParameters::conceptId);
  }
  SceneParameters::LoadScene(exercise == ExerciseNames::customAddedExtra ? "Questions" : "ConceptExplanation",
                             {.questions = practiceQuestions,
                              .isYesterdaysWork = StreakManager::IsYesterdaysWork(),
                              .conceptId = SceneParameters::conceptId,
                              .exercise = exercise,
                              .assignmentId = SceneParameters::assignmentId});
}

Task<void> QuestionScheduler::StartTable(int table) {
  if (!questionsLoaded) co_return;
  questionsLoaded = false;
  ScopedIntroOverlay cover;
  questions = co_await QuestionSchedulerManager::GetTimesTablesQuestions(table);
  // Taps on tables are ignored until this is true. If there are no questions, let the child choose another table.
  questionsLoaded = questions.empty();
  if (questionsLoaded) co_return;
  cover.sceneFollows = true;
  StartButtonPressed();
}

void QuestionScheduler::BackButtonPressed() {
  AnalyticsManager::LogEvent("exercise_intro_close");
  if (SceneParameters::exercise == ExerciseNames::sampleQuestions) {
    AnalyticsManager::LogEvent("sample_questions_exercise_intro_close");
    LogTimeSpent("sample_questions_exercise_intro");
  }
  SceneParameters::LoadScene("MainMenu");
}

void QuestionScheduler::LogTimeSpent(const char* page) const {
  AnalyticsManager::LogTimeSpentOnPage(page, Days::Now() - unixTimeOnSceneOpen);
}
