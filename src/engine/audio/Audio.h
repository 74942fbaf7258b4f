// The device's sound.
#pragma once

#include <functional>

enum class SoundKind { Effect, Music, Speech };

namespace Audio {

// Off until the app switches it on: tests and tools make no noise. Sources behave the same either way, and
// also without a sound card.
void SetOn(bool on);
bool IsOn();  // and there is a sound card
// Headphones or loudspeakers were plugged in: a device that had no sound so far begins to have some.
void DeviceAppeared();

// Sounds of a muted kind run as ever, unheard. The rule is asked in every frame in which one plays.
void SetMuteRule(std::function<bool(SoundKind)> isMuted);
bool IsMuted(SoundKind kind);

constexpr int voicesAtOnce = 32;  // heard at the same time

}  // namespace Audio
