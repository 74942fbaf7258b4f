#include "engine/text/Resample.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

using ResamplePixel = std::array<float, 4>;

// The source pixels that make up one target pixel, and their weights.
struct ResampleTap {
  int first;
  std::vector<float> weights;
};

// Returns the weight of a pixel at this distance, on a smooth curve (Catmull-Rom) that ends at a distance of 2.
// Distances are in source pixels, or in target pixels when shrinking.
float ResampleWeight(float distance) {
  float x = std::abs(distance);
  if (x < 1) return (1.5f * x - 2.5f) * x * x + 1;
  return x < 2 ? ((-0.5f * x + 2.5f) * x - 4) * x + 2 : 0;
}

std::vector<ResampleTap> ResampleTaps(int length, float scale, float offset) {
  std::vector<ResampleTap> taps(size_t(std::ceil(float(length) * scale + offset)));
  float spread = std::max(1.f, 1 / scale);
  for (size_t i = 0; i < taps.size(); i++) {
    float centre = (float(i) + 0.5f - offset) / scale - 0.5f;
    int first = int(std::ceil(centre - 2 * spread)), last = int(std::floor(centre + 2 * spread));
    float sum = 0;
    taps[i].first = first;
    for (int k = first; k <= last; k++) {
      taps[i].weights.push_back(ResampleWeight((float(k) - centre) / spread));
      sum += taps[i].weights.back();
    }
    for (float& weight : taps[i].weights) weight /= sum;
  }
  return taps;
}

// Scales the rows of a picture, and swaps rows and columns. A second call scales the columns and swaps them back.
std::vector<ResamplePixel> ResampleRows(const std::vector<ResamplePixel>& pixels, int width, int height,
                                        const std::vector<ResampleTap>& taps) {
  std::vector<ResamplePixel> result(taps.size() * size_t(height));
  for (int y = 0; y < height; y++) {
    for (size_t x = 0; x < taps.size(); x++) {
      ResamplePixel& sum = result[x * size_t(height) + size_t(y)];
      for (size_t k = 0; k < taps[x].weights.size(); k++) {
        int from = taps[x].first + int(k);
        if (from < 0 || from >= width) continue;  // transparent outside the picture
        const ResamplePixel& pixel = pixels[size_t(y) * size_t(width) + size_t(from)];
        for (int part = 0; part < 4; part++) sum[part] += pixel[part] * taps[x].weights[k];
      }
    }
  }
  return result;
}

}  // namespace

Resampled Resample(const std::vector<Color32>& pixels, int width, int height, float scale, float shiftRight,
                   float shiftDown) {
  std::vector<ResamplePixel> work;
  work.reserve(pixels.size());
  for (Color32 p : pixels) work.push_back({float(p.r), float(p.g), float(p.b), float(p.a)});

  std::vector<ResampleTap> across = ResampleTaps(width, scale, shiftRight),
                           down = ResampleTaps(height, scale, shiftDown);
  work = ResampleRows(work, width, height, across);
  work = ResampleRows(work, height, int(across.size()), down);

  Resampled result{int(across.size()), int(down.size()), {}};
  result.pixels.reserve(work.size());
  for (const ResamplePixel& p : work) {
    float alpha = std::clamp(p[3], 0.f, 255.f);
    auto part = [&](float value) { return uint8_t(std::clamp(value, 0.f, alpha) + 0.5f); };
    result.pixels.emplace_back(part(p[0]), part(p[1]), part(p[2]), part(alpha));
  }
  return result;
}
