#include "engine/audio/Voice.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundData.h"
#include "engine/values/Clock.h"

namespace {

std::array<uint64_t, Audio::voicesAtOnce> channelVoices;  // whose sound each channel plays or played last
uint64_t lastVoice = 0;

int DeviceVolume(float volume) { return int(std::lround(std::clamp(volume, 0.f, 1.f) * MIX_MAX_VOLUME)); }

}  // namespace

Voice::Voice(const Clip& clip, float volume, bool loop) : data(clip.Shared()) {
  end = loop ? std::numeric_limits<double>::infinity() : Clock::Now() + clip.Length();
  Mix_Chunk* chunk = data && Audio::IsOn() ? data->Ready() : nullptr;
  if (!chunk) return;
  channel = Mix_GroupAvailable(-1);
  if (channel < 0) return;
  number = channelVoices[channel] = ++lastVoice;
  Mix_Volume(channel, DeviceVolume(volume));
  Mix_PlayChannel(channel, chunk, loop ? -1 : 0);
}

Voice::~Voice() {
  if (OwnsChannel()) Mix_HaltChannel(channel);
}

bool Voice::OwnsChannel() const { return channel >= 0 && channelVoices[channel] == number; }

// Frame lengths add up to a little less than they should.
bool Voice::IsOver() const { return Clock::Now() >= end - 1e-6; }
bool Voice::HasFadedAway() const { return Clock::Now() > end + 0.5; }

void Voice::SetVolume(float volume) {
  if (OwnsChannel()) Mix_Volume(channel, DeviceVolume(volume));
}
