// The path of finished work: one node for each exercise, and a line where a new day begins.
#include <cmath>
#include <ranges>
#include <set>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "data/QuestionDAO.h"
#include "engine/objects/Stage.h"
#include "engine/values/DateTime.h"
#include "engine/values/Log.h"
#include "engine/values/Random.h"
#include "learningzone/ILearningZone.h"
#include "localisation/DayLabel.h"
#include "localisation/SubjectName.h"
#include "localisation/Terms.h"
#include "localisation/terms/learningzone.h"
#include "scheduling/placement/AssessmentManager.h"
#include "scheduling/today/LZBaselineIcon.h"
#include "state/ExerciseNames.h"
#include "state/progress/ChallengeResult.h"
#include "state/progress/WorkDays.h"
#include "state/progress/WorkRecordManager.h"

static constexpr int daysOnThePath = 120;
static constexpr float dayLineBeforeNode = 20;

// --- Positions

// Returns four rows, the lowest first. They are a quarter of the area's height apart, and the lowest is half a node
// above the bottom edge, so that its nodes are completely inside the area.
static std::vector<float> RowsIn(float areaHeight, float nodeHeight) {
  // Rows are distances below the middle, so positions above it are negative.
  const float halfNodeAboveArea = -(0.5f * areaHeight + 0.5f * nodeHeight);
  auto rowAt = [=](float fractionOfHeight) { return halfNodeAboveArea + fractionOfHeight * areaHeight; };
  return {rowAt(1), rowAt(0.75f), rowAt(0.5f), rowAt(0.25f)};
}

// Scrolls back to the start, and returns the rows of the nodes.
LearningPath::Rows LearningPath::SetUpPositions() {
  scrollViewContent->object->SetSizeDelta({0, 0});
  scrollView->SetHorizontalPosition(0);
  buttonPadding = Stage::Size().x / 7;
  xAxis = buttonPadding;
  return RowsIn(buttonSafeArea->Height(), NTWButton->Height());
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
  for (const Json& day : days) {
    for (const Json& exercise : day["exercises"].Items()) {
      if (exercise.Has("topic")) topics.insert(exercise.Get("topic", 0));
    }
  }
  return topics;
}

