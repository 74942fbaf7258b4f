#include "engine/audio/Audio.h"

#include <SDL_mixer.h>
#include <fcntl.h>
#include <unistd.h>

#include "engine/scenes/DownloadState.h"
#include "engine/values/Log.h"

static bool audioWanted = false;  // as last set by the app
static bool audioOn = false;      // the device is open, too
static std::function<bool(SoundKind)> muteRule;

// Hides stderr, because the system's audio library prints eight lines if there is no sound card.
static bool OpenDeviceHidingStderr() {
  const int savedStderr = dup(STDERR_FILENO);
  const int nowhere = open("/dev/null", O_WRONLY);
  if (savedStderr >= 0) dup2(nowhere, STDERR_FILENO);
  const bool isOpen = Mix_OpenAudio(/*frequency=*/44100, AUDIO_S16SYS, /*channels=*/2, /*samplesPerBuffer=*/1024) == 0;
  dup2(savedStderr, STDERR_FILENO);
  close(savedStderr);
  close(nowhere);
  return isOpen;
}

// Opens the device if necessary. Returns false if there is none.
static bool EnsureDeviceIsOpen() {
  const bool isOpen = Mix_QuerySpec(nullptr, nullptr, nullptr) != 0;
  if (isOpen) return true;

  const bool hasOpened = OpenDeviceHidingStderr();
  if (hasOpened) Mix_AllocateChannels(Audio::maxVoices);
  else Log::Warning("No sound: {}", Mix_GetError());
  return hasOpened;
}

static void StopAllSounds() {
  constexpr int allChannels = -1;
  Mix_HaltChannel(allChannels);
  Mix_HaltMusic();
}

void Audio::SetOn(bool on) {
  audioWanted = on;
  if (on == audioOn) return;
  if (!on) {
    StopAllSounds();
    audioOn = false;
    return;
  }
  if (IsCoveredByPage()) return;  // OnDeviceConnected is called once the app is uncovered
  audioOn = EnsureDeviceIsOpen();
}

bool Audio::IsOn() { return audioOn; }

void Audio::OnDeviceConnected() {
  if (audioWanted) SetOn(true);
}

void Audio::SetMuteRule(std::function<bool(SoundKind)> isMuted) { muteRule = std::move(isMuted); }
bool Audio::IsMuted(SoundKind kind) { return muteRule && muteRule(kind); }
