// Scales a small picture smoothly, without speckles or blocks.
#pragma once

#include <vector>

#include "engine/values/Color.h"

struct Resampled {
  int width = 0, height = 0;
  std::vector<Color32> pixels;
};

// `shiftRight` and `shiftDown` shift the result by a fraction of a pixel, to the right and down. The pixels are
// premultiplied.
Resampled Resample(const std::vector<Color32>& pixels, int width, int height, float scale, float shiftRight,
                   float shiftDown);
