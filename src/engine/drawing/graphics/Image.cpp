#include "engine/drawing/graphics/Image.h"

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
  Rect rect = LocalRect();
  Vec2 size = picture.Size();
  if (!keepAspect || size.x <= 0 || size.y <= 0) return rect;
  size = size * std::min(rect.width / size.x, rect.height / size.y);
  Vec2 corner = rect.Centre() - size / 2;
  return {corner.x, corner.y, size.x, size.y};
}

// Adds a sector that starts at the top and runs clockwise, clipped to the rectangle.
static void AddSector(Mesh& mesh, const Rect& rect, float fraction, Color32 color) {
  constexpr float full = 2 * std::numbers::pi_v<float>;
  auto onBorder = [&](float angle) {  // clockwise from the top
    Vec2 way(std::sin(angle), std::cos(angle));
    float reach =
        std::min(rect.width / 2 / std::max(std::abs(way.x), 1e-6f), rect.height / 2 / std::max(std::abs(way.y), 1e-6f));
    return rect.Centre() + way * reach;
  };
  float corner = std::atan2(rect.width, rect.height), end = fraction * full;
  std::vector<Vec2> outline = {rect.Centre(), onBorder(0)};
  for (float angle : {corner, full / 2 - corner, full / 2 + corner, full - corner})
    if (angle < end) outline.push_back(onBorder(angle));
  outline.push_back(onBorder(end));
  AddPolygon(mesh, outline, color, rect);
}

void Image::PopulateMesh(Mesh& mesh) {
  Rect rect = PictureRect();
  if (rect.width <= 0 || rect.height <= 0 || fill <= 0) return;
  if (fill < 1 && fillFrom == FillFrom::Round) return AddSector(mesh, rect, fill, color);

  Rect uv(0, 0, 1, 1);
  Vec2 natural = picture.Size();
  if (tiled && natural.x > 0 && natural.y > 0) uv = {0, 0, rect.width / natural.x, rect.height / natural.y};
  Rect part(0, 0, 1, 1);
  if (fillFrom == FillFrom::Left) part.width = fill;
  if (fillFrom == FillFrom::Right) part = {1 - fill, 0, fill, 1};
  if (fillFrom == FillFrom::Bottom) part.height = fill;
  auto within = [&](const Rect& whole) {
    return Rect(whole.x + part.x * whole.width, whole.y + part.y * whole.height, part.width * whole.width,
                part.height * whole.height);
  };
  AddRect(mesh, within(rect), color, within(uv));
}

std::optional<RoundedRect> Image::FilledRoundedRect() const {
  if (picture || fill < 1) return {};
  return RoundedRect(LocalRect());
}

bool Image::CatchesTouchAt(Vec2 local) const {
  if (!Graphic::CatchesTouchAt(local)) return false;
  if (minTouchOpacity <= 0 || !picture) return true;
  Rect rect = PictureRect();
  if (!rect.Contains(local)) return false;
  Vec2 at((local.x - rect.x) / rect.width, (local.y - rect.y) / rect.height);
  return picture.Pixel(int(at.x * picture.Width()), int(at.y * picture.Height())).a >= minTouchOpacity * 255;
}
