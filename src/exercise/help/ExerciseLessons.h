// Explains the controls of the question screen when a child first sees them: Help, Skip and the worked example.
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
  Ref<SceneObject> answersStopper;  // covers answersRoom while the child can't answer

  void FindWalkthroughsToShow();              // call once, before the first question
  void ShowWalkthroughsForCurrentQuestion();  // waits until the question is visible
  void ShowHelpWalkthroughIfRequired();
  void DropOpenLesson();        // call before opening anything that the lesson would cover
  bool IsAboutExample() const;  // true if the open lesson is about the example
  // Returns the seconds spent on lessons since the last call. They don't count as time spent on the question.
  int TakeExcessTime();

  FIELDS(screen, walkthrough, help, skipButton, exampleFrame, helpButton, exampleResizer, exampleDragger, answersRoom,
         answersStopper)

 private:
  bool showExampleFrameWalkthrough = false;  // the lesson is open, or still has to be shown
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
