// Applies the child's switches for music and sounds to the sources of a scene, once, when it starts.
//
//   <object component="AudioManager" musicAudioSources="music" soundAudioSources="effects/*"/>
#pragma once

#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"

class AudioManager : public Component {
 public:
  std::vector<Ref<AudioSource>> musicAudioSources, soundAudioSources;

  void Start() override;
  FIELDS(musicAudioSources, soundAudioSources)
};
