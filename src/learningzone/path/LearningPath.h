// The path of finished work, followed by today's exercises. Call `RedrawExercises` after something has changed.
// LearningZoneActivity.h handles taps on finished nodes, and LZUpcomingExercise.h taps on today's.
//
// Positions are in canvas units, relative to `displayedExercises`. Its origin is at the left end of the path, halfway
// up `buttonSafeArea`. A node's row is its distance below the origin.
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

  // --- Hidden templates, one for each kind of node: the path is made of copies
  Ref<SceneObject> NTWButton, XADayButton, addAssignmentButton, addedAssignmentButton, assessmentButton, baselineButton,
      challengeButton, learnButton, powerUpButton, reviseButton, startButton, trickyButton, wordsButton;
  Ref<SceneObject> dateLine;                       // marks the start of a day
  Ref<SceneObject> dashedLineRendererSceneObject;  // leads to one of today's nodes

  Ref<ScrollView> scrollView;
  Ref<View> scrollViewContent;
  Ref<SceneObject> displayedExercises, lineRenderersContainer, buttonSafeArea;
  Ref<SceneObject> addAssignmentButtonPosition;
  Ref<Line> lineRenderer;  // through the finished nodes
  Ref<Group> messageArea;  // next to today's nodes
  Ref<SceneObject> touchStopper;
  Ref<LearningZonePopup> previousExerciseRecordPopup;

  Task<void> RedrawExercises();       // cancels a redraw that is still running
  void OnValueChange(Vec2 position);  // called when the path is scrolled

  void Awake() override;

  FIELDS(zone, NTWButton, XADayButton, addAssignmentButton, addedAssignmentButton, assessmentButton, baselineButton,
         challengeButton, learnButton, powerUpButton, reviseButton, startButton, trickyButton, wordsButton, dateLine,
         dashedLineRendererSceneObject, scrollView, scrollViewContent, displayedExercises, lineRenderersContainer,
         buttonSafeArea, addAssignmentButtonPosition, lineRenderer, messageArea, touchStopper,
         previousExerciseRecordPopup)

 private:
  using Rows = std::vector<float>;  // four distances below the middle, the lowest row first
  struct ScopedTouchBlock;
  int redraws = 0;
  float buttonPadding = 0;  // distance between finished nodes
  float xAxis = 0;          // x of the next finished node
  std::vector<Vec2> lineRenderPositions;
  Ref<SceneObject> addAssignmentButtonSceneObject;
  Tween scrolling;  // scrolls to today's nodes after a redraw

  // --- Finished work (CompletedPath.cpp)
  static Ref<SceneObject> Copy(const Ref<SceneObject>& pattern, const Ref<SceneObject>& into);
  Rows SetUpPositions();
  Task<std::vector<Concept>> GetTopicsOfWork();
  void ClearPath();
  void DrawPreviousExercises(const std::vector<Concept>& topics, const Rows& rows);
  void AddDay(const Json& day, const std::vector<Concept>& topics);
  Ref<SceneObject> AddCompletedExercise(const Json& exercise, const Json& day, const std::vector<Concept>& topics);
  void AddCompletedExercisesToScreen(const std::vector<Ref<SceneObject>>& nodes, const Rows& rows);

  // --- Today's exercises (LearningPath.cpp)
  Task<std::vector<Ref<SceneObject>>> GetNextAvailableExercises();
  float DistanceToNextExercises(float roomAfter) const;
  void AddAvailableExercisesToScreen(const std::vector<Ref<SceneObject>>& patterns, const Rows& rows);
  Ref<SceneObject> AddAvailableExercise(const Ref<SceneObject>& pattern);
  void AddDottedLine(Vec2 from, Vec2 to);
  void PositionAddAssignmentButton(bool didLearningZoneScroll);
  void ScrollToNextExercises();
  Task<void> FinishRedraw(bool scrolled);
};
