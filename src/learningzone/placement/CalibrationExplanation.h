// Explains the placement before it begins, and can read the explanation aloud.
#pragma once

#include <string>

#include "engine/audio/AudioSource.h"
#include "engine/tasks/Task.h"
#include "ui/Callback.h"
#include "ui/dialogs/OkPopup.h"
#include "ui/dialogs/YesOrNoPopup.h"

class CalibrationExplanation : public Component {
 public:
  Ref<AudioSource> audioSource;
  Ref<OkPopup> okPopup;
  Ref<YesOrNoPopup> yesOrNoPopup;
  Ref<SceneObject> readAloudButton;  // only shown if there's a voice for the language
  int64_t unixTimeStampOnOpen = 0;

  void ShowPopup(Callback<> onClick);
  void PlayAssessmentAudio();
  void ShowAlertModal(const std::string& message, const std::string& title, const std::string& yesButtonText,
                      Callback<> yesButtonOnClick);
  void ClosePopup();
  void RecordTimeToReadPopup(const std::string& buttonPressed);  // "ok" or "close"

  void OnDisable() override { audioSource->Stop(); }

  FIELDS(audioSource, okPopup, yesOrNoPopup, readAloudButton)
  ACTIONS(PlayAssessmentAudio, ClosePopup)

 private:
  void CloseAndContinue(const Callback<>& onContinue);
  void SetButtonColor(const Color& color);
};
