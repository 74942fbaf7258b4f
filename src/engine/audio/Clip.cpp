#include "engine/audio/Clip.h"

#include "engine/audio/SoundData.h"
#include "engine/audio/SoundLength.h"

double Clip::Length() const { return data ? data->Length() : 0; }

Clip Clip::FromBytes(std::string name, std::string bytes) {
  Clip clip;
  clip.name = std::move(name);
  const double length = SoundLength(bytes);
  const bool isSound = length > 0;
  if (isSound) clip.data = std::make_shared<SoundData>(std::move(bytes), length);
  return clip;
}

static std::function<Clip(const std::string&)> findClip;

void SetClipSource(std::function<Clip(const std::string&)> find) { findClip = std::move(find); }

void ParseFieldValue(std::string_view text, Clip& clip) {
  clip = findClip && !text.empty() ? findClip(std::string(text)) : Clip();
}
