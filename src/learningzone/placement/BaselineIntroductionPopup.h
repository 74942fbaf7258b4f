// Tells what the placement is for, before it begins.
#pragma once

#include "engine/audio/AudioSource.h"
#include "ui/dialogs/GenericPopup.h"

class BaselineIntroductionPopup : public GenericPopup {
 public:
  Ref<AudioSource> audioSource;
  Ref<SceneObject> readAloudButton;  // only in english
  int64_t unixTimeStampOnOpen = 0;

  // A grown-up's sign-up comes before the primary action, while it is owed and the backend can be reached.
  void ShowPopup(Content showing) override;
  void ClosePopup(bool animate = true) override;
  void RecordTimeToReadPopup(const std::string& buttonPressed);  // "ok" or "close"
  void PlayAssessmentAudio();

  FIELDS(audioSource, readAloudButton)
  ACTIONS(PlayAssessmentAudio)
};

// What the placement is for, spoken by the characters in view.
void ExplainPlacementAloud(AudioSource& source);

// For the log: "< 10", "10-19" … "60+" seconds since then.
std::string ReadingTimeSince(int64_t unixTimeStampOnOpen);
