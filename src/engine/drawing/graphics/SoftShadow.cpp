#include "engine/drawing/graphics/SoftShadow.h"

#include <array>
#include <map>

#include "engine/drawing/pictures/Pixels.h"

namespace {

constexpr int shadowSide = 64;    // width and height of the corner's picture, in pixels
constexpr int shadowStrips = 96;  // number of strips that the shape is cut into
constexpr float shadowReach = 3;  // in standard deviations; nothing is visible beyond this

// Half the shape's size, in standard deviations. It is clamped, because the blur looks the same on all larger shapes.
struct ShadowCorner {
  float halfWidth, halfHeight, radius;
  auto operator<=>(const ShadowCorner&) const = default;
};

// Returns how much of a blurred point at `position` falls between two edges, from 0 to 1.
float ShadowShare(float position, float from, float to) {
  return 0.5f * (std::erf((position - from) * std::numbers::sqrt2_v<float> / 2) -
                 std::erf((position - to) * std::numbers::sqrt2_v<float> / 2));
}

// Returns half the width of the shape at this height above its middle.
float ShadowHalfWidth(const ShadowCorner& corner, float height) {
  const float heightInCorner = std::max(0.f, std::abs(height) - (corner.halfHeight - corner.radius));
  const float squaredWidth = corner.radius * corner.radius - heightInCorner * heightInCorner;
  return corner.halfWidth - corner.radius + std::sqrt(std::max(0.f, squaredWidth));
}

// Returns a pixel's position relative to the shape's middle, which is at the last pixel.
float ShadowPosition(int pixel, float halfSize) {
  return -halfSize - shadowReach + (halfSize + shadowReach) * pixel / (shadowSide - 1);
}

using ShadowRow = std::array<float, shadowSide>;  // the opacity of each pixel

float StripHeight(const ShadowCorner& corner) { return 2 * corner.halfHeight / shadowStrips; }

// Cuts the shape into horizontal strips, from bottom to top, and blurs each of them to the left and right.
std::vector<ShadowRow> BlurredStrips(const ShadowCorner& corner) {
  const float stripHeight = StripHeight(corner);
  std::vector<ShadowRow> strips(shadowStrips);
  for (int strip = 0; strip < shadowStrips; strip++) {
    const float halfWidth = ShadowHalfWidth(corner, -corner.halfHeight + (strip + 0.5f) * stripHeight);
    for (int x = 0; x < shadowSide; x++) {
      strips[strip][x] = ShadowShare(ShadowPosition(x, corner.halfWidth), -halfWidth, halfWidth);
    }
  }
  return strips;
}

// Mixes the strips near the pixels at this height, counted from the bottom. That blurs them up and down.
ShadowRow MixStrips(const ShadowCorner& corner, const std::vector<ShadowRow>& strips, int y) {
  const float stripHeight = StripHeight(corner);
  ShadowRow opacities = {};
  for (int strip = 0; strip < shadowStrips; strip++) {
    const float stripBottom = -corner.halfHeight + strip * stripHeight;
    const float share = ShadowShare(ShadowPosition(y, corner.halfHeight), stripBottom, stripBottom + stripHeight);
    if (share < 1e-5f) continue;
    for (int x = 0; x < shadowSide; x++) opacities[x] += share * strips[strip][x];
  }
  return opacities;
}

// Draws the bottom left quarter of the shadow, with its soft border. Blurring it along one axis after the other gives
// the same result as blurring in all directions.
Picture DrawShadowCorner(const ShadowCorner& corner) {
  const std::vector<ShadowRow> strips = BlurredStrips(corner);
  std::vector<Color32> rows(shadowSide * shadowSide);
  for (int y = 0; y < shadowSide; y++) {
    const ShadowRow opacities = MixStrips(corner, strips, y);
    const int row = shadowSide - 1 - y;  // the top row comes first
    for (int x = 0; x < shadowSide; x++) rows[row * shadowSide + x] = Color(1, 1, 1, opacities[x]);
  }
  auto pixels = std::make_shared<Pixels>(shadowSide, shadowSide, std::move(rows));
  pixels->neverDownscaled = true;
  return {"shadow", pixels};
}

Picture ShadowCornerPicture(ShadowCorner corner) {
  constexpr size_t maxPictures = 200;
  static std::map<ShadowCorner, Picture> pictures;
  // Similar sizes share a picture, because the difference isn't visible.
  for (float* value : {&corner.halfWidth, &corner.halfHeight, &corner.radius}) *value = std::round(*value * 16) / 16;
  corner.radius = std::min({corner.radius, corner.halfWidth, corner.halfHeight});
  if (pictures.size() > maxPictures) pictures.clear();
  const auto [entry, isNew] = pictures.try_emplace(corner);
  if (isNew) entry->second = DrawShadowCorner(corner);
  return entry->second;
}

// One axis of the shadow: the corner's picture, then the inner part, then the corner's picture mirrored.
struct ShadowSpan {
  float from, innerFrom, innerTo, to;

