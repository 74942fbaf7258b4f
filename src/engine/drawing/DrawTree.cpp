#include "engine/drawing/DrawTree.h"

#include "engine/drawing/pictures/Pixels.h"
#include "engine/objects/Guard.h"
#include "engine/values/Clock.h"

Transform CanvasToPixels(const Window& window) {
  Vec2 canvas = Stage::Size(), pixels(float(window.PixelWidth()), float(window.PixelHeight()));
  float scale = std::min(pixels.x / canvas.x, pixels.y / canvas.y);
  Vec2 corner = (pixels - canvas * scale) / 2;
  return {scale, 0, 0, scale, corner.x, corner.y};
}

void DrawTree::Draw() {
  if (!window.Draws()) return;
  HandOver();
  window.Present();
}

Picture DrawTree::TakePicture() {
  if (!window.Draws()) return {};
  HandOver();
  Picture picture = window.TakePicture();
  window.Present();
  return picture;
}

bool DrawTree::SavePicture(const std::string& path) {
  Picture picture = TakePicture();
  return picture && SavePng(path, picture.Width(), picture.Height(), picture.Shared()->Rows());
}

void DrawTree::HandOver() {
  anythingMoves = false;
  raised.clear();
  renderer.Begin(background);
  Transform canvas = CanvasToPixels(window);
  for (SceneObject* root : {&Stage::Scene(), &Stage::Lasting()}) DrawObject(*root, canvas);
  for (size_t i = 0; i < raised.size(); i++)
    if (raised[i].object) DrawObject(*raised[i].object, raised[i].parent, true);
  renderer.End();
  Stage::TakeChanged();  // meshes that were made on the way are no news
  if (anythingMoves) Stage::MarkChanged();
}

DrawTree::Parts DrawTree::PartsOf(SceneObject& object) {
  Parts parts;
  for (Component* component : object.Components()) {
    auto* visual = dynamic_cast<Visual*>(component);
    if (!visual || !visual->IsEnabled()) continue;
    switch (visual->GetRole()) {
      case Visual::Role::Graphic: parts.graphics.push_back(static_cast<Graphic*>(visual)); break;
      case Visual::Role::Effect: parts.effects.push_back(static_cast<Effect*>(visual)); break;
      case Visual::Role::Group: parts.group = static_cast<Group*>(visual); break;
      case Visual::Role::Mask:
        if (static_cast<Mask*>(visual)->mask) parts.mask = static_cast<Mask*>(visual);
        break;
    }
  }
  return parts;
}

void DrawTree::DrawObject(SceneObject& object, const Transform& parent, bool isRaised) {
  if (!object.ActiveSelf()) return;
  Parts parts = PartsOf(object);
  float opacity = parts.group ? parts.group->Opacity() : 1;
  if (opacity <= 0) return;
  for (Graphic* graphic : parts.graphics) {
    if (!graphic->aboveAll || isRaised) continue;
    raised.push_back({&object, parent});
    return;
  }

  Transform place = parent * Transform::Of(object.LocalPosition(), object.Rotation(), object.Scale());
  if (std::abs(place.Determinant()) < 1e-9f) return;
  if (opacity < 1) renderer.PushOpacity(opacity);
  for (Graphic* graphic : parts.graphics) Guarded(*graphic, [&] { DrawGraphic(*graphic, parts.effects, place); });
  DrawChildren(object, parts.mask, place);
  if (opacity < 1) renderer.PopOpacity();
}

void DrawTree::DrawChildren(SceneObject& object, const Mask* mask, const Transform& place) {
  size_t count = object.ChildCount();
  if (count == 0) return;
  if (mask) {
    auto outline = mask->Outline();
    for (Vec2& p : outline) p = place.Point(p);
    renderer.PushMask(outline);
  }
  for (size_t i = 0; i < count; i++) DrawObject(*object.Child(i), place);
  if (mask) renderer.PopMask();
}

void DrawTree::DrawGraphic(Graphic& graphic, const std::vector<Effect*>& effects, const Transform& place) {
  // In motion is what has moved in two frames on end: a single jump is none.
  double now = Clock::Now();
  bool moved = !(place == graphic.drawnAt);
  bool inMotion = moved && graphic.movedAt < now && now - graphic.movedAt < 0.15;
  if (moved) graphic.movedAt = now;
  graphic.drawnAt = place;
  anythingMoves |= inMotion;

  renderer.SetPlace(place, inMotion);
  graphic.drawnScale = renderer.PixelsPerUnit();
  for (Effect* effect : effects) effect->DrawBelow(renderer, graphic);
  if (renderer.CanSee(graphic.DrawnBounds())) graphic.Paint(renderer);
  for (Effect* effect : effects) effect->DrawAbove(renderer, graphic);
}
