#include "state/AudioManager.h"

#include "state/document/CurrentStateManager.h"

COMPONENT(AudioManager)

static void ApplySwitch(const std::vector<Ref<AudioSource>>& sources, const std::string& mute) {
  const bool isMuted = CurrentStateManager::GetJsonProperty(mute, "versioned", false);
  for (const Ref<AudioSource>& source : sources)
    if (source) source->SetVolume(isMuted ? 0 : 1);
}

void AudioManager::Start() {
  ApplySwitch(musicAudioSources, "muteMusic");
  ApplySwitch(soundAudioSources, "muteSounds");
}
