#include "engine/values/Clock.h"
#include "engine/drawing/Effects.h"

#include "engine/values/Clock.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/SoftShadow.h"
#include "engine/tasks/Waits.h"

static constexpr double never = 1e18;

COMPONENT(Shadow)
COMPONENT(Outline)
COMPONENT(Gradient)
COMPONENT(Shine)

void Shadow::DrawBelow(Renderer& renderer, Graphic& graphic) {
  auto box = graphic.FilledBox();
  if (!box || softness <= 0) {
    renderer.PushCopy(renderer.ToPixels().Direction(distance), color);
    graphic.Paint(renderer);
    renderer.PopCopy();
    return;
  }
  if (!(box->rect == madeFor.rect) || box->radii != madeFor.radii || softness != madeSoftness) {
    MakeSoftShadow(*box, softness, mesh, picture);
    madeFor = *box;
    madeSoftness = softness;
  }
  // Faint shapes cast faint shadows.
  Color faded = color.WithAlpha(color.a * graphic.Opacity());
  Transform place = renderer.ToPixels();
  renderer.SetPlace(place * Transform::Of(distance, 0, {1, 1}), renderer.InMotion());
  renderer.Draw(mesh, faded, picture);
  renderer.SetPlace(place, renderer.InMotion());
}

void Outline::DrawBelow(Renderer& renderer, Graphic& graphic) {
  if (distance > 0 && color.a > 0) graphic.PaintOutline(renderer, color, distance);
}

void Gradient::Redraw() {
  for (auto& graphic : object->GetAll<Graphic>()) graphic->MarkDirty();
}

void Gradient::SetKeys(std::vector<GradientKey> value) {
  if (Change(keys, value)) Redraw();
}

void Gradient::SetAngle(float degrees) {
  if (Change(angle, degrees)) Redraw();
}

void Gradient::SetOffset(float value) {
  if (Change(offset, value)) Redraw();
}

void Gradient::ColorMesh(Mesh& mesh) const {
  Rect bounds = mesh.Rim().bounds;
  Vec2 way = Transform::Of({}, angle, {1, 1}).Direction({1, 0});
  Vec2 reach = way * ((std::abs(way.x) * bounds.width + std::abs(way.y) * bounds.height) / 2);
  Vec2 from = bounds.Centre() - reach + reach * (2 * offset), to = from + reach * 2;
  std::vector<GradientKey> two = {{0, firstColor}, {1, lastColor}};
  ColorAlong(mesh, from, to, keys.empty() ? two : keys);
}

void Shine::Play() { nextPass = Tasks::Now(); }

void Shine::OnEnable() {
  progress = 0;
  nextPass = repeats ? Tasks::Now() : never;
}

void Shine::Update() {
  float part = float((Tasks::Now() - nextPass) / std::max(duration, 0.01f));
  Change(progress, part >= 1 ? 0 : std::max(part, 0.f));
  if (part >= 1) nextPass = repeats ? Tasks::Now() + pause : never;
}

void Shine::DrawAbove(Renderer& renderer, Graphic& graphic) {
  if (progress <= 0) return;
  Mesh lit = graphic.CurrentMesh();
  Rect bounds = lit.Rim().bounds;
  for (auto& vertex : lit.vertices) vertex.color = Color32(255, 255, 255, vertex.color.a);
  Vec2 way = Vec2(1, 0.35f) * bounds.width;
  float middle = Lerp(-width / 2 - 0.35f, 1 + width / 2 + 0.35f, progress);
  std::vector<GradientKey> band = {{middle - width / 2, {1, 1, 1, 0}}, {middle, {1, 1, 1, 1}}, {middle + width / 2, {1, 1, 1, 0}}};
  Vec2 from(bounds.x, bounds.Centre().y);
  ColorAlong(lit, from, from + way, band);
  renderer.DrawLight(lit, {1, 1, 1, strength}, graphic.ShownPicture());
}
