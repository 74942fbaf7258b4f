#include "engine/drawing/SceneRenderer.h"

#include "engine/animation/YAxisRotation.h"
#include "engine/drawing/graphics/Lens.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/objects/Guard.h"
#include "engine/values/Clock.h"

Transform CanvasToPixels(const Window& window) {
  Vec2 canvas = Stage::Size(), pixels(float(window.PixelWidth()), float(window.PixelHeight()));
  float scale = std::min(pixels.x / canvas.x, pixels.y / canvas.y);
  Vec2 corner = (pixels - canvas * scale) / 2;
  return {scale, 0, 0, scale, corner.x, corner.y};
}

void SceneRenderer::Draw() {
  if (!window.HasGraphics()) return;
  RenderFrame();
  window.Present();
}

Picture SceneRenderer::TakeScreenshot() {
  if (!window.HasGraphics()) return {};
  RenderFrame(true);
  Picture picture = window.TakeScreenshot();
  window.Present();
  return picture;
}

bool SceneRenderer::SaveScreenshot(const std::string& path) {
  Picture picture = TakeScreenshot();
  return picture && SavePng(path, picture.Width(), picture.Height(), picture.Shared()->Rows());
}

void SceneRenderer::RenderFrame(bool forceSharp) {
  anythingMoves = false;
  renderer.Begin(background, forceSharp);
  DrawScreen(CanvasToPixels(window));
  renderer.End();
  Stage::ConsumeRedrawRequest();  // ignore changes caused by drawing itself, such as rebuilt meshes
  if (anythingMoves || renderer.NeedsSharpRedraw()) Stage::RequestRedraw();
}

void SceneRenderer::DrawScreen(const Transform& canvasToPixels) {
  std::vector<Raised> outside = std::exchange(raised, {});
  for (const Ref<SceneObject>& layer : Stage::Layers()) {
    DrawObject(*layer, canvasToPixels);
    for (size_t i = 0; i < raised.size(); i++)
      if (Raised next = raised[i]; next.object) DrawObject(*next.object, next.parent, true);
    raised.clear();
  }
  raised = std::move(outside);
}

SceneRenderer::Parts SceneRenderer::FindVisuals(SceneObject& object) {
  Parts parts;
  for (Component* component : object.Components()) {
    auto* visual = dynamic_cast<Visual*>(component);
    if (!visual || !visual->IsEnabled()) continue;
    switch (visual->GetRole()) {
      case Visual::Role::Graphic: parts.graphics.push_back(static_cast<Graphic*>(visual)); break;
      case Visual::Role::Effect: parts.effects.push_back(static_cast<Effect*>(visual)); break;
      case Visual::Role::Group: parts.group = static_cast<Group*>(visual); break;
      case Visual::Role::Turn: parts.turn = static_cast<YAxisRotation*>(visual); break;
      case Visual::Role::Mask:
        if (static_cast<Mask*>(visual)->mask) parts.mask = static_cast<Mask*>(visual);
        break;
    }
  }
  return parts;
}

void SceneRenderer::DrawObject(SceneObject& object, const Transform& parentTransform, bool isOnTopPass) {
  if (!object.ActiveSelf() || lensReached) return;
  Parts parts = FindVisuals(object);
  float opacity = parts.group ? parts.group->Opacity() : 1;
  if (opacity <= 0) return;
  for (Graphic* graphic : parts.graphics) {
    if (!graphic->drawOnTop || isOnTopPass) continue;
    raised.push_back({&object, parentTransform});
    return;
  }
  lensReached = &object == currentLens;
  if (lensReached) return;

  Transform place = parentTransform * Transform::Of(object.LocalPosition(), object.Rotation(), object.Scale());
  if (parts.turn) place = place * parts.turn->ProjectionTransform();
  if (std::abs(place.Determinant()) < 1e-9f) return;
  if (opacity < 1) renderer.PushOpacity(opacity);
  for (Graphic* graphic : parts.graphics)
    CallAndLogErrors(*graphic, [&] { DrawGraphic(*graphic, parts.effects, place); });
  DrawChildren(object, parts.mask, place);
  if (opacity < 1) renderer.PopOpacity();
}

void SceneRenderer::DrawChildren(SceneObject& object, const Mask* mask, const Transform& transform) {
  size_t count = object.ChildCount();
  if (count == 0) return;
  if (mask) {
    auto outline = mask->Outline();
    for (Vec2& p : outline) p = transform.Point(p);
    renderer.PushMask(outline);
  }
  for (size_t i = 0; i < count; i++) DrawObject(*object.Child(i), transform);
  if (mask) renderer.PopMask();
}

void SceneRenderer::DrawGraphic(Graphic& graphic, const std::vector<Effect*>& effects, const Transform& transform) {
  Lens* lens = dynamic_cast<Lens*>(&graphic);
  if (lens && currentLens) return;
  bool inMotion = currentLens ? graphic.drawnInMotion : UpdateMotion(graphic, transform);
  renderer.SetTransform(transform, inMotion);
  graphic.drawnScale = renderer.PixelsPerUnit();

  for (Effect* effect : effects) effect->DrawBelow(renderer, graphic);
  if (renderer.IsRectVisible(graphic.DrawnBounds())) {
    auto drawsInstead = [&](Effect* effect) { return effect->TryDrawInstead(renderer, graphic); };
    if (lens) DrawLens(*lens, transform, inMotion);
    else if (std::ranges::none_of(effects, drawsInstead)) graphic.Paint(renderer);
  }
  for (Effect* effect : effects) effect->DrawAbove(renderer, graphic);
}

// Returns true if the graphic is in motion, which means that it has moved in two frames in a row. A single jump doesn't
// count.
bool SceneRenderer::UpdateMotion(Graphic& graphic, const Transform& transform) {
  double now = Clock::Now();
  bool moved = !(transform == graphic.lastDrawnTransform);
  graphic.drawnInMotion = moved && graphic.lastMoveTime < now && now - graphic.lastMoveTime < 0.15;
  if (moved) graphic.lastMoveTime = now;
  graphic.lastDrawnTransform = transform;
  anythingMoves |= graphic.drawnInMotion;
  return graphic.drawnInMotion;
}

// Draws everything behind the lens again, enlarged. A mask leaves out whatever is outside the lens's rectangle.
void SceneRenderer::DrawLens(Lens& lens, const Transform& transform, bool inMotion) {
  Rect box = lens.object->LocalRect();
  std::vector<Vec2> frame = OutlineOf({box}, 1), glass = lens.ConvexOutline();
  for (auto* outline : {&frame, &glass})
    for (Vec2& point : *outline) point = transform.Point(point);
  float zoom = lens.Zoom();
  Transform enlarged = Transform::Of(transform.Point(box.Centre()) * (1 - zoom), 0, {zoom, zoom});

  renderer.PushOpacity(1);
  renderer.Draw(lens.CurrentMesh(), background);
  renderer.PushMask(frame);
  currentLens = lens.object.Get();
  DrawScreen(enlarged * CanvasToPixels(window));
  currentLens = nullptr;
  lensReached = false;
  renderer.PopMask();
  renderer.PopOpacity(glass);
  renderer.SetTransform(transform, inMotion);
}
