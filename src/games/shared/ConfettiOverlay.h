// Shows three bursts of confetti, one second apart, each time it's activated, and then hides itself. A tap hides it
// earlier.
//
//   <use template="games/ConfettiOverlay" name="confettiOverlay"/>      confettiOverlay->object->SetActive(true);
#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/widgets/Button.h"

class ConfettiOverlay : public Component {
 public:
  static constexpr float confettiOpacity = 1;
  static constexpr int confettiIterations = 3;
  static constexpr float confettiWaitTime = 5;  // maximum wait for the loading overlay to disappear

  Ref<Button> background;
  Ref<SceneObject> positions;  // each child holds the emitters of one burst
  std::vector<Ref<AudioSource>> fireworkSounds;

  static void SetConfettiOpacity(SceneObject& confetti, float opacity);
  void Close() { object->SetActive(false); }

  void OnEnable() override { PlayConfetti(); }

  FIELDS(background, positions, fireworkSounds)
  ACTIONS(Close)

 private:
  Routine PlayConfetti();
};
