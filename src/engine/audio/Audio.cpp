#include "engine/audio/Audio.h"

#include <SDL_mixer.h>

#include "engine/values/Log.h"

static bool audioOn = false;

void Audio::SetOn(bool on) {
  if (on == audioOn) return;
  if (!on) {
    Mix_HaltChannel(-1);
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
