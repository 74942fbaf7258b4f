#include "engine/audio/Audio.h"

#include <SDL_mixer.h>

#include "engine/values/Log.h"

static bool audioOn = false;
static std::function<bool(SoundKind)> muteRule;

void Audio::SetOn(bool on) {
  if (on == audioOn) return;
  if (!on) {
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
  } else if (Mix_QuerySpec(nullptr, nullptr, nullptr) == 0) {
    if (Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) != 0) {
      Log::Info("No sound: {}", Mix_GetError());
      return;
    }
    Mix_AllocateChannels(voicesAtOnce);
  }
  audioOn = on;
}

bool Audio::IsOn() { return audioOn; }

void Audio::SetMuteRule(std::function<bool(SoundKind)> isMuted) { muteRule = std::move(isMuted); }
bool Audio::IsMuted(SoundKind kind) { return muteRule && muteRule(kind); }
