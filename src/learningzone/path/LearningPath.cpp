// Draws the path: first the finished exercises, then today's.
#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "engine/objects/Stage.h"
#include "engine/values/culture/Culture.h"
#include "learningzone/ILearningZone.h"
#include "learningzone/path/LZUpcomingExercise.h"
#include "scheduling/today/LZBaselineIcon.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/tours/Walkthrough.h"

COMPONENT(LearningPath)

static constexpr float scrollTime = 2;
static constexpr float dotsBesideNode = 98;       // from a node's middle to the first dot
static constexpr float paddingAfterToday = 1.8f;  // the space after today's nodes, in widths of the message area

// Returns true for assignments, and for the button that adds them.
static bool IsAssignmentOrAddButton(const Ref<SceneObject>& node) {
  return Culture::Invariant().Lower(node->name).contains("extra");
}

void LearningPath::Awake() {
  scrollView->onChange.Add(this, [this](Vec2 position) { OnValueChange(position); });
  // The child can also scroll the path by dragging the character.
  ListenToPointer(*messageArea->object, PointerKind::BeginDrag, this,
                  [this](const PointerEvent& event) { event.TransferGestureTo(scrollView->object); });
}

// --- Redrawing

// Allows touches again when the latest redraw ends, however it ends. If the path is still scrolling, touches are
// allowed once that has finished.
struct LearningPath::ScopedTouchBlock {
  Ref<LearningPath> path;
  int redraw;
  ~ScopedTouchBlock() {
    if (path && redraw == path->redraws && !path->scrolling.IsRunning()) path->touchStopper->SetActive(false);
  }
};

Task<void> LearningPath::RedrawExercises() {
  const int redraw = ++redraws;
  scrolling.Stop();
  ScopedTouchBlock end{this, redraw};
  touchStopper->SetActive(true);
  messageArea->object->SetActive(false);

  co_await zone->assignments->RefreshIfNeeded();
  const std::vector<Concept> topics = co_await GetTopicsOfWork();
  co_await zone->learningZoneManager->UpdateExerciseEnabledStatesJson();  // for the backend
  const std::vector<Ref<SceneObject>> next = co_await GetNextAvailableExercises();
  if (redraw != redraws) co_return;

  zone->load->loadingView->Hide(false);
  const Rows rows = SetUpPositions();
  DrawPreviousExercises(topics, rows);
  AddAvailableExercisesToScreen(next, rows);
  messageArea->object->SetActive(true);
}

// --- What comes next

Task<std::vector<Ref<SceneObject>>> LearningPath::GetNextAvailableExercises() {
  LearningZoneManager& rules = *zone->learningZoneManager;
  const int product = BuildSettings::Instance->productId;
  std::vector<Ref<SceneObject>> next;

  const bool hasAssignment = co_await rules.IsAssignmentEnabled(/*useStoredAssignmentsValue=*/false);
  const bool canAddAssignment = product != Constants::TABLES && CurrentStateManager::IsAssessmentDone();
  if (hasAssignment) next.push_back(addedAssignmentButton);
  else if (canAddAssignment) next.push_back(addAssignmentButton);

  if (rules.IsBaselineEnabled()) {
    const bool hasBegunPlacement = CurrentStateManager::GetAssessmentData().has_value();
    next.push_back(hasBegunPlacement ? baselineButton : assessmentButton);
  }
  if (product == Constants::MATHS || product == Constants::ENGLISH) {
    if (co_await rules.IsXADayEnabled()) next.push_back(XADayButton);
    if (co_await rules.IsNewThisWeekEnabled()) next.push_back(NTWButton);
  }
  if (!hasAssignment && co_await rules.IsLearnEnabled()) next.push_back(learnButton);
  if (!hasAssignment && co_await rules.IsChallengeEnabled()) next.push_back(challengeButton);
  if (co_await rules.IsReviseEnabled()) next.push_back(reviseButton);
  if (co_await rules.IsWordsEnabled()) next.push_back(wordsButton);
  if (co_await rules.IsTrickyQuestionsEnabled()) next.push_back(trickyButton);
  if (co_await rules.IsPowerUpEnabled()) next.push_back(powerUpButton);
  co_return next;
}

// Returns the rows of today's nodes, which share one column, in the order of `nodes`. An assignment must come first.
// The bottom row is only for assignments, so it stays free if there's none. The rules never offer more than three other
// exercises.
static std::vector<float> NodeRowPositions(const std::vector<Ref<SceneObject>>& nodes, const std::vector<float>& rows) {
  constexpr float middle = 0;
  const float bottomRow = rows[0];
  const float lowerRow = rows[1];
  const float upperRow = rows[2];
  const float topRow = rows[3];

  const auto assignmentCount = std::ranges::count_if(nodes, IsAssignmentOrAddButton);
  const auto otherCount = std::ssize(nodes) - assignmentCount;
  std::vector<float> positions;
  if (assignmentCount > 0) positions.push_back(bottomRow);
  switch (otherCount) {
    case 1: positions.push_back(middle); break;
    case 2: positions.insert(positions.end(), {topRow, middle}); break;
    case 3: positions.insert(positions.end(), {topRow, upperRow, lowerRow}); break;
  }
  return positions;
}