static bool ShouldShowDay(const Json& day) {
  const int64_t firstShownTime = Days::TodayStart() - daysOnThePath * Days::length;
  const bool isTooOld = WorkDays::TimeOf(day) < firstShownTime;
  if (isTooOld) return false;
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

void LearningPath::ClearPath() {
  lineRenderPositions.clear();
  zone->completedExercises.clear();
  addAssignmentButtonSceneObject = nullptr;
  lineRenderer->object->SetActive(false);
  Clear(*lineRenderersContainer);
  Clear(*displayedExercises);
}

void LearningPath::DrawPreviousExercises(const std::vector<Concept>& topics, const Rows& rows) {
  const std::vector<Json> newestFirst = WorkDays::All();
  ClearPath();
  if (BuildSettings::Instance->isDevelopmentEnabled) Log::Info("Days with work records: {}", newestFirst.size());

  for (const Json& day : std::views::reverse(newestFirst)) {
    if (ShouldShowDay(day)) AddDay(day, topics);
  }
  if (zone->completedExercises.empty()) zone->completedExercises.push_back(Copy(startButton, displayedExercises));
  AddCompletedExercisesToScreen(zone->completedExercises, rows);
}

// --- A day

void LearningPath::AddDay(const Json& day, const std::vector<Concept>& topics) {
  const std::string label = DayLabel(FromUnixSeconds(WorkDays::TimeOf(day)));
  const float firstNodeX = buttonPadding * float(zone->completedExercises.size() + 1);
  const Ref<SceneObject> dayLine = Copy(dateLine, displayedExercises);
  dayLine->name = "DateLine " + label;
  dayLine->SetLocalPosition({firstNodeX - dayLineBeforeNode, dayLine->LocalPosition().y});
  dayLine->GetInSubtree<Text>()->SetText(label);

  for (const Json& exercise : day["exercises"].Items()) {
    const Ref<SceneObject> node = AddCompletedExercise(exercise, day, topics);
    if (node) zone->completedExercises.push_back(node);
  }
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
  const bool isTables = BuildSettings::IsCurrentProduct(Constants::TABLES);
  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  const bool isMathsOrEnglish = !isTables && !isSpelling;
  const int questionCount = exercise.Get("questionCount", 0);
  const auto kind = ExerciseKind::WithId(exercise.Get("exerciseTypeId", 0));
  using namespace ExerciseNames;
  if (kind == xADay)
    return {path.XADayButton, fmt::format("{}-{}", questionCount, Terms::labelADay()), isMathsOrEnglish};
  if (kind == newThisWeek) return {path.NTWButton, Terms::labelNewThisWeek(), isMathsOrEnglish};
  if (kind.IsAssignment()) return {path.addedAssignmentButton, Terms::labelAssignments()};
  if (kind == revise) return {path.reviseButton, Terms::labelRevise(), isSpelling};
  if (kind.IsWords()) return {path.wordsButton, Terms::labelWords(), isSpelling};
  if (kind == trickyQuestions) return {path.trickyButton, Terms::titleTrickyQuestions()};
  if (kind == learn) return {path.learnButton, Terms::labelLearn(), isTables};
  if (kind == challenge) return {path.challengeButton, Terms::labelChallenge(), isTables};
  if (kind == powerUp) return {path.powerUpButton, Terms::labelPowerUp(), isMathsOrEnglish};
  if (kind == assessment) return {path.baselineButton, Terms::labelBaselineAssessmentExercise(), !isTables};
  return {};
}

static float AccuracyPercentOf(const Json& exercise) {
  if (exercise.Has("accuracy")) return exercise.Get("accuracy", 0.f) * 100;
  const int questionCount = exercise.Get("questionCount", 0);
  if (questionCount == 0) return 0;
  return std::nearbyint(exercise.Get("points", 0) * 100.f / float(questionCount));
}

// Returns an empty text if the exercise wasn't about a single concept or times table.
static std::string TopicTitleOf(const Json& exercise, const std::vector<Concept>& topics) {
  const int topic = exercise.Get("topic", 0);
  // In times tables, the topic is the ID of the table's concept.
  const auto topicConcept = std::ranges::find(topics, topic, &Concept::id);
  if (exercise.Has("topic") && topicConcept != topics.end()) return TopicName(topicConcept->id, topicConcept->title);
  const bool isAboutTable = exercise.Get("exerciseTypeId", 0) == WorkRecordManager::GetExerciseId("learn");
  return isAboutTable ? Format(Terms::labelTimesTable(), topic) : "";
}

static int StarsOf(const Json& exercise) {
  const int points = exercise.Get("points", 0);
  const bool isChallenge = exercise.Get("exerciseTypeId", 0) == WorkRecordManager::GetExerciseId("challenge");
  return isChallenge ? points / ChallengeResult::answersPerStar : points;
}

// Shows which round of the placement this was, on the node and in its name.
static void ShowPlacementRound(LZBaselineIcon& icon, LearningZoneActivity& activity, const Json& exercise) {
  const Decimal startAge = Decimal::Parse(exercise.Get("startAge", ""), 0);
  const int round = exercise.Get("iteration", 0);
  const int allRounds = AssessmentManager::GetMaxIterations(startAge);
  icon.PopulateValues(round, allRounds);
  activity.ActivityName += fmt::format(" {}/{}", round, allRounds);
}

// Returns null for exercises that this product doesn't have.
Ref<SceneObject> LearningPath::AddCompletedExercise(const Json& exercise, const Json& day,
                                                    const std::vector<Concept>& topics) {
  const int type = exercise.Get("exerciseTypeId", 0);
  const CompletedExerciseKind kind = KindOf(*this, exercise);
  if (!kind.pattern) Log::Warning("Unknown exercise type ID {}", type);
  if (!kind.pattern || !kind.isOfThisProduct) return {};

  const Ref<SceneObject> node = Copy(kind.pattern, displayedExercises);
  node->name = "Completed " + node->name;
  node->Find("tick")->SetActive(true);
  const auto activity = node->Add<LearningZoneActivity>();
  activity->learningZone = zone;
  activity->popup = previousExerciseRecordPopup;
  activity->activityType = type;
  activity->ActivityName = kind.name;
  activity->topicTitle = TopicTitleOf(exercise, topics);
  activity->accuracy = AccuracyPercentOf(exercise);
  activity->completionDate = day.Get("date", "");
  activity->time = exercise.Get("timeSpent", 0);
  activity->stars = StarsOf(exercise);
  activity->xADayValue = exercise.Get("questionCount", 0);
  if (const auto placementIcon = node->GetInSubtree<LZBaselineIcon>())
    ShowPlacementRound(*placementIcon, *activity, exercise);
  return node;
}

// --- Most nodes go in a random row. The newest is in the middle, where the lines to today's nodes begin.

void LearningPath::AddCompletedExercisesToScreen(const std::vector<Ref<SceneObject>>& nodes, const Rows& rows) {
  constexpr float middle = 0;
  // Except in times tables, the lowest row is only for assignments.
  const int lowestRow = BuildSettings::IsCurrentProduct(Constants::TABLES) ? 0 : 1;
  const int topRow = int(rows.size()) - 1;
  std::string previousDate;
  for (const Ref<SceneObject>& node : nodes) {
    float distanceBelowMiddle = middle;
    if (const auto activity = node->Get<LearningZoneActivity>()) {
      const bool isNewest = node == nodes.back();
      const bool isAssignment = activity->activityType == WorkRecordManager::GetExerciseId("addedExtra");
      const bool isFirstOfDay = activity->completionDate != previousDate;
      previousDate = activity->completionDate;
      // The first node of a day can't be in the top row, because the name of the day is there.
      const int highestRow = isFirstOfDay ? topRow - 1 : topRow;
      if (isAssignment) distanceBelowMiddle = rows[0];
      else if (!isNewest) distanceBelowMiddle = rows[size_t(Random::Whole(lowestRow, highestRow + 1))];
    }
    node->SetLocalPosition({xAxis, -distanceBelowMiddle});
    lineRenderPositions.push_back(node->LocalPosition());
    xAxis += buttonPadding;
  }
  lineRenderer->SetPoints(lineRenderPositions);
  lineRenderer->object->SetActive(nodes.size() > 1);
}
