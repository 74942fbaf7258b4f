// Mutes all music or all sounds, in every scene, as soon as the child turns them off. Speech can't be turned off. You
// only need the component itself to mark many audio sources as music or sounds in one go:
//
//   <object component="AudioManager" musicAudioSources="music" soundAudioSources="effects/*"/>
#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"

class AudioManager : public Component {
 public:
  std::vector<Ref<AudioSource>> musicAudioSources, soundAudioSources;

  static void FollowSoundSettings();  // call this once, when the app starts

  void Awake() override;
  FIELDS(musicAudioSources, soundAudioSources)
};
