// A tint over the whole screen, which makes reading easier for some children. An adult chooses it in the settings.
#pragma once

#include "engine/drawing/graphics/Image.h"

class ColouredOverlay : public Component {
 public:
  static Ref<ColouredOverlay> Instance;

  Ref<Image> image;

  void UpdateColor();  // shows the signed-in child's tint, if there is one
  void ResetColor();

  void Awake() override;

  FIELDS(image)
};
