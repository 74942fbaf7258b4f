#include "questionstyles/parts/ExerciseSpeaker.h"

#include "engine/tasks/Waits.h"
#include "engine/widgets/Button.h"

COMPONENT(ExerciseSpeaker)

void ExerciseSpeaker::PlayLoadingAnimation() {
  object->Get<Button>()->SetPressable(false);
  object->SetRotation(0);
  speakerIcon->SetActive(false);
  loadingIndicator->SetActive(true);
  spinningIndicator.Stop();
  spinningIndicator = SpinLoadingIndicator();
}

void ExerciseSpeaker::StopLoadingAnimation() {
  spinningIndicator.Stop();
  speakerIcon->SetActive(true);
  loadingIndicator->SetActive(false);
  object->Get<Button>()->SetPressable(true);
}

Routine ExerciseSpeaker::SpinLoadingIndicator() {
  while (true) {
    co_await Seconds(0.1);
    loadingIndicator->SetRotation(loadingIndicator->Rotation() - 30);
  }
}
