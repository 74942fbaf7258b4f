// The device's audio output.
#pragma once

#include <functional>

enum class SoundKind { Effect, Music, Speech };

namespace Audio {

// Off until the app switches it on, so that tests and tools are silent. Audio sources behave the same while it is off,
// or if there is no sound card.
void SetOn(bool on);
bool IsOn();  // also false if there is no sound card
// Call this when a sound device may have become available, such as headphones. If the app wants sound but had no device
// so far, it starts now.
void DeviceAppeared();

// Muted sounds keep playing, but can't be heard. The rule is called every frame while a sound plays.
void SetMuteRule(std::function<bool(SoundKind)> isMuted);
bool IsMuted(SoundKind kind);

constexpr int voicesAtOnce = 32;  // the most sounds that can be heard at the same time

}  // namespace Audio
