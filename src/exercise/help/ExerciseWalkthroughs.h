// Explains the controls of the question screen when a child first sees them: Help, Skip and the worked example.
#pragma once

#include <vector>

#include "engine/tasks/Task.h"
#include "engine/tweens/Tween.h"
#include "engine/widgets/Button.h"
#include "exercise/help/ExampleAreaResizer.h"
#include "ui/tours/Walkthrough.h"

class ExerciseManager;

class ExerciseWalkthroughs : public Component {
 public:
  Ref<ExerciseManager> screen;
  Ref<Walkthrough> walkthrough;
  Ref<SceneObject> help, skipButton, exampleFrame;
  Ref<Button> helpButton;
  Ref<ExampleAreaResizer> exampleResizer;
  Ref<ExampleAreaDragger> exampleDragger;
  Ref<SceneObject> answersArea;
  Ref<SceneObject> answersStopper;  // covers answersArea while the child can't answer

  void SetUpWalkthroughs();                   // call once, before the first question
  void ShowWalkthroughsForCurrentQuestion();  // waits until the question is visible
  void ShowHelpWalkthroughIfRequired();
  void CancelWalkthroughs();  // call before opening anything that the lesson would cover
  // Also returns true during the lesson about Skip, if the one about the example is still to come.
  bool IsExampleWalkthroughOpen() const;
  // Returns the seconds spent on the lesson about Skip since the last call. They don't count as time for the question.
  int TakeWalkthroughSeconds();

  FIELDS(screen, walkthrough, help, skipButton, exampleFrame, helpButton, exampleResizer, exampleDragger, answersArea,
         answersStopper)

 private:
  bool showExampleFrameWalkthrough = false;  // the lesson is open, or still has to be shown
  double timeWalkthroughStarted = 0;
  int excessTimeTaken = 0;
  Routine questionWalkthroughs, helpWalkthrough;
  Ref<SceneObject> pulsingControl;
  Tween pulse, stopperRemoval;

  bool IsQuestionVisible() const;
  Routine ShowWhenQuestionVisible();
  void BeginWalkthrough(SceneObject& control, float pulseScale);
  void EndWalkthrough();
  void UncoverAnswersSoon();
  void AddSkipButtonWalkthroughToQueue();
  std::vector<Ref<SceneObject>> ExampleWithHandles() const;
  void AddExampleFrameTapResizeWalkthroughToQueue();
  void AddExampleFrameDragWalkthroughToQueue();
  Routine ShowHelpMenuWalkthrough();
};
