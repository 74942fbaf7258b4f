#include "engine/audio/Voice.h"

#include <cmath>
#include <utility>

#include "engine/values/Clock.h"

Voice::Voice(const Clip& clip, float volume, bool loop)
    : clip(clip), volume(volume), loop(loop), roundEnds(Clock::Now() + clip.Length()) {
  StartPlayback();
}

void Voice::StartPlayback() {
  playback = nullptr;  // first, so that its place on the device is free
  playback = Playback::Start(clip.Shared(), volume, loop);
  playbackLoops = loop;
}

double Voice::Now() const { return pausedAt.value_or(Clock::Now()); }

// Frame lengths add up to a little less than they should.
bool Voice::IsOver() const { return !loop && Now() >= roundEnds - 1e-6; }
bool Voice::HasFadedAway() const { return !loop && Now() > roundEnds + 0.5; }

void Voice::Pause() {
  if (!IsPlaying()) return;
  pausedAt = Clock::Now();
  if (playback) playback->SetPaused(true);
}

void Voice::Resume() {
  if (!IsPaused()) return;
  roundEnds += Clock::Now() - *pausedAt;
  pausedAt.reset();
  if (playback) playback->SetPaused(false);
}

void Voice::HoldDevice(bool on) {
  if (playback && !IsPaused()) playback->SetPaused(on);
}

void Voice::SetVolume(float value) {
  if (std::exchange(volume, value) != value && playback) playback->SetVolume(volume);
}

void Voice::SetLoop(bool on) {
  Update();
  if (!IsOver()) loop = on;
}

// The device cannot be told to loop, or not to, once it plays: it is put right when the round ends.
void Voice::Update() {
  if (IsPaused() || Now() < roundEnds) return;
  if (loop) {
    roundEnds += (std::floor((Now() - roundEnds) / clip.Length()) + 1) * clip.Length();
    if (!playbackLoops) StartPlayback();
  } else if (playbackLoops) {
    playback = nullptr;
  }
}
