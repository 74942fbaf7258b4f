// Help with the running question: its hint, the lesson of its concept, and keeping it as a tricky question.
// Not built yet: it stays hidden. The question screen decides which of the three buttons are there.
#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"

class ExerciseManager;

class ExerciseHelpMenu : public Component {
 public:
  Ref<ExerciseManager> exerciseManager;
  Ref<Button> hintButton, explanationButton, trickyQuestionsButton;
  Ref<AudioSource> hintAudioSource;
  Callback<> hintOverride;  // of a style that gives its own hint

  void ShowHint() {}
  void OnDisable() override;  // typing goes on

  FIELDS(exerciseManager, hintButton, explanationButton, trickyQuestionsButton, hintAudioSource)
  ACTIONS(ShowHint)
};
