#include "engine/drawing/graphics/Graphic.h"

#include "engine/drawing/graphics/Effects.h"

COMPONENT(Graphic)

void Graphic::SetColor(const Color& value) {
  if (Change(color, value)) MarkDirty();
}

void Graphic::MarkDirty() {
  dirty = true;
  if (object && object->IsActive()) Stage::RequestRedraw();
}

const Mesh& Graphic::CurrentMesh() {
  const Rect rect = LocalRect();
  // Round shapes need more segments if they are shown larger, and can do with fewer if they are much smaller.
  const bool needsOtherDetail = lastDrawn.scale > builtScale * 1.5f || lastDrawn.scale < builtScale / 3;
  if (!dirty && rect == builtFor && !needsOtherDetail) return mesh;

  dirty = false;
  builtFor = rect;
  if (needsOtherDetail) builtScale = lastDrawn.scale;
  mesh.Clear();
  PopulateMesh(mesh);
  if (ShownPicture()) SplitAtPictureRepeats(mesh);
  const Ref<Gradient> gradient = object->Get<Gradient>();
  if (gradient && gradient->IsEnabled()) gradient->ColorMesh(mesh);
  return mesh;
}

void Graphic::Paint(Painter& painter) { painter.Draw(CurrentMesh(), {}, ShownPicture()); }

void Graphic::PaintOutline(Painter& painter, const Color& ringColor, float width) {
  // Extend the ring by a pixel under the shape. Otherwise, a hairline would show between them.
  const float overlap = 1 / std::max(painter.PixelsPerUnit(), 0.01f);
  Mesh ring;
  const std::optional<RoundedRect> box = FilledRoundedRect();
  if (box) {
    const RoundedRect outer = box->WithFittedRadii().Grown(width);
    AddRoundedRectRing(ring, outer, width + overlap, CornerSegmentCount(outer.radii[0]), ringColor);
  } else {
    const std::vector<Vec2> outline = ConvexOutline();
    AddRing(ring, OffsetOutline(outline, width), OffsetOutline(outline, -overlap), ringColor);
  }
  painter.Draw(ring);
}

std::vector<Vec2> Graphic::ConvexOutline() const {
  const RoundedRect box = FilledRoundedRect().value_or(RoundedRect(LocalRect())).WithFittedRadii();
  return OutlineOf(box, CornerSegmentCount(std::ranges::max(box.radii)));
}
