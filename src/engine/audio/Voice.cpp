#include "engine/audio/Voice.h"

#include <cmath>

#include "engine/values/Clock.h"

Voice::Voice(const Clip& clip, float volume, bool loop)
    : clip(clip), volume(volume), loop(loop), loopEndTime(Clock::Now() + clip.Length()) {
  StartPlayback();
}

void Voice::StartPlayback() {
  playback = nullptr;  // free the old one's channel first
  playback = Playback::Start(clip.Shared(), volume, loop);
  playbackLoops = loop;
}

double Voice::Now() const { return pausedAt.value_or(Clock::Now()); }

// Allows for rounding errors, because the sum of the frame lengths can be slightly too small.
bool Voice::IsOver() const { return !loop && Now() >= loopEndTime - 1e-6; }
bool Voice::HasDeviceFinished() const { return !loop && Now() > loopEndTime + 0.5; }

void Voice::Pause() {
  if (!IsPlaying()) return;
  pausedAt = Clock::Now();
  if (playback) playback->SetPaused(true);
}

void Voice::Resume() {
  if (!IsPaused()) return;
  loopEndTime += Clock::Now() - *pausedAt;
  pausedAt.reset();
  if (playback) playback->SetPaused(false);
}

void Voice::SetDevicePaused(bool on) {
  if (playback && !IsPaused()) playback->SetPaused(on);
}

void Voice::SetVolume(float value) {
  if (volume == value) return;
  volume = value;
  if (playback) playback->SetVolume(volume);
}

void Voice::SetLoop(bool on) {
  Update();                  // starts the next round first, if it's due
  if (!IsOver()) loop = on;  // a sound that has ended doesn't start again
}

// After a long frame, several rounds may have ended.
void Voice::StartNextRound() {
  const double endedRounds = std::floor((Now() - loopEndTime) / clip.Length()) + 1;
  loopEndTime += endedRounds * clip.Length();
  if (!playbackLoops) StartPlayback();
}

// If looping was switched on or off while the sound played, restarts or stops it at the end of the round, because the
// device can't change this halfway through.
void Voice::Update() {
  if (IsPaused() || Now() < loopEndTime) return;
  if (loop) StartNextRound();
  else if (playbackLoops) playback = nullptr;
}
