#include "engine/drawing/pictures/Resample.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

namespace {

using ResamplePixel = std::array<float, 4>;

// The source pixels that make up one target pixel, and their weights. Some may be outside the picture.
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

// Returns the source pixels for each target pixel along one axis.
std::vector<ResampleTap> ResampleTaps(int length, float scale, float offset) {
  std::vector<ResampleTap> taps(size_t(std::ceil(float(length) * scale + offset)));
  const float spread = std::max(1.f, 1 / scale);  // when shrinking, a target pixel covers several source pixels
  for (size_t i = 0; i < taps.size(); i++) {
    // Pixel 0 reaches from 0 to 1, so its centre is at 0.5.
    const float targetCentre = float(i) + 0.5f - offset;
    const float centre = targetCentre / scale - 0.5f;  // of the target pixel, as the index of a source pixel
    const int first = int(std::ceil(centre - 2 * spread));
    const int last = int(std::floor(centre + 2 * spread));
    float sum = 0;
    taps[i].first = first;
    for (int source = first; source <= last; source++) {
      const float weight = ResampleWeight((float(source) - centre) / spread);
      taps[i].weights.push_back(weight);
      sum += weight;
    }
    for (float& weight : taps[i].weights) weight /= sum;
  }
  return taps;
}

// Returns one target pixel. Outside the row, everything is transparent.
ResamplePixel WeightedSum(std::span<const ResamplePixel> row, const ResampleTap& tap) {
  ResamplePixel sum = {};
  for (size_t i = 0; i < tap.weights.size(); i++) {
    const int source = tap.first + int(i);
    if (source < 0 || source >= int(row.size())) continue;
    const ResamplePixel& pixel = row[size_t(source)];
    for (size_t channel = 0; channel < sum.size(); channel++) sum[channel] += pixel[channel] * tap.weights[i];
  }
  return sum;
}

// Scales the rows of a picture, and swaps rows and columns. A second call scales the columns and swaps them back.
std::vector<ResamplePixel> ResampleRows(const std::vector<ResamplePixel>& pixels, int width, int height,
                                        const std::vector<ResampleTap>& taps) {
  std::vector<ResamplePixel> result(taps.size() * size_t(height));
  for (size_t y = 0; y < size_t(height); y++) {
    const std::span<const ResamplePixel> row = std::span(pixels).subspan(y * size_t(width), size_t(width));
    for (size_t x = 0; x < taps.size(); x++) result[x * size_t(height) + y] = WeightedSum(row, taps[x]);
  }
  return result;
}

}  // namespace

Resampled Resample(const std::vector<Color32>& pixels, int width, int height, float scale, float shiftRight,
                   float shiftDown) {
  std::vector<ResamplePixel> working;
  working.reserve(pixels.size());
  for (Color32 pixel : pixels) working.push_back({float(pixel.r), float(pixel.g), float(pixel.b), float(pixel.a)});

  const std::vector<ResampleTap> across = ResampleTaps(width, scale, shiftRight);
  const std::vector<ResampleTap> down = ResampleTaps(height, scale, shiftDown);
  working = ResampleRows(working, width, height, across);
  working = ResampleRows(working, height, int(across.size()), down);

  Resampled result{int(across.size()), int(down.size()), {}};
  result.pixels.reserve(working.size());
  for (const auto& [red, green, blue, opacity] : working) {
    const float alpha = std::clamp(opacity, 0.f, 255.f);
    // Premultiplied colours can't be brighter than their opacity.
    auto rounded = [=](float value) { return uint8_t(std::clamp(value, 0.f, alpha) + 0.5f); };
    result.pixels.emplace_back(rounded(red), rounded(green), rounded(blue), rounded(alpha));
  }
  return result;
}
