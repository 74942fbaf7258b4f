#include "engine/audio/AudioSource.h"

#include <algorithm>

#include "engine/audio/Voice.h"

COMPONENT(AudioSource)

void AudioSource::Play() {
  *main = nullptr;
  if (clip && IsEnabled() && object->IsActive()) *main = std::make_shared<Voice>(clip, volume, loop);
}

void AudioSource::PlayOnce(const Clip& other) {
  std::erase_if(*others, [](auto& voice) { return voice->HasFadedAway(); });
  if (other && IsEnabled() && object->IsActive()) others->push_back(std::make_shared<Voice>(other, volume, false));
}

void AudioSource::Stop() {
  *main = nullptr;
  others->clear();
}

bool AudioSource::IsPlaying() const {
  return (*main && !(*main)->IsOver()) || std::ranges::any_of(*others, [](auto& voice) { return !voice->IsOver(); });
}

UntilWait AudioSource::Finished() {
  return Until([source = Ref(this)] { return !source || !source->IsPlaying(); });
}

void AudioSource::SetVolume(float value) {
  volume = value;
  if (*main) (*main)->SetVolume(volume);
  for (auto& voice : *others) voice->SetVolume(volume);
}
