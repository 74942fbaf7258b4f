// The path of finished work: one node for each exercise, and a line where a new day begins.
#include <cmath>
#include <set>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "data/QuestionDAO.h"
#include "engine/objects/Stage.h"
#include "engine/values/DateTime.h"
#include "engine/values/Log.h"
#include "engine/values/Random.h"
#include "learningzone/ILearningZone.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/SubjectName.h"
#include "localisation/Terms.h"
#include "scheduling/placement/AssessmentManager.h"
#include "scheduling/today/LZBaselineIcon.h"
#include "state/ExerciseNames.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/WorkDays.h"
#include "state/progress/WorkRecordManager.h"

static constexpr int daysOnThePath = 120;
static constexpr float dayLineBeforeNode = 20;

// --- Positions

LearningPath::Rows LearningPath::SetUpPositions() {
  scrollViewContent->object->SetSizeDelta({0, 0});
  scrollView->SetHorizontalPosition(0);
  buttonPadding = xAxis = Stage::Size().x / 7;

  const float height = buttonSafeArea->Height();
  const float below = -std::abs(0.5f * height + 0.5f * NTWButton->Height());
  return {below + height, below + 0.75f * height, below + 0.5f * height, below + 0.25f * height};
}

// Returns a visible copy with the same local position as the original.
Ref<SceneObject> LearningPath::Copy(const Ref<SceneObject>& pattern, const Ref<SceneObject>& into) {
  Ref<SceneObject> copy = Duplicate(pattern);
  copy->SetParent(into.Get(), SceneObject::Keep::LocalTransform);
  return copy;
}

// --- The records

static std::set<int32_t> TopicsOf(const std::vector<Json>& days) {
  std::set<int32_t> topics;
  for (const Json& day : days)
    for (const Json& exercise : day["exercises"].Items())
      if (exercise.Has("topic")) topics.insert(exercise.Get("topic", 0));
  return topics;
}

static bool ShouldShowDay(const Json& day) {
  if (WorkDays::TimeOf(day) < Days::TodayStart() - daysOnThePath * Days::length) return false;
  const std::vector<Json> exercises = day["exercises"].Items();
  return std::ranges::any_of(exercises, [](const Json& exercise) { return exercise.Get("exerciseTypeId", 0) != 0; });
}

static void Clear(SceneObject& container) {
  for (const Ref<SceneObject>& child : container.Children()) Destroy(*child);
}

Task<std::vector<Concept>> LearningPath::GetTopicsOfWork() {
  const std::set<int32_t> topics = TopicsOf(WorkDays::All());
  if (topics.empty()) co_return {};
  auto found = co_await QuestionDAO::Instance->GetConceptsFromIds({topics.begin(), topics.end()});
  co_return found.value_or(std::vector<Concept>());
}

void LearningPath::DrawPreviousExercises(const std::vector<Concept>& topics, const Rows& rows) {
  const std::vector<Json> days = WorkDays::All();
  lineRenderPositions.clear();
  zone->completedExercises.clear();
  addAssignmentButtonSceneObject = nullptr;
  lineRenderer->object->SetActive(false);
  Clear(*lineRenderersContainer);
  Clear(*displayedExercises);
  if (BuildSettings::Instance->isDevelopmentEnabled) Log::Info("Days with work records: {}", days.size());
  for (size_t i = days.size(); i-- > 0;)
    if (ShouldShowDay(days[i])) AddDay(days[i], topics);
  if (zone->completedExercises.empty()) zone->completedExercises.push_back(Copy(startButton, displayedExercises));
  AddCompletedExercisesToScreen(zone->completedExercises, rows);
}

// --- A day

static std::string DayLabel(int64_t dayStart) {
  const int64_t today = Days::TodayStart();
  const DateTime date = FromUnixSeconds(dayStart);
  if (dayStart >= today) return Terms::labelToday();
  if (dayStart >= today - Days::length) return Terms::labelYesterday();
  if (dayStart >= today - 6 * Days::length) return ILocalizationManager::CurrentCulture().FormatDate(date, "dddd");
  return ILocalizationManager::CurrentCulture().FormatDateInLocaleOrder(date, "d MMM yyyy");
}

void LearningPath::AddDay(const Json& day, const std::vector<Concept>& topics) {
  const std::string label = DayLabel(WorkDays::TimeOf(day));
  const float x = buttonPadding * float(zone->completedExercises.size() + 1) - dayLineBeforeNode;
  Ref<SceneObject> separator = Copy(dateLine, displayedExercises);
  separator->name = "DateLine " + label;
  separator->SetLocalPosition({x, separator->LocalPosition().y});
  separator->GetInSubtree<Text>()->SetText(label);

  for (const Json& exercise : day["exercises"].Items())
    if (auto node = AddCompletedExercise(exercise, day, topics)) zone->completedExercises.push_back(node);
}

// --- An exercise

namespace {

struct CompletedExerciseKind {
  Ref<SceneObject> pattern;
  std::string name;
  bool isOfThisProduct = true;
};

}  // namespace

