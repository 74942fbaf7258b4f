#include "engine/audio/AudioSource.h"

#include <algorithm>

#include "engine/audio/Voice.h"

COMPONENT(AudioSource)

std::vector<Voice*> AudioSource::Voices() const {
  std::vector<Voice*> all;
  if (*main) all.push_back(main->get());
  for (const auto& voice : *others) all.push_back(voice.get());
  return all;
}

void AudioSource::Play() {
  *main = nullptr;  // frees the device's channel before the clip starts again
  if (clip && IsEnabled() && object->IsActive()) *main = std::make_shared<Voice>(clip, EffectiveVolume(), loop);
}

void AudioSource::PlayOneShot(const Clip& other) {
  if (other && IsEnabled() && object->IsActive())
    others->push_back(std::make_shared<Voice>(other, EffectiveVolume(), /*loop=*/false));
}

void AudioSource::Stop() {
  *main = nullptr;
  others->clear();
}

void AudioSource::Pause() { std::ranges::for_each(Voices(), &Voice::Pause); }
void AudioSource::Resume() { std::ranges::for_each(Voices(), &Voice::Resume); }

bool AudioSource::IsPlaying() const { return std::ranges::any_of(Voices(), &Voice::IsPlaying); }
bool AudioSource::IsPaused() const { return std::ranges::any_of(Voices(), &Voice::IsPaused); }

UntilWait AudioSource::Finished() {
  return Until([source = Ref(this)] { return !source || (!source->IsPlaying() && !source->IsPaused()); });
}

void AudioSource::SetVolume(float value) {
  volume = value;
  for (Voice* voice : Voices()) voice->SetVolume(EffectiveVolume());
}

void AudioSource::SetLoop(bool on) {
  loop = on;
  if (*main) (*main)->SetLoop(on);
}

void AudioSource::OnPauseChanged(bool paused) {
  for (Voice* voice : Voices()) voice->SetDevicePaused(paused);
}

void AudioSource::Update() {
  const bool hasMainFinished = *main && (*main)->HasDeviceFinished();
  if (hasMainFinished) *main = nullptr;
  std::erase_if(*others, [](const auto& voice) { return voice->HasDeviceFinished(); });
  for (Voice* voice : Voices()) {
    voice->SetVolume(EffectiveVolume());
    voice->Update();
  }
}
