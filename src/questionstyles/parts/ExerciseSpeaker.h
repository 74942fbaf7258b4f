// Added to speaker buttons: shows that speech is loading.
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class ExerciseSpeaker : public Component {
 public:
  Ref<SceneObject> speakerIcon, loadingIndicator;

  void PlayLoadingAnimation();  // also disables the button
  void StopLoadingAnimation();

  FIELDS(speakerIcon, loadingIndicator)

 private:
  Routine spinningIndicator;

  Routine SpinLoadingIndicator();
};
