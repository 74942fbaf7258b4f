#include "engine/drawing/graphics/Lens.h"

#include "engine/objects/Layouts.h"

COMPONENT(Lens)
ELEMENT(lens, "Lens")

std::optional<RoundedRect> Lens::FilledRoundedRect() const {
  const Rect rect = LocalRect();
  const Vec2 centre = rect.Centre();
  const float radius = std::min(rect.width, rect.height) / 2;
  return RoundedRect({centre.x - radius, centre.y - radius, 2 * radius, 2 * radius}, radius);
}

// Only fills the shape of the glass. SceneRenderer draws what is visible in it.
void Lens::PopulateMesh(Mesh& mesh) { AddPolygon(mesh, ConvexOutline(), Color32()); }

bool Lens::CatchesTouchAt(Vec2 local) const {
  return catchesTouches && Distance(local, LocalRect().Centre()) <= FilledRoundedRect()->radii[0];
}
