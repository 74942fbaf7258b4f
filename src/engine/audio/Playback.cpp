#include "engine/audio/Playback.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundData.h"

namespace {

constexpr double minStreamedSeconds = 15;

// The last playback to use each channel, and the last to use the device's only stream. Once a sound has ended, the
// device gives its channel to another sound, which the old playback mustn't touch.
std::array<const Playback*, Audio::maxVoices> channelOwners;
const Playback* streamOwner = nullptr;

int DeviceVolume(float volume) { return int(std::lround(std::clamp(volume, 0.f, 1.f) * MIX_MAX_VOLUME)); }

class ChannelPlayback final : public Playback {
 public:
  ChannelPlayback(std::shared_ptr<SoundData> sound, int channel, float volume, bool loop)
      : data(std::move(sound)), channel(channel) {
    channelOwners[channel] = this;
    SetVolume(volume);
    Mix_PlayChannel(channel, data->DecodeOnce(), loop ? -1 : 0);
  }
  ~ChannelPlayback() override {
    if (IsOwner()) Mix_HaltChannel(channel);
  }
  void SetVolume(float volume) override {
    if (IsOwner()) Mix_Volume(channel, DeviceVolume(volume));
  }
  void SetPaused(bool paused) override {
    if (!IsOwner()) return;
    if (paused) Mix_Pause(channel);
    else Mix_Resume(channel);
  }

 private:
  bool IsOwner() const { return channelOwners[channel] == this; }
  std::shared_ptr<SoundData> data;
  int channel;
};

class StreamPlayback final : public Playback {
 public:
  StreamPlayback(std::shared_ptr<SoundData> sound, Mix_Music* stream, float volume, bool loop)
      : data(std::move(sound)), stream(stream) {
    streamOwner = this;
    SetVolume(volume);
    Mix_PlayMusic(stream, loop ? -1 : 1);
  }
  ~StreamPlayback() override { Mix_FreeMusic(stream); }  // also stops it
  void SetVolume(float volume) override {
    if (streamOwner == this) Mix_VolumeMusic(DeviceVolume(volume));
  }
  void SetPaused(bool paused) override {
    if (streamOwner != this) return;
    if (paused) Mix_PauseMusic();
    else Mix_ResumeMusic();
  }

 private:
  std::shared_ptr<SoundData> data;  // the stream reads from it
  Mix_Music* stream;
};

}  // namespace

// Only one long sound can be streamed at a time. A second one is decoded completely before it plays.
std::unique_ptr<Playback> Playback::Start(const std::shared_ptr<SoundData>& data, float volume, bool loop) {
  if (!data || !Audio::IsOn()) return nullptr;

  const bool canBeStreamed = data->Length() >= minStreamedSeconds && !Mix_PlayingMusic();
  Mix_Music* stream = canBeStreamed ? data->OpenStream() : nullptr;
  if (stream) return std::make_unique<StreamPlayback>(data, stream, volume, loop);

  constexpr int anyGroup = -1;
  const int freeChannel = Mix_GroupAvailable(anyGroup);
  if (freeChannel < 0) return nullptr;
  const bool canBePlayed = data->DecodeOnce() != nullptr;
  if (!canBePlayed) return nullptr;
  return std::make_unique<ChannelPlayback>(data, freeChannel, volume, loop);
}
