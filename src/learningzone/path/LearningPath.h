// The path of finished work, and after it today's exercises. `RedrawExercises` draws it again after something has
// changed. What a node does when it is tapped: LZUpcomingExercise.h.
//
// Positions are canvas units of `displayedExercises`, whose origin is the left end of the path at half the height of
// `buttonSafeArea`. A node's row is its distance below that.
#pragma once

#include <vector>

#include "data/records/Concept.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Line.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/View.h"
#include "engine/values/Json.h"
#include "learningzone/path/LearningZoneActivity.h"

class ILearningZone;

class LearningPath : public Component {
 public:
  Ref<ILearningZone> zone;

  // --- One node of each kind, hidden: the path is made of copies
  Ref<SceneObject> NTWButton, XADayButton, addAssignmentButton, addedAssignmentButton, assessmentButton, baselineButton,
      challengeButton, learnButton, powerUpButton, reviseButton, startButton, trickyButton, wordsButton;
  Ref<SceneObject> dateLine;                       // begins a day
  Ref<SceneObject> dashedLineRendererSceneObject;  // leads to one of today's nodes

  Ref<ScrollView> scrollView;
  Ref<View> scrollViewContent;
  Ref<SceneObject> displayedExercises, lineRenderersContainer, buttonSafeArea;
  Ref<SceneObject> addAssignmentButtonPosition;
  Ref<Line> lineRenderer;  // through the finished nodes
  Ref<Group> messageArea;  // beside today's nodes
  Ref<SceneObject> touchStopper;
  Ref<LearningZonePopup> previousExerciseRecordPopup;

  Task<void> RedrawExercises();       // a newer redraw ends the one that is running
  void OnValueChange(Vec2 position);  // the path was scrolled

  void Awake() override;

  FIELDS(zone, NTWButton, XADayButton, addAssignmentButton, addedAssignmentButton, assessmentButton, baselineButton,
         challengeButton, learnButton, powerUpButton, reviseButton, startButton, trickyButton, wordsButton, dateLine,
         dashedLineRendererSceneObject, scrollView, scrollViewContent, displayedExercises, lineRenderersContainer,
         buttonSafeArea, addAssignmentButtonPosition, lineRenderer, messageArea, touchStopper,
         previousExerciseRecordPopup)

 private:
  using Rows = std::vector<float>;  // four distances below the middle, the lowest row first
  struct RedrawEnd;
  int redraws = 0;
  float buttonPadding = 0;  // from one finished node to the next
  float xAxis = 0;          // of the next one
  std::vector<Vec2> lineRenderPositions;
  Ref<SceneObject> addAssignmentButtonSceneObject;
  Tween scrolling;  // to today's nodes

  // --- Finished work (CompletedPath.cpp)
  static Ref<SceneObject> Copy(const Ref<SceneObject>& pattern, const Ref<SceneObject>& into);
  Rows SetUpPositions();
  Task<std::vector<Concept>> GetTopicsOfWork();
  void DrawPreviousExercises(const std::vector<Concept>& topics, const Rows& rows);
  void AddDay(const Json& day, const std::vector<Concept>& topics);
  Ref<SceneObject> AddCompletedExercise(const Json& exercise, const Json& day, const std::vector<Concept>& topics);
  void AddCompletedExercisesToScreen(const std::vector<Ref<SceneObject>>& nodes, const Rows& rows);

  // --- Today's exercises (NextExercises.cpp)
  Task<std::vector<Ref<SceneObject>>> GetNextAvailableExercises();
  void AddAvailableExercisesToScreen(const std::vector<Ref<SceneObject>>& patterns, const Rows& rows);
  void AddDots(Vec2 from, Vec2 to);
  void PositionAddAssignmentButton(bool didLearningZoneScroll);
  void ScrollToNextExercises();
  Task<void> FinishRedraw(bool scrolled);
};
