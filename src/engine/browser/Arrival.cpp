#include "engine/scenes/Arrival.h"

#include "engine/assets/Catalogue.h"
#include "engine/browser/Page.h"

static std::string PathOf(Assets::Kind kind, const std::string& key) {
  return Assets::FileOf(kind, key).lexically_normal().string();
}

float ArrivedShare(const std::string& layout) { return FileArrived(PathOf(Assets::Kind::Scene, layout).c_str()); }

static Arrival ArrivalOf(Assets::Kind kind, const std::string& key) {
  return Arrival(LaterArrived(PathOf(kind, key).c_str()));
}
Arrival ArrivalOfSound(const std::string& key) { return ArrivalOf(Assets::Kind::Sound, key); }
Arrival ArrivalOfTexts(const std::string& key) { return ArrivalOf(Assets::Kind::Text, key); }

bool IsCoveredByPage() { return PageCoversApp(); }
