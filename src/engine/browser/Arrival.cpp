#include "engine/scenes/Arrival.h"

#include "engine/assets/Catalogue.h"
#include "engine/browser/Page.h"

static std::string PathOf(Assets::Kind kind, const std::string& key) {
  return Assets::FileOf(kind, key).lexically_normal().string();
}

float ArrivedShare(const std::string& layout) { return FileArrived(PathOf(Assets::Kind::Scene, layout).c_str()); }

SoundArrival ArrivalOfSound(const std::string& key) {
  return SoundArrival(SoundArrived(PathOf(Assets::Kind::Sound, key).c_str()));
}

bool IsCoveredByPage() { return PageCoversApp(); }
