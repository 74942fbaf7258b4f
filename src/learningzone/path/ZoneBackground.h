// Large pale symbols behind the path. During a season, every other one is replaced by the season's picture.
#pragma once

#include <vector>

#include "engine/drawing/graphics/Image.h"

class ZoneBackground : public Component {
 public:
  std::vector<Ref<Image>> seasonSigns;  // hidden; each is a sibling of the symbol that it can replace

  void Start() override;
  FIELDS(seasonSigns)
};
