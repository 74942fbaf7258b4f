#include "engine/scenes/Arrival.h"

#include "engine/assets/Catalogue.h"
#include "engine/browser/Page.h"

float ArrivedShare(const std::string& layout) {
  const std::filesystem::path file = Assets::FileOf(Assets::Kind::Scene, layout);
  return FileArrived(file.lexically_normal().c_str());
}
