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
  if (index < clips.size() && !clips[index].pictures.empty()) playing = Run(clips[index]);
}

// Measures time from the start, so that slow frames don't make the clip longer.
Routine PictureSequence::Run(PictureClip clip) {
  Ref<Image> image = object->Get<Image>();
  size_t count = clip.pictures.size();
  double start = Clock::Now(), each = std::max(clip.length / double(count), 0.001);
  for (size_t step = 0; clip.loops || step < count; step = size_t((Clock::Now() - start) / each + 1e-3)) {
    image->SetPicture(clip.pictures[step % count]);
    co_await Seconds(start + double(step + 1) * each - Clock::Now());
  }
  image->SetPicture(clip.pictures.back());
}
