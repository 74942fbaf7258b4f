#include "scheduling/QuestionScheduler.h"

#include "core/BuildSettings.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Chars.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "scheduling/exercises/ExerciseBuilders.h"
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

  const ExerciseKind exercise = SceneParameters::exercise;
  // The questions of these exercises depend on the child's level, which the placement finds.
  const bool needsPlacement = exercise == ExerciseNames::words || exercise == ExerciseNames::xADay;
  if (needsPlacement && !CurrentStateManager::IsAssessmentDone()) {
    SceneParameters::exercise = ExerciseNames::assessment;
    SceneParameters::viewToShow.clear();
  }
  ShowLoading();
  Open();
}

void QuestionScheduler::ShowLoading() {
  const ExerciseKind exercise = SceneParameters::exercise;
  const bool isLearnExercise = exercise == ExerciseNames::learn;
  backButton->Initialise(Terms::labelBack(), Return);
  primaryButton->Initialise(FirstToUpper(Terms::labelLoading()), None, None, Blue, /*interactable=*/false);
  primaryButton->object->SetActive(!isLearnExercise);
  secondaryButton->object->SetActive(false);
  LogPresses(primaryButton, "exercise_primary_press");
  LogPresses(secondaryButton, "exercise_secondary_press");
  SetTitleText("");
  SetMessageText("");
  const auto colors = BrandColor::GetExerciseColors(exercise.Name());
  outline->SetColor(colors.primary);
  background->SetColor(colors.secondary);

  OpenPanel();
}

