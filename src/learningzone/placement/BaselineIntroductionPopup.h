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

// Returns true if a step of the sign-up is missing. Offline, the child can start without the sign-up, because its last
// page needs the backend.
bool MustSignUpBeforePlacement();

// Plays the explanation of the placement, and moves the mouths of the visible characters.
void ExplainPlacementAloud(AudioSource& source);

// Tells the analytics how long the explanation was open. `buttonPressed` is the button that closed it, "ok" or "close".
void LogReadingTime(const std::string& buttonPressed, int64_t unixTimeStampOnOpen);
