// The tint over the whole screen that makes reading easier for some children. A grown-up chooses it in the settings.
#pragma once

#include "engine/drawing/graphics/Image.h"

class ColouredOverlay : public Component {
 public:
  static Ref<ColouredOverlay> Instance;

  Ref<Image> image;

  void UpdateColor();  // as the child has it; none while nobody is signed in
  void ResetColor();

  void Awake() override;

  FIELDS(image)
};