// Opens the panel for this kind of exercise, and then the icon's.
void QuestionScheduler::OpenPanel() {
  const bool isLearnExercise = SceneParameters::exercise == ExerciseNames::learn;
  const Ref<View> view = isLearnExercise ? learnView : exerciseView;
  const Ref<View> iconView = isLearnExercise ? learnIconView : exerciseIconView;
  view->onVisibility.Add(this, [iconView](float visibility) {
    const bool hasAlmostOpened = visibility > 0.9f;
    if (hasAlmostOpened) iconView->Show();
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
  const Ref<SceneObject> iconTemplate = IconTemplate();
  if (!iconTemplate) co_return;

  const Ref<SceneObject> icon = Duplicate(*iconTemplate, panel->object.Get());
  icon->SetAnchoredPosition({});
  if (SceneParameters::exercise == ExerciseNames::xADay) {
    const int questionCount = co_await Util::GetNumberOfQuestionsInXADay();
    icon->GetInSubtree<Text>()->SetText(std::to_string(questionCount));
  }
  if (const auto baselineIcon = icon->GetInSubtree<LZBaselineIcon>()) baselineIcon->PopulateValues();
}

Task<void> QuestionScheduler::Open() {
  if (SceneParameters::exercise == ExerciseNames::questionTester) LoadQuestionTesterForm();
  {
    ScopedIntroOverlay cover;
    const auto exercise = co_await QuestionSchedulerManager::GetScheduledExerciseData(SceneParameters::exercise);
    practiceQuestions = exercise.practiceQuestions;
    questions = exercise.questions;
    testQuestions = exercise.testQuestions;
    SetTitleText(exercise.title);
    SetMessageText(exercise.message);
  }

  ListenToTables();
  ShowButtons();
  questionsLoaded = true;
}

void QuestionScheduler::ListenToTables() {
  for (const Ref<TablesButton>& table : tablesSelection->tablesButtons) {
    table->button->onClick.RemoveAllListeners();
    table->button->onClick.Add(this, [this, table] { StartTable(ParseInt(table->Table(), 1)); });
  }
}

void QuestionScheduler::ShowButtons() {
  const ExerciseKind exercise = SceneParameters::exercise;
  if (exercise == ExerciseNames::learn) return;  // it starts when the child taps a table
  const bool hasPracticeOrTest = !practiceQuestions.empty() || !testQuestions.empty();
  if (hasPracticeOrTest) return ShowPracticeAndTestButtons();

  const bool canStart = !questions.empty() || exercise == ExerciseNames::questionTester;
  primaryButton->Initialise(Terms::labelStartExercise(), None, ArrowRight, Blue, canStart);
  primaryButton->button->onClick.Add(this, [this] { StartButtonPressed(); });
}

void QuestionScheduler::ShowPracticeAndTestButtons() {
  const bool canTest = !testQuestions.empty();
  const bool canPractise = !practiceQuestions.empty();
  // If there is a test, it's the main button.
  const CTAButton::ColourTheme testColour = canTest ? Blue : White;
  const CTAButton::ColourTheme practiceColour = canTest ? White : Blue;

  primaryButton->Initialise(Terms::labelTest(), None, ArrowRight, testColour, canTest, /*showLock=*/!canTest);
  primaryButton->button->onClick.Add(this, [this] { StartTest(); });
  secondaryButton->Initialise(Terms::labelPractise(), None, ArrowRight, practiceColour, canPractise,
                              /*showLock=*/!canPractise);
  secondaryButton->button->onClick.Add(this, [this] { StartPractice(); });
  secondaryButton->object->SetActive(true);
}

void QuestionScheduler::SetTextOrHide(const Ref<Text>& text, const std::string& content) {
  text->SetText(content);
  text->object->SetActive(!Chars::IsBlank(content));
}

// --- Starting the exercise

// Returns the name of the scene with the concept's lesson.
Task<std::string> QuestionScheduler::SceneOfLesson(int lessonConceptId) {
  primaryButton->SetInteractable(false);  // the next step may take a while
  const bool isScrolling = co_await QuestionSchedulerManager::IsScrollingConcept(lessonConceptId);
  primaryButton->SetInteractable(true);
  co_return isScrolling ? "ScrollingConceptExplanation" : "ConceptExplanation";
}

Task<void> QuestionScheduler::StartButtonPressed() {
  const ExerciseKind exercise = SceneParameters::exercise;
  if (exercise == ExerciseNames::questionTester) {
    questions = co_await TesterQuestions();
    if (questions.empty()) {
      errorLog->SetText("No questions found.");
      co_return;
    }
  }

  const int sceneConceptId = SceneParameters::conceptId;
  const bool hasLesson = sceneConceptId >= 1 && !exercise.IsCustom() && exercise != ExerciseNames::learn &&
                         !BuildSettings::IsCurrentProduct(Constants::TABLES);
  std::string scene = "Questions";
  if (hasLesson) scene = co_await SceneOfLesson(sceneConceptId);

  if (exercise == ExerciseNames::sampleQuestions) LogTimeSpent("sample_questions_intro");
  SceneParameters::LoadScene(scene, {.questions = questions,
                                     .isYesterdaysWork = StreakManager::IsYesterdaysWork(),
                                     .conceptId = sceneConceptId,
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
    const int quarter = ExerciseBuilders::QuarterReachedInAssignment();
    CurrentStateManager::SetJsonProperty(StateKeys::currentQuarterAddedExtras, quarter);
    CurrentStateManager::SetJsonProperty(StateKeys::currentAddedExtraId, SceneParameters::conceptId);
  }
  const bool hasConceptExplanation = exercise != ExerciseNames::customAddedExtra;
  SceneParameters::LoadScene(hasConceptExplanation ? "ConceptExplanation" : "Questions",
                             {.questions = practiceQuestions,
                              .isYesterdaysWork = StreakManager::IsYesterdaysWork(),
                              .conceptId = SceneParameters::conceptId,
                              .exercise = exercise,
                              .assignmentId = SceneParameters::assignmentId});
}

Task<void> QuestionScheduler::StartTable(int table) {
  if (!questionsLoaded) co_return;
  questionsLoaded = false;  // ignores taps on other tables from now on
  ScopedIntroOverlay cover;
  questions = co_await QuestionSchedulerManager::GetTimesTablesQuestions(table);
  if (questions.empty()) {
    questionsLoaded = true;  // let the child choose another table
    co_return;
  }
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
