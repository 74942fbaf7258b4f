#include "state/AudioManager.h"

#include "state/document/CurrentStateManager.h"

COMPONENT(AudioManager)

void AudioManager::FollowSoundSettings() {
  Audio::SetMuteRule([](SoundKind kind) {
    if (kind == SoundKind::Speech) return false;
    const char* setting = kind == SoundKind::Music ? "muteMusic" : "muteSounds";
    return CurrentStateManager::GetJsonProperty(setting, productSection, false);
  });
}

void AudioManager::Awake() {
  for (const Ref<AudioSource>& source : musicAudioSources) source->kind = SoundKind::Music;
  for (const Ref<AudioSource>& source : soundAudioSources) source->kind = SoundKind::Effect;
}
