// Explains what the placement is for before it starts.
#pragma once

#include "engine/audio/AudioSource.h"
#include "ui/dialogs/GenericPopup.h"

class BaselineIntroductionPopup : public GenericPopup {
 public:
  Ref<AudioSource> audioSource;
  Ref<SceneObject> readAloudButton;  // only shown if there's a voice for the language
  int64_t unixTimeStampOnOpen = 0;

  // If a step of the sign-up is missing and the app is online, the primary button opens the sign-up instead.
  void ShowPopup(Content showing) override;
  void ClosePopup(bool animate = true) override;
  void RecordTimeToReadPopup(const std::string& buttonPressed);  // "ok" or "close"
  void PlayAssessmentAudio();

  FIELDS(audioSource, readAloudButton)
  ACTIONS(PlayAssessmentAudio)
};

// Plays the explanation of the placement, and moves the mouths of the visible characters.
void ExplainPlacementAloud(AudioSource& source);

// Returns how many seconds have passed, for analytics: "< 10", "10-19" … "60+".
std::string ReadingTimeRange(int64_t unixTimeStampOnOpen);
