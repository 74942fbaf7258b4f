#include "engine/drawing/SceneRenderer.h"

#include "engine/drawing/graphics/Lens.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/objects/Guard.h"
#include "engine/values/Clock.h"

static std::vector<Vec2> Transformed(std::vector<Vec2> outline, const Transform& transform) {
  for (Vec2& point : outline) point = transform.Point(point);
  return outline;
}

// Fits the whole canvas into the window. In the app, both have the same shape, so there is no border.
Transform CanvasToPixels(const Window& window) {
  const Vec2 canvas = Stage::Size();
  const Vec2 pixels(float(window.PixelWidth()), float(window.PixelHeight()));
  const float scale = std::min(pixels.x / canvas.x, pixels.y / canvas.y);
  const Vec2 corner = (pixels - canvas * scale) / 2;
  return {scale, 0, 0, scale, corner.x, corner.y};
}

void SceneRenderer::Draw() {
  if (!window.HasGraphics()) return;
  RenderFrame();
  window.Present();
}

Picture SceneRenderer::TakeScreenshot() {
  if (!window.HasGraphics()) return {};
  RenderFrame(/*forceSharp=*/true);
  Picture picture = window.TakeScreenshot();
  window.Present();
  return picture;
}

bool SceneRenderer::SaveScreenshot(const std::string& path) {
  const Picture picture = TakeScreenshot();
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
  // A lens draws the screen again while the screen is being drawn, so keep the list of the outer call.
  std::vector<Raised> outerRaised = std::exchange(raised, {});
  for (const Ref<SceneObject>& layer : Stage::Layers()) {
    DrawObject(*layer, canvasToPixels);
    for (size_t i = 0; i < raised.size(); i++) {
      const Raised next = raised[i];  // a copy, because drawing the object may add others to the list
      if (next.object) DrawObject(*next.object, next.parent, /*isOnTopPass=*/true);
    }
    raised.clear();
  }
  raised = std::move(outerRaised);
}

void SceneRenderer::DrawObject(SceneObject& object, const Transform& parentTransform, bool isOnTopPass) {
  if (!object.ActiveSelf() || lensReached) return;
  const VisualParts parts = VisualParts::Of(object);
  const float opacity = parts.group ? parts.group->Opacity() : 1;
  if (opacity <= 0) return;

  // DrawScreen calls this again for the objects that belong on top, after everything else in their layer.
  const bool belongsOnTop = std::ranges::any_of(parts.graphics, &Graphic::drawOnTop);
  if (belongsOnTop && !isOnTopPass) {
    raised.push_back({&object, parentTransform});
    return;
  }
  lensReached = &object == currentLens;
  if (lensReached) return;  // a lens only shows what is behind it
  DrawParts(object, parts, opacity, parentTransform);
}

// Draws the object itself, and everything below it.
void SceneRenderer::DrawParts(SceneObject& object, const VisualParts& parts, float opacity,
                              const Transform& parentTransform) {
  const Transform transform = parts.TransformOf(object, parentTransform);
  const bool hasNoArea = std::abs(transform.Determinant()) < 1e-9f;  // scaled to 0
  if (hasNoArea) return;

  if (opacity < 1) renderer.PushOpacity(opacity);
  for (Graphic* graphic : parts.graphics) {
    CallAndLogErrors(*graphic, [&] { DrawGraphic(*graphic, parts.effects, transform); });
  }
  DrawChildren(object, parts.mask, transform);
  if (opacity < 1) renderer.PopOpacity();
}

void SceneRenderer::DrawChildren(SceneObject& object, const Mask* mask, const Transform& transform) {
  const size_t count = object.ChildCount();
  if (count == 0) return;
  if (mask) renderer.PushMask(Transformed(mask->Outline(), transform));
  for (size_t i = 0; i < count; i++) DrawObject(*object.Child(i), transform);
  if (mask) renderer.PopMask();
}

void SceneRenderer::DrawGraphic(Graphic& graphic, const std::vector<Effect*>& effects, const Transform& transform) {
  Lens* lens = dynamic_cast<Lens*>(&graphic);
  if (lens && currentLens) return;  // a lens doesn't show other lenses
  if (!currentLens) UpdateMotion(graphic, transform);
  renderer.SetTransform(transform, graphic.lastDrawn.inMotion);
  graphic.lastDrawn.scale = renderer.PixelsPerUnit();

  // Effects can reach beyond the graphic, so draw them even if it isn't visible itself.
  for (Effect* effect : effects) effect->DrawBelow(renderer, graphic);
  if (renderer.IsRectVisible(graphic.DrawnBounds())) {
    if (lens) DrawLens(*lens, transform);
    else PaintGraphic(graphic, effects);
  }
  for (Effect* effect : effects) effect->DrawAbove(renderer, graphic);
}

// Lets the first effect that can draw the graphic do so. If there is none, the graphic paints itself.
void SceneRenderer::PaintGraphic(Graphic& graphic, const std::vector<Effect*>& effects) {
  for (Effect* effect : effects) {
    const bool isDrawn = effect->TryDrawInstead(renderer, graphic);
    if (isDrawn) return;
  }
  graphic.Paint(renderer);
}

// A graphic is in motion once it has moved in two frames in a row. A single jump doesn't count.
void SceneRenderer::UpdateMotion(Graphic& graphic, const Transform& transform) {
  constexpr double longestFrame = 0.15;  // seconds
  const double now = Clock::Now();
  Graphic::LastDrawn& last = graphic.lastDrawn;
  const double sinceLastMove = now - last.moveTime;
  const bool movedInLastFrame = sinceLastMove > 0 && sinceLastMove < longestFrame;  // 0 if this frame is drawn again
  const bool isMoving = !(transform == last.transform);
  last.inMotion = isMoving && movedInLastFrame;
  if (isMoving) last.moveTime = now;
  last.transform = transform;
  anythingMoves |= last.inMotion;
}

// Draws everything behind the lens again, enlarged.
void SceneRenderer::DrawLens(Lens& lens, const Transform& transform) {
  const Rect rect = lens.object->LocalRect();
  const std::vector<Vec2> frame = Transformed(OutlineOf({rect}, /*cornerSegments=*/1), transform);
  const std::vector<Vec2> glass = Transformed(lens.ConvexOutline(), transform);
  const float zoom = lens.Zoom();
  const Vec2 middle = transform.Point(rect.Centre());
  const Transform enlarge = Transform::Of(middle * (1 - zoom), 0, {zoom, zoom});  // the middle stays where it is

  // Draw into a texture, so that PopOpacity can cut it to the round glass. A round mask would take longer, so this mask
  // only leaves out whatever is outside the lens's rectangle.
  renderer.PushOpacity(1);
  renderer.Draw(lens.CurrentMesh(), background);
  renderer.PushMask(frame);
  DrawScreenBehind(lens, enlarge * CanvasToPixels(window));
  renderer.PopMask();
  renderer.PopOpacity(glass);
  renderer.SetTransform(transform, lens.lastDrawn.inMotion);
}

// Draws all objects up to the lens.
void SceneRenderer::DrawScreenBehind(const Lens& lens, const Transform& canvasToPixels) {
  currentLens = lens.object.Get();
  DrawScreen(canvasToPixels);
  currentLens = nullptr;
  lensReached = false;
}
