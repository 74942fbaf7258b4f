// Large pale signs that breathe behind the path. In a season, every second one is the season's.
#pragma once

#include <vector>

#include "engine/drawing/graphics/Image.h"

class ZoneBackground : public Component {
 public:
  std::vector<Ref<Image>> seasonSigns;  // hidden, each beside the sign that it can replace

  void Start() override;
  FIELDS(seasonSigns)
};
