// Shows a child the controls of the question screen when it first meets them: Help, Skip and the worked example.
#pragma once

#include <vector>

#include "engine/tasks/Task.h"
#include "engine/tweens/Tween.h"
#include "engine/widgets/Button.h"
#include "exercise/help/ExampleAreaResizer.h"
#include "ui/tours/Walkthrough.h"

class ExerciseManager;

class ExerciseLessons : public Component {
 public:
  Ref<ExerciseManager> screen;
  Ref<Walkthrough> walkthrough;
  Ref<SceneObject> help, skipButton, exampleFrame;
  Ref<Button> helpButton;
  Ref<ExampleAreaResizer> exampleResizer;
  Ref<ExampleAreaDragger> exampleDragger;
  Ref<SceneObject> answersRoom;
  Ref<SceneObject> answersStopper;  // lies over it while nothing can be answered

  void FindWalkthroughsToShow();              // once, before the first question
  void ShowWalkthroughsForCurrentQuestion();  // as soon as it is in sight
  void ShowHelpWalkthroughIfRequired();
  void DropOpenLesson();        // for what would lie below it
  bool IsAboutExample() const;  // the open one
  int TakeExcessTime();         // seconds of lessons since the last call: they don't count as work on the question

  FIELDS(screen, walkthrough, help, skipButton, exampleFrame, helpButton, exampleResizer, exampleDragger, answersRoom,
         answersStopper)

 private:
  bool showExampleFrameWalkthrough = false;  // it is still to come, or open
  double timeWalkthroughStarted = 0;
  int excessTimeTaken = 0;
  Routine questionLessons, helpLesson;
  Ref<SceneObject> pulsingControl;
  Tween pulse, stopperLeaves;

  bool IsQuestionInSight() const;
  Routine ShowWhenInSight();
  void BeginLesson(SceneObject& pulsing, float scale);
  void EndLesson();
  void AddSkipButtonWalkthroughToQueue();
  std::vector<Ref<SceneObject>> ExampleWithKnobs() const;
  void AddExampleFrameTapResizeWalkthroughToQueue();
  void AddExampleFrameDragWalkthroughToQueue();
  Routine ShowHelpMenuWalkthrough();
};
