// The child's switches for music and sounds. They mute every source by its kind, in every scene and at once; speech
// has no switch. The component is only needed to give many sources their kind in one go:
//
//   <object component="AudioManager" musicAudioSources="music" soundAudioSources="effects/*"/>
#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"

class AudioManager : public Component {
 public:
  std::vector<Ref<AudioSource>> musicAudioSources, soundAudioSources;

  static void FollowSwitches();  // from now on

  void Awake() override;
  FIELDS(musicAudioSources, soundAudioSources)
};