  // Returns the position in the corner's picture. The inner part repeats the picture's last pixel.
  float InPicture(float position) const {
    constexpr float firstPixel = 0.5f / shadowSide;  // its middle
    const float distanceFromEdge = std::min(position - from, to - position);
    const float fraction = std::min(distanceFromEdge / (innerFrom - from), 1.f);
    return Lerp(firstPixel, 1 - firstPixel, fraction);
  }
};

// A rectangle in the middle of the shadow that isn't drawn.
struct ShadowHole {
  Vec2 from, to;
};

// The shadow's two axes divide it into nine parts: four corners, four sides and the inner part.
struct ShadowGrid {
  ShadowSpan across, up;

  // Adds the picture between two opposite corners. Does nothing if there's no room between them.
  void AddPart(Mesh& mesh, Vec2 from, Vec2 to) const {
    if (from.x >= to.x || from.y >= to.y) return;
    const uint32_t first = uint32_t(mesh.vertices.size());
    for (Vec2 corner : {from, Vec2(to.x, from.y), to, Vec2(from.x, to.y)}) {
      mesh.AddVertex(corner, {}, {across.InPicture(corner.x), up.InPicture(corner.y)});
    }
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
  }

  void AddCorners(Mesh& mesh) const {
    AddPart(mesh, {across.from, up.from}, {across.innerFrom, up.innerFrom});
    AddPart(mesh, {across.from, up.innerTo}, {across.innerFrom, up.to});
    AddPart(mesh, {across.innerTo, up.from}, {across.to, up.innerFrom});
    AddPart(mesh, {across.innerTo, up.innerTo}, {across.to, up.to});
  }

  void AddInnerPart(Mesh& mesh) const { AddPart(mesh, {across.innerFrom, up.innerFrom}, {across.innerTo, up.innerTo}); }

  // Adds the sides between the corners, up to the inner part, or to the hole if that is larger.
  void AddSides(Mesh& mesh, const ShadowHole& hole) const {
    AddPart(mesh, {across.innerFrom, up.from}, {across.innerTo, std::min(up.innerFrom, hole.from.y)});
    AddPart(mesh, {across.innerFrom, std::max(up.innerTo, hole.to.y)}, {across.innerTo, up.to});
    AddPart(mesh, {across.from, up.innerFrom}, {std::min(across.innerFrom, hole.from.x), up.innerTo});
    AddPart(mesh, {std::max(across.innerTo, hole.to.x), up.innerFrom}, {across.to, up.innerTo});
  }
};

// Returns the part of the shadow that is hidden by the covering shape, except for a small margin along its edges.
// Returns nothing if the shape is shifted by so much that it leaves some of the shadow's inner part visible. The inner
// part begins at least `border` inside the shadow's own shape.
std::optional<ShadowHole> HiddenPart(const Rect& rect, Vec2 coverOffset, float border) {
  constexpr float margin = 4;
  const bool coversInnerPart = std::max(std::abs(coverOffset.x), std::abs(coverOffset.y)) + margin <= border;
  if (!coversInnerPart) return {};
  const Vec2 centre = rect.Centre() + coverOffset;
  const Vec2 reach = rect.Size() / 2 - Vec2(margin, margin);
  return ShadowHole{centre - reach, centre + reach};
}

}  // namespace

SoftShadow MakeSoftShadow(const RoundedRect& wanted, float softness, std::optional<Vec2> coverOffset) {
  const RoundedRect box = wanted.WithFittedRadii();
  const Rect rect = box.rect;
  const float deviation = std::max(softness / 2, 0.01f);
  const float border = shadowReach * deviation;
  const float radius = std::ranges::max(box.radii);
  const float cornerWidth = std::min(rect.width / 2, radius + border);
  const float cornerHeight = std::min(rect.height / 2, radius + border);
  const ShadowGrid grid = {
      .across = {rect.Left() - border, rect.Left() + cornerWidth, rect.Right() - cornerWidth, rect.Right() + border},
      .up = {rect.Bottom() - border, rect.Bottom() + cornerHeight, rect.Top() - cornerHeight, rect.Top() + border}};

  const bool hasInnerPart = rect.width > 2 * cornerWidth && rect.height > 2 * cornerHeight;
  std::optional<ShadowHole> hidden;
  if (coverOffset && hasInnerPart) hidden = HiddenPart(rect, *coverOffset, border);
  const ShadowHole noHole = {rect.Centre(), rect.Centre()};  // leaves the sides whole

  SoftShadow shadow;
  shadow.picture = ShadowCornerPicture({cornerWidth / deviation, cornerHeight / deviation, radius / deviation});
  shadow.mesh.smooth = false;
  grid.AddCorners(shadow.mesh);
  if (!hidden) grid.AddInnerPart(shadow.mesh);  // otherwise, all of the inner part is in the hole
  grid.AddSides(shadow.mesh, hidden.value_or(noHole));
  return shadow;
}
