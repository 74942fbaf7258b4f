#include "engine/drawing/graphics/SoftShadow.h"

#include <array>
#include <map>

#include "engine/drawing/pictures/Pixels.h"

namespace {

constexpr int shadowSide = 64;    // pixels of the corner's picture
constexpr int shadowRows = 96;    // strips into which the shape is cut
constexpr float shadowReach = 3;  // standard deviations: nothing is seen beyond

// Half of the shape, all measured in standard deviations. Larger shapes than the blur reaches look alike.
struct ShadowCorner {
  float halfWidth, halfHeight, radius;
  auto operator<=>(const ShadowCorner&) const = default;
};

// How much of a blurred point at `at` lies between two edges.
float ShadowShare(float at, float from, float to) {
  return 0.5f * (std::erf((at - from) * std::numbers::sqrt2_v<float> / 2) -
                 std::erf((at - to) * std::numbers::sqrt2_v<float> / 2));
}

// Half the width of the shape at this height above its middle.
float ShadowHalfWidth(const ShadowCorner& corner, float height) {
  float intoCorner = std::max(0.f, std::abs(height) - (corner.halfHeight - corner.radius));
  float rest = corner.radius * corner.radius - intoCorner * intoCorner;
  return corner.halfWidth - corner.radius + std::sqrt(std::max(0.f, rest));
}

// The bottom left quarter of the shadow, with its soft border.
Picture DrawShadowCorner(const ShadowCorner& corner) {
  auto place = [](int i, float half) { return -half - shadowReach + (half + shadowReach) * i / (shadowSide - 1); };
  float strip = 2 * corner.halfHeight / shadowRows;
  std::vector<float> across(shadowSide * shadowRows);
  for (int row = 0; row < shadowRows; row++) {
    float half = ShadowHalfWidth(corner, -corner.halfHeight + (row + 0.5f) * strip);
    for (int x = 0; x < shadowSide; x++)
      across[row * shadowSide + x] = ShadowShare(place(x, corner.halfWidth), -half, half);
  }
  std::vector<Color32> rows(shadowSide * shadowSide);
  for (int y = 0; y < shadowSide; y++) {
    std::array<float, shadowSide> sum = {};
    for (int row = 0; row < shadowRows; row++) {
      float from = -corner.halfHeight + row * strip;
      float share = ShadowShare(place(y, corner.halfHeight), from, from + strip);
      if (share < 1e-5f) continue;
      for (int x = 0; x < shadowSide; x++) sum[x] += share * across[row * shadowSide + x];
    }
    for (int x = 0; x < shadowSide; x++) rows[(shadowSide - 1 - y) * shadowSide + x] = Color(1, 1, 1, sum[x]);
  }
  auto pixels = std::make_shared<Pixels>(shadowSide, shadowSide, std::move(rows));
  pixels->keepsSize = true;
  return {"shadow", pixels};
}

Picture ShadowCornerPicture(ShadowCorner corner) {
  static std::map<ShadowCorner, Picture> made;
  // Close sizes share a picture; the difference can't be seen.
  for (float* value : {&corner.halfWidth, &corner.halfHeight, &corner.radius}) *value = std::round(*value * 16) / 16;
  corner.radius = std::min({corner.radius, corner.halfWidth, corner.halfHeight});
  if (made.size() > 200) made.clear();
  auto [entry, isNew] = made.try_emplace(corner);
  if (isNew) entry->second = DrawShadowCorner(corner);
  return entry->second;
}

}  // namespace

void MakeSoftShadow(const RoundBox& wanted, float softness, Mesh& mesh, Picture& picture) {
  RoundBox box = wanted.Fitted();
  Rect r = box.rect;
  float deviation = std::max(softness / 2, 0.01f), border = shadowReach * deviation;
  float radius = *std::max_element(box.radii.begin(), box.radii.end());
  float halfWidth = std::min(r.width / 2, radius + border), halfHeight = std::min(r.height / 2, radius + border);
  picture = ShadowCornerPicture({halfWidth / deviation, halfHeight / deviation, radius / deviation});

  mesh.Clear();
  mesh.smooth = false;
  constexpr float outer = 0.5f / shadowSide, inner = 1 - outer;  // middles of the first and last pixel
  float x[4] = {r.x - border, r.x + halfWidth, r.Right() - halfWidth, r.Right() + border};
  float y[4] = {r.y - border, r.y + halfHeight, r.Top() - halfHeight, r.Top() + border};
  float uv[4] = {outer, inner, inner, outer};
  for (int row = 0; row < 4; row++)
    for (int column = 0; column < 4; column++) mesh.AddVertex({x[column], y[row]}, {}, {uv[column], uv[row]});
  for (uint32_t row = 0; row < 3; row++) {
    for (uint32_t column = 0; column < 3; column++) {
      uint32_t first = row * 4 + column;
      mesh.AddTriangle(first, first + 1, first + 5);
      mesh.AddTriangle(first, first + 5, first + 4);
    }
  }
}
