// The device's audio output.
#pragma once

#include <functional>

enum class SoundKind { Effect, Music, Speech };

namespace Audio {

// Switches the sound on or off. It is off at first, so that tests and tools are silent. Without sound, audio sources
// behave the same, but can't be heard.
void SetOn(bool on);
bool IsOn();  // also false if there is no sound card
// Call this when a sound device may have become available, such as headphones. If the app has switched the sound on,
// but there was no device yet, this tries again.
void OnDeviceConnected();

// Sets a function that decides which kinds of sound are muted. It is called every frame while a sound plays. Muted
// sounds keep playing, but can't be heard.
void SetMuteRule(std::function<bool(SoundKind)> isMuted);
bool IsMuted(SoundKind kind);

constexpr int maxVoices = 32;  // the most sounds that can be heard at the same time, not counting one long sound

}  // namespace Audio