// Returns the distance from the last finished node to today's. `roomAfter` has to stay free on the right of today's.
float LearningPath::DistanceToNextExercises(float roomAfter) const {
  const bool hasPath = lineRenderPositions.size() > 1;
  if (hasPath) return 1.5f * buttonPadding;
  // If there's no finished work yet, today's nodes are farther from the start, but always within the window.
  return std::min(buttonPadding + Stage::Size().x / 4, Stage::Size().x - roomAfter - 100);
}

void LearningPath::AddAvailableExercisesToScreen(const std::vector<Ref<SceneObject>>& patterns, const Rows& rows) {
  const Vec2 newestPosition = lineRenderPositions.empty() ? Vec2() : lineRenderPositions.back();
  const float roomAfter = paddingAfterToday * messageArea->object->Width();
  const float columnX = newestPosition.x + DistanceToNextExercises(roomAfter);

  zone->availableExercises.clear();
  const std::vector<float> rowPositions = NodeRowPositions(patterns, rows);
  for (size_t i = 0; i < std::min(patterns.size(), rowPositions.size()); ++i) {
    const Ref<SceneObject> node = AddAvailableExercise(patterns[i]);
    const bool isAddButton = patterns[i] == addAssignmentButton;
    if (isAddButton) {
      addAssignmentButtonSceneObject = node;
      node->SetActive(false);  // until PositionAddAssignmentButton shows it
    } else {
      node->SetLocalPosition({columnX, -rowPositions[i]});
      AddDottedLine(newestPosition, node->LocalPosition());
    }
  }

  scrollViewContent->object->SetSizeDelta({columnX + roomAfter, 0});
  zone->targetOverviewButton->SetActive(Walkthrough::IsCompleted("learningZone"));
  scrollViewContent->Show();
  ScrollToNextExercises();
}

Ref<SceneObject> LearningPath::AddAvailableExercise(const Ref<SceneObject>& pattern) {
  const Ref<SceneObject> node = Copy(pattern, displayedExercises);
  node->Get<LZUpcomingExercise>()->Initialise(zone, zone->okPopup);
  node->GetInSubtree<Button>()->onClick.Add(this, [this] { zone->buttonClick->Play(); });
  if (const auto placementIcon = node->GetInSubtree<LZBaselineIcon>()) placementIcon->PopulateValues();
  zone->availableExercises.push_back(node);
  return node;
}

void LearningPath::AddDottedLine(Vec2 from, Vec2 to) {
  const Vec2 direction = (to - from) / (to - from).Length();
  const Vec2 firstDot = from + direction * dotsBesideNode;
  const Vec2 lastDot = to - direction * dotsBesideNode;
  const Ref<SceneObject> line = Copy(dashedLineRendererSceneObject, lineRenderersContainer);
  line->Get<Line>()->SetPoints({firstDot, lastDot});
}

// --- Scrolling

void LearningPath::ScrollToNextExercises() {
  const bool fitsOnScreen = scrollViewContent->object->Width() <= scrollView->object->Width();
  if (fitsOnScreen) {
    messageArea->SetOpacity(1);
    FinishRedraw(/*scrolled=*/false);
    return;
  }

  messageArea->SetOpacity(0);  // otherwise the character would speak before the child can see it
  auto setPosition = [this](float x) { scrollView->SetHorizontalPosition(x); };
  auto allowTouches = [this, redraw = redraws] {
    if (redraw == redraws) touchStopper->SetActive(false);
  };
  auto finish = [this, allowTouches] {
    allowTouches();
    FinishRedraw(/*scrolled=*/true);
  };
  scrolling = Tweens::Number(*scrollView, 0, 1, scrollTime, setPosition);
  scrolling.With(Ease::OutSine).WhenStopped(this, allowTouches).Then(this, finish);
}

// Waits for the day's new questions, which may cover the screen for a while.
Task<void> LearningPath::FinishRedraw(bool scrolled) {
  const int redraw = redraws;
  co_await zone->CheckForQuestionUpdates();
  if (redraw != redraws) co_return;
  PositionAddAssignmentButton(scrolled);
  zone->ShowRequiredWalkthroughs();
}

void LearningPath::PositionAddAssignmentButton(bool didLearningZoneScroll) {
  if (!addAssignmentButtonSceneObject || !UserManager::HasAccount()) return;  // assignments need an account
  SceneObject& button = *addAssignmentButtonSceneObject;
  button.SetPosition(addAssignmentButtonPosition->Position());
  if (didLearningZoneScroll) button.SetLocalPosition(button.LocalPosition() + Vec2(15, 0));
  button.SetActive(true);
}

// The message is next to today's exercises, and fades out as the child scrolls back.
void LearningPath::OnValueChange(Vec2 position) {
  constexpr float fadeStart = 0.8f, fadeEnd = 0.98f, fullyVisible = 0.99f;
  const float x = scrollView->CanScroll() ? position.x : 1;  // in a wide window, the whole path is visible
  // In between, the message stays as it is, so that a tiny movement at the end of the path doesn't change it.
  const bool keepsOpacity = x > fadeEnd && x < fullyVisible;
  if (keepsOpacity) return;

  const float opacityWhileFading = std::max((x - fadeStart) / 0.2f, 0.f);
  messageArea->SetOpacity(x >= fullyVisible ? 1 : opacityWhileFading);
  messageArea->catchesTouches = x >= fadeStart;
}
