// Gives the shape on its object the roundest corners that fit, even if its size changes.
#pragma once

#include "engine/drawing/graphics/UIRoundedRect.h"

class FullyRoundedRect : public Component {
 public:
  void Start() override;
};
