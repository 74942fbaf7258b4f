// On a speaker button: shows that speech is being loaded.
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class ExerciseSpeaker : public Component {
 public:
  Ref<SceneObject> speakerIcon, loadingIndicator;

  void PlayLoadingAnimation();  // the button can't be pressed meanwhile
  void StopLoadingAnimation();

  FIELDS(speakerIcon, loadingIndicator)

 private:
  Routine spinningIndicator;

  Routine Spin();
};