static CompletedExerciseKind KindOf(const LearningPath& path, const Json& exercise) {
  const int product = BuildSettings::Instance->productId;
  const bool hasXADay = product != Constants::TABLES && product != Constants::SPELL;
  const bool isTables = product == Constants::TABLES, isSpelling = product == Constants::SPELL;
  const int questions = exercise.Get("questionCount", 0);
  const auto kind = ExerciseKind::WithId(exercise.Get("exerciseTypeId", 0));
  using namespace ExerciseNames;
  if (kind == xADay) return {path.XADayButton, fmt::format("{}-{}", questions, Terms::labelADay()), hasXADay};
  if (kind == newThisWeek) return {path.NTWButton, Terms::labelNewThisWeek(), hasXADay};
  if (kind.IsAssignment()) return {path.addedAssignmentButton, Terms::labelAssignments()};
  if (kind == revise) return {path.reviseButton, Terms::labelRevise(), isSpelling};
  if (kind.IsWords()) return {path.wordsButton, "Words", isSpelling};
  if (kind == trickyQuestions) return {path.trickyButton, Terms::labelSlidersTricky()};
  if (kind == learn) return {path.learnButton, Terms::labelLearn(), isTables};
  if (kind == challenge) return {path.challengeButton, Terms::labelChallenge(), isTables};
  if (kind == powerUp) return {path.powerUpButton, Terms::labelPowerUp(), hasXADay};
  if (kind == assessment) return {path.baselineButton, Terms::labelBaselineAssessmentExercise(), !isTables};
  return {};
}

static float AccuracyPercentOf(const Json& exercise) {
  if (exercise.Has("accuracy")) return exercise.Get("accuracy", 0.f) * 100;
  const int questions = exercise.Get("questionCount", 0);
  return questions == 0 ? 0 : std::nearbyint(exercise.Get("points", 0) * 100.f / float(questions));
}

Ref<SceneObject> LearningPath::AddCompletedExercise(const Json& exercise, const Json& day,
                                                    const std::vector<Concept>& topics) {
  const int type = exercise.Get("exerciseTypeId", 0);
  const CompletedExerciseKind kind = KindOf(*this, exercise);
  if (!kind.pattern) Log::Warning("Unknown exercise type ID {}", type);
  if (!kind.pattern || !kind.isOfThisProduct) return {};

  Ref<SceneObject> node = Copy(kind.pattern, displayedExercises);
  node->name = "Completed " + node->name;
  node->Find("tick")->SetActive(true);
  auto activity = node->Add<LearningZoneActivity>();
  activity->learningZone = zone;
  activity->popup = previousExerciseRecordPopup;
  activity->activityType = type;
  activity->ActivityName = kind.name;
  activity->accuracy = AccuracyPercentOf(exercise);
  activity->completionDate = day.Get("date", "");
  activity->time = exercise.Get("timeSpent", 0);
  activity->stars = exercise.Get("points", 0);
  activity->xADayValue = exercise.Get("questionCount", 0);

  const int topic = exercise.Get("topic", 0);
  if (type == WorkRecordManager::GetExerciseId("learn")) activity->topicTitle = Format(Terms::labelTimesTable(), topic);
  auto concept_ = std::ranges::find(topics, topic, &Concept::id);
  if (exercise.Has("topic") && concept_ != topics.end())
    activity->topicTitle = TopicName(concept_->id, concept_->title);
  if (type == WorkRecordManager::GetExerciseId("challenge")) activity->stars /= 5;
  if (auto icon = node->GetInSubtree<LZBaselineIcon>()) {
    const int iteration = exercise.Get("iteration", 0);
    const int rounds = AssessmentManager::GetMaxIterations(Decimal::Parse(exercise.Get("startAge", ""), 0));
    icon->PopulateValues(iteration, rounds);
    activity->ActivityName += fmt::format(" {}/{}", iteration, rounds);
  }
  return node;
}

// --- Most nodes go in a random row. The newest is in the middle, where the lines to today's nodes begin.

void LearningPath::AddCompletedExercisesToScreen(const std::vector<Ref<SceneObject>>& nodes, const Rows& rows) {
  const int firstRow = BuildSettings::IsCurrentProduct(Constants::TABLES) ? 0 : 1;
  std::string day;
  for (const Ref<SceneObject>& node : nodes) {
    float row = 0;
    if (auto activity = node->Get<LearningZoneActivity>()) {
      const bool isNewest = node == nodes.back();
      // The first node of a day can't be in the top row, because the name of the day is there.
      const int lastRow = std::exchange(day, activity->completionDate) == activity->completionDate ? 3 : 2;
      if (activity->activityType == WorkRecordManager::GetExerciseId("addedExtra")) row = rows[0];
      else if (!isNewest) row = rows[size_t(Random::Whole(firstRow, lastRow + 1))];
    }
    node->SetLocalPosition({xAxis, -row});
    lineRenderPositions.push_back(node->LocalPosition());
    xAxis += buttonPadding;
  }
  lineRenderer->SetPoints(lineRenderPositions);
  lineRenderer->object->SetActive(nodes.size() > 1);
}
