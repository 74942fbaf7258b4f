// Brings a small picture to another size without speckles or blocks.
#pragma once

#include <vector>

#include "engine/values/Color.h"

struct Resampled {
  int width = 0, height = 0;
  std::vector<Color32> pixels;
};

// `left` and `top` move the result by a part of a pixel, to the right and down. Premultiplied pixels.
Resampled Resample(const std::vector<Color32>& pixels, int width, int height, float scale, float left, float top);
