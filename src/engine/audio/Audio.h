// The device's sound.
#pragma once

namespace Audio {

// Off until the app switches it on: tests and tools make no noise. Sources behave the same either way, and
// also without a sound card.
void SetOn(bool on);
bool IsOn();  // and there is a sound card

constexpr int voicesAtOnce = 32;  // heard at the same time

}  // namespace Audio
