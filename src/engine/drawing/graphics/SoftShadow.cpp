#include "engine/drawing/graphics/SoftShadow.h"

#include <array>
#include <map>

#include "engine/drawing/pictures/Pixels.h"

namespace {

constexpr int shadowSide = 64;    // width and height of the corner's picture, in pixels
constexpr int shadowRows = 96;    // number of strips that the shape is cut into
constexpr float shadowReach = 3;  // in standard deviations; nothing is visible beyond this

// Half the shape's size, in standard deviations. It is clamped, because the blur looks the same on all larger shapes.
struct ShadowCorner {
  float halfWidth, halfHeight, radius;
  auto operator<=>(const ShadowCorner&) const = default;
};

// Returns how much of a blurred point at `at` falls between two edges, from 0 to 1.
float ShadowShare(float at, float from, float to) {
  return 0.5f * (std::erf((at - from) * std::numbers::sqrt2_v<float> / 2) -
                 std::erf((at - to) * std::numbers::sqrt2_v<float> / 2));
}

// Returns half the width of the shape at this height above its middle.
float ShadowHalfWidth(const ShadowCorner& corner, float height) {
  float intoCorner = std::max(0.f, std::abs(height) - (corner.halfHeight - corner.radius));
  float rest = corner.radius * corner.radius - intoCorner * intoCorner;
  return corner.halfWidth - corner.radius + std::sqrt(std::max(0.f, rest));
}

// Draws the bottom left quarter of the shadow, with its soft border.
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
  pixels->neverDownscaled = true;
  return {"shadow", pixels};
}

Picture ShadowCornerPicture(ShadowCorner corner) {
  static std::map<ShadowCorner, Picture> made;
  // Similar sizes share a picture, because the difference isn't visible.
  for (float* value : {&corner.halfWidth, &corner.halfHeight, &corner.radius}) *value = std::round(*value * 16) / 16;
  corner.radius = std::min({corner.radius, corner.halfWidth, corner.halfHeight});
  if (made.size() > 200) made.clear();
  auto [entry, isNew] = made.try_emplace(corner);
  if (isNew) entry->second = DrawShadowCorner(corner);
  return entry->second;
}

// One axis of the shadow: the corner's picture, then the inner part, then the corner's picture mirrored.
struct ShadowSpan {
  float from, innerFrom, innerTo, to;

  float InPicture(float at) const {
    constexpr float outer = 0.5f / shadowSide;  // the middle of the first pixel
    return Lerp(outer, 1 - outer, std::min(std::min(at - from, to - at) / (innerFrom - from), 1.f));
  }
};

}  // namespace

void MakeSoftShadow(const RoundedRect& wanted, float softness, std::optional<Vec2> coverOffset, Mesh& mesh,
                    Picture& picture) {
  RoundedRect box = wanted.WithFittedRadii();
  Rect r = box.rect;
  float deviation = std::max(softness / 2, 0.01f), border = shadowReach * deviation;
  float radius = *std::max_element(box.radii.begin(), box.radii.end());
  float halfWidth = std::min(r.width / 2, radius + border), halfHeight = std::min(r.height / 2, radius + border);
  picture = ShadowCornerPicture({halfWidth / deviation, halfHeight / deviation, radius / deviation});

  mesh.Clear();
  mesh.smooth = false;
  // Between the corners, leave out what the covering shape hides, except for a small margin along its edges.
  constexpr float margin = 4;
  const bool isLarge = r.width > 2 * halfWidth && r.height > 2 * halfHeight;
  const bool isCovered =
      coverOffset && isLarge && std::max(std::abs(coverOffset->x), std::abs(coverOffset->y)) + margin <= border;
  const Vec2 shift = coverOffset.value_or(Vec2());
  const ShadowSpan across{r.x - border, r.x + halfWidth, r.Right() - halfWidth, r.Right() + border};
  const ShadowSpan up{r.y - border, r.y + halfHeight, r.Top() - halfHeight, r.Top() + border};
  auto add = [&](float left, float bottom, float right, float top) {
    if (left >= right || bottom >= top) return;
    const uint32_t first = uint32_t(mesh.vertices.size());
    for (Vec2 at : {Vec2(left, bottom), Vec2(right, bottom), Vec2(right, top), Vec2(left, top)})
      mesh.AddVertex(at, {}, {across.InPicture(at.x), up.InPicture(at.y)});
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
  };
  for (auto [left, right] : {std::pair(across.from, across.innerFrom), {across.innerTo, across.to}})
    for (auto [bottom, top] : {std::pair(up.from, up.innerFrom), {up.innerTo, up.to}}) add(left, bottom, right, top);
  if (!isCovered) add(across.innerFrom, up.innerFrom, across.innerTo, up.innerTo);
  const Vec2 reach = r.Size() / 2 - Vec2(margin, margin), middle = r.Centre() + shift;
  const Vec2 coverFrom = isCovered ? middle - reach : r.Centre(), coverTo = isCovered ? middle + reach : r.Centre();
  add(across.innerFrom, up.from, across.innerTo, std::min(up.innerFrom, coverFrom.y));
  add(across.innerFrom, std::max(up.innerTo, coverTo.y), across.innerTo, up.to);
  add(across.from, up.innerFrom, std::min(across.innerFrom, coverFrom.x), up.innerTo);
  add(std::max(across.innerTo, coverTo.x), up.innerFrom, across.to, up.innerTo);
}
