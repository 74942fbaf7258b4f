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
  Rect rect = LocalRect();
  bool otherDetail = drawnScale > builtScale * 1.5f || drawnScale < builtScale / 3;
  if (!dirty && rect == builtFor && !otherDetail) return mesh;
  dirty = false;
  builtFor = rect;
  if (otherDetail) builtScale = drawnScale;
  mesh.Clear();
  PopulateMesh(mesh);
  if (ShownPicture()) SplitAtPictureRepeats(mesh);
  if (Ref<Gradient> gradient = object->Get<Gradient>(); gradient && gradient->IsEnabled()) gradient->ColorMesh(mesh);
  return mesh;
}

void Graphic::Paint(Painter& painter) { painter.Draw(CurrentMesh(), {}, ShownPicture()); }

void Graphic::PaintOutline(Painter& painter, const Color& ringColor, float width) {
  // Extend the ring by a pixel under the shape. Otherwise, a hairline would show between them.
  float under = 1 / std::max(painter.PixelsPerUnit(), 0.01f);
  Mesh ring;
  if (auto box = FilledRoundedRect()) {
    RoundedRect outer = box->WithFittedRadii().Grown(width);
    AddRoundedRectRing(ring, outer, width + under, CornerSegmentCount(outer.radii[0]), ringColor);
  } else {
    auto outline = ConvexOutline();
    AddRing(ring, OffsetOutline(outline, width), OffsetOutline(outline, -under), ringColor);
  }
  painter.Draw(ring);
}

std::vector<Vec2> Graphic::ConvexOutline() const {
  RoundedRect box = FilledRoundedRect().value_or(RoundedRect(LocalRect())).WithFittedRadii();
  return OutlineOf(box, CornerSegmentCount(*std::max_element(box.radii.begin(), box.radii.end())));
}
