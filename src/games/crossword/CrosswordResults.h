// The end of a crossword: fireworks, and then the stars fall onto the weekly gauge.
#pragma once

#include <vector>

#include "engine/animation/Emitter.h"
#include "engine/audio/AudioSource.h"
#include "rewards/TargetGauge.h"

class CrosswordResults : public Component {
 public:
  std::vector<Ref<AudioSource>> fireworkSounds;
  std::vector<Ref<Emitter>> fireworks;
  std::vector<Ref<SceneObject>> possiblePositions;
  Ref<SceneObject> overlay;
  Ref<TargetGauge> targetGauge;
  Ref<Text> resultsText;

  int starsEarned = 0;  // already paid

  void UpdateDisplay();
  void StartFireworks();
  void OverlayOnClick();

  FIELDS(fireworkSounds, fireworks, possiblePositions, overlay, targetGauge, resultsText)
  ACTIONS(OverlayOnClick)

 private:
  std::vector<Ref<AudioSource>> sounds;  // not used yet
  std::vector<Ref<SceneObject>> positions;
  Routine firing;

  Routine Fire();
  Task<void> ShowTargetGauge();
};
