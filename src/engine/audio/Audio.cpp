#include "engine/audio/Audio.h"

#include <SDL_mixer.h>
#include <fcntl.h>
#include <unistd.h>

#include "engine/scenes/DownloadState.h"
#include "engine/values/Log.h"

static bool audioOn = false, audioWanted = false;
static std::function<bool(SoundKind)> muteRule;

// Hides stderr, because the system's audio library prints eight lines if there is no sound card.
static bool OpenDeviceHidingStderr() {
  const int errors = dup(STDERR_FILENO), nowhere = open("/dev/null", O_WRONLY);
  if (errors >= 0) dup2(nowhere, STDERR_FILENO);
  const bool isOpen = Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) == 0;
  dup2(errors, STDERR_FILENO);
  close(errors);
  close(nowhere);
  return isOpen;
}

void Audio::SetOn(bool on) {
  audioWanted = on;
  if (on == audioOn) return;
  if (on && IsCoveredByPage()) return;  // OnDeviceConnected is called once the app is uncovered
  if (!on) {
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
  } else if (Mix_QuerySpec(nullptr, nullptr, nullptr) == 0) {
    if (!OpenDeviceHidingStderr()) {
      Log::Warning("No sound: {}", Mix_GetError());
      return;
    }
    Mix_AllocateChannels(maxVoices);
  }
  audioOn = on;
}

bool Audio::IsOn() { return audioOn; }

void Audio::OnDeviceConnected() {
  if (audioWanted) SetOn(true);
}

void Audio::SetMuteRule(std::function<bool(SoundKind)> isMuted) { muteRule = std::move(isMuted); }
bool Audio::IsMuted(SoundKind kind) { return muteRule && muteRule(kind); }
