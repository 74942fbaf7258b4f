#include "engine/animation/PictureSequence.h"

#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"

COMPONENT(PictureSequence)

void PictureSequence::Play(const std::string& name) {
  auto clip = std::ranges::find(clips, name, &PictureClip::name);
  if (clip == clips.end()) return Log::Error("{} has no clip called {}", object->Path(), name);
  if (IsActiveAndEnabled()) Begin(size_t(clip - clips.begin()));
}

void PictureSequence::OnDisable() {
  playing.Stop();
  current = 0;
}

void PictureSequence::Begin(size_t index) {
  playing.Stop();
  current = index;
  const bool hasPictures = index < clips.size() && !clips[index].pictures.empty();
  if (hasPictures) playing = Run(clips[index]);
}

// Measures time from the start, so that slow frames don't make the clip longer.
Routine PictureSequence::Run(PictureClip clip) {
  const Ref<Image> image = object->Get<Image>();
  const size_t count = clip.pictures.size();
  const double start = Clock::Now();
  const double secondsPerPicture = std::max(clip.length / double(count), 0.001);

  size_t index = 0;
  while (clip.loops || index < count) {
    image->SetPicture(clip.pictures[index % count]);
    const double end = start + double(index + 1) * secondsPerPicture;
    co_await Seconds(end - Clock::Now());
    constexpr double tolerance = 1e-3;  // otherwise, a rounding error could show the same picture again
    index = size_t((Clock::Now() - start) / secondsPerPicture + tolerance);
  }
  image->SetPicture(clip.pictures.back());  // a slow frame may have skipped it
}
