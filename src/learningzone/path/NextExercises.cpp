// Draws the path: first the finished exercises, then today's.
#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "engine/objects/Stage.h"
#include "engine/values/culture/Culture.h"
#include "learningzone/ILearningZone.h"
#include "learningzone/path/LZUpcomingExercise.h"
#include "learningzone/path/PathResizeHandler.h"
#include "scheduling/today/LZBaselineIcon.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/tours/Walkthrough.h"

COMPONENT(LearningPath)

static constexpr float scrollTime = 2;
static constexpr float dotsBesideNode = 98;  // from a node's middle to the first dot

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
  co_await rules.UpdateExerciseEnabledStatesJson();

  const bool hasAssignment = co_await rules.IsAssignmentEnabled(false);
  if (hasAssignment) next.push_back(addedAssignmentButton);
  else if (product != Constants::TABLES && CurrentStateManager::IsAssessmentDone()) next.push_back(addAssignmentButton);

  if (rules.IsBaselineEnabled()) {
    next.push_back(CurrentStateManager::GetAssessmentData() ? baselineButton : assessmentButton);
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

// Returns the rows of today's nodes, which share one column. Assignments are at the bottom.
static std::vector<float> NodeRowPositions(const std::vector<Ref<SceneObject>>& nodes, const std::vector<float>& rows) {
  const auto extras = std::ranges::count_if(nodes, IsAssignmentOrAddButton);
  std::vector<float> places;
  if (extras > 0) places.push_back(rows[0]);
  switch (std::ssize(nodes) - extras) {
    case 1: places.push_back(0); break;
    case 2: places.insert(places.end(), {rows[3], 0}); break;
    case 3: places.insert(places.end(), {rows[3], rows[2], rows[1]}); break;
  }
  return places;
}

void LearningPath::AddAvailableExercisesToScreen(const std::vector<Ref<SceneObject>>& patterns, const Rows& rows) {
  const Vec2 newest = lineRenderPositions.empty() ? Vec2() : lineRenderPositions.back();
  const bool hasPath = lineRenderPositions.size() > 1;
  const float roomAfter = PathResizeHandler::paddingAfterToday * messageArea->object->Width();
  // If there's no finished work yet, today's nodes are this far from the start, but always within the window.
  const float firstStep = std::min(buttonPadding + Stage::Size().x / 4, Stage::Size().x - roomAfter - 100);
  const float column = newest.x + (hasPath ? 1.5f * buttonPadding : firstStep);
  messageArea->SetOpacity(hasPath ? 0 : 1);

  zone->availableExercises.clear();
  const std::vector<float> places = NodeRowPositions(patterns, rows);
  for (size_t i = 0; i < std::min(patterns.size(), places.size()); ++i) {
    Ref<SceneObject> node = Copy(patterns[i], displayedExercises);
    node->Get<LZUpcomingExercise>()->Initialise(zone, zone->okPopup);
    node->GetInSubtree<Button>()->onClick.Add(this, [this] { zone->buttonClick->Play(); });
    if (auto icon = node->GetInSubtree<LZBaselineIcon>()) icon->PopulateValues();
    zone->availableExercises.push_back(node);
    if (patterns[i] == addAssignmentButton) {
      addAssignmentButtonSceneObject = node;
      node->SetActive(false);
    } else {
      node->SetLocalPosition({column, -places[i]});
      AddDottedLine(newest, node->LocalPosition());
    }
  }
  scrollViewContent->object->SetSizeDelta({column + roomAfter, 0});
  zone->targetOverviewButton->SetActive(Walkthrough::IsCompleted("learningZone"));
  scrollViewContent->Show();
  ScrollToNextExercises();
}

void LearningPath::AddDottedLine(Vec2 from, Vec2 to) {
  const Vec2 direction = (to - from) / (to - from).Length();
  Ref<SceneObject> dots = Copy(dashedLineRendererSceneObject, lineRenderersContainer);
  dots->Get<Line>()->SetPoints({from + direction * dotsBesideNode, to - direction * dotsBesideNode});
}

// --- Scrolling

void LearningPath::ScrollToNextExercises() {
  if (scrollViewContent->object->Width() <= scrollView->object->Width()) {
    messageArea->SetOpacity(1);
    FinishRedraw(false);
    return;
  }
  messageArea->SetOpacity(0);  // otherwise the character would speak before the child can see it
  auto touchesComeBack = [this, redraw = redraws] {
    if (redraw == redraws) touchStopper->SetActive(false);
  };
  scrolling = Tweens::Number(*scrollView, 0, 1, scrollTime, [this](float x) { scrollView->SetHorizontalPosition(x); });
  scrolling.With(Ease::OutSine).WhenStopped(this, touchesComeBack).Then(this, [=, this] {
    touchesComeBack();
    FinishRedraw(true);
  });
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
  const float x = scrollView->CanScroll() ? position.x : 1;  // in a wide window, the whole path is visible
  if (x <= 0.8f) {
    messageArea->SetOpacity(0);
    messageArea->catchesTouches = x == 0.8f;
  } else if (x <= 0.98f || x >= 0.99f) {
    messageArea->SetOpacity(x >= 0.99f ? 1 : (x - 0.8f) / 0.2f);
    messageArea->catchesTouches = true;
  }
}
