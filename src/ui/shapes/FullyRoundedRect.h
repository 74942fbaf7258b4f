// Gives the shape on its object the roundest corners that fit, whatever its size becomes.
#pragma once

#include "engine/drawing/graphics/UIRoundedRect.h"

class FullyRoundedRect : public Component {
 public:
  void Start() override;
};
