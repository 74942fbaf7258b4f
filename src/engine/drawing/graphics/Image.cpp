#include "engine/drawing/graphics/Image.h"

#include <array>

#include "engine/objects/Layouts.h"

COMPONENT(Image)
ELEMENT(image, "Image")

void Image::SetPicture(const Picture& value) {
  bool same = picture == value;
  picture = value;
  if (!same) MarkDirty();
}
void Image::SetKeepAspect(bool value) {
  if (Change(keepAspect, value)) MarkDirty();
}
void Image::SetTiled(bool value) {
  if (Change(tiled, value)) MarkDirty();
}
void Image::SetFill(float fraction) {
  if (Change(fill, std::clamp(fraction, 0.f, 1.f))) MarkDirty();
}
void Image::SetNaturalSize() {
  if (picture) object->SetSize(picture.Size());
}

Rect Image::PictureRect() const {
  const Rect rect = LocalRect();
  const Vec2 naturalSize = picture.Size();
  if (!keepAspect || naturalSize.x <= 0 || naturalSize.y <= 0) return rect;
  const Vec2 size = naturalSize * std::min(rect.width / naturalSize.x, rect.height / naturalSize.y);
  const Vec2 corner = rect.Centre() - size / 2;
  return {corner.x, corner.y, size.x, size.y};
}

// Returns the point where a line from the centre reaches the border. The angle is clockwise from the top.
static Vec2 PointOnBorder(const Rect& rect, float angle) {
  const Vec2 direction(std::sin(angle), std::cos(angle));
  const float toSide = rect.width / 2 / std::max(std::abs(direction.x), 1e-6f);
  const float toTopOrBottom = rect.height / 2 / std::max(std::abs(direction.y), 1e-6f);
  return rect.Centre() + direction * std::min(toSide, toTopOrBottom);  // whichever it reaches first
}

// Adds a sector that starts at the top and runs clockwise, clipped to the rectangle.
static void AddSector(Mesh& mesh, const Rect& rect, float fraction, Color32 color) {
  constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
  const float topRight = std::atan2(rect.width, rect.height);  // the other corners mirror this one
  const std::array<float, 4> cornerAngles = {topRight, fullTurn / 2 - topRight, fullTurn / 2 + topRight,
                                             fullTurn - topRight};
  const float end = fraction * fullTurn;
  std::vector<Vec2> outline = {rect.Centre(), PointOnBorder(rect, 0)};
  for (float angle : cornerAngles) {
    if (angle < end) outline.push_back(PointOnBorder(rect, angle));
  }
  outline.push_back(PointOnBorder(rect, end));
  AddPolygon(mesh, outline, color, rect);
}

// Returns the visible part of a picture that is filled from one side, as fractions of its width and height.
static Rect FilledPart(FillFrom side, float fill) {
  switch (side) {
    case FillFrom::Left: return {0, 0, fill, 1};
    case FillFrom::Right: return {1 - fill, 0, fill, 1};
    case FillFrom::Bottom: return {0, 0, 1, fill};
    case FillFrom::Round: break;
  }
  return {0, 0, 1, 1};
}

// Returns a part of a rectangle. `fractions` says where the part is and how large.
static Rect PartOf(const Rect& whole, const Rect& fractions) {
  return {whole.x + fractions.x * whole.width, whole.y + fractions.y * whole.height, fractions.width * whole.width,
          fractions.height * whole.height};
}

void Image::PopulateMesh(Mesh& mesh) {
  const Rect rect = PictureRect();
  if (rect.width <= 0 || rect.height <= 0 || fill <= 0) return;
  if (fill < 1 && fillFrom == FillFrom::Round) return AddSector(mesh, rect, fill, color);

  const Vec2 naturalSize = picture.Size();
  const bool isRepeated = tiled && naturalSize.x > 0 && naturalSize.y > 0;
  const Rect uv = isRepeated ? Rect(0, 0, rect.width / naturalSize.x, rect.height / naturalSize.y) : Rect(0, 0, 1, 1);
  const Rect filled = FilledPart(fillFrom, fill);
  AddRect(mesh, PartOf(rect, filled), color, PartOf(uv, filled));
}

std::optional<RoundedRect> Image::FilledRoundedRect() const {
  if (picture || fill < 1) return {};
  return RoundedRect(LocalRect());
}

bool Image::CatchesTouchAt(Vec2 local) const {
  if (!Graphic::CatchesTouchAt(local)) return false;
  const bool catchesEverywhere = minTouchOpacity <= 0 || !picture;
  if (catchesEverywhere) return true;

  const Rect rect = PictureRect();
  if (!rect.Contains(local)) return false;
  const int pixelX = int((local.x - rect.x) / rect.width * picture.Width());
  const int pixelY = int((local.y - rect.y) / rect.height * picture.Height());
  return picture.Pixel(pixelX, pixelY).a >= minTouchOpacity * 255;
}
