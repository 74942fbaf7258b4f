#include "engine/drawing/DrawTree.h"

#include "engine/animation/UprightTurn.h"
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

void DrawTree::Draw() {
  if (!window.Draws()) return;
  HandOver();
  window.Present();
}

Picture DrawTree::TakePicture() {
  if (!window.Draws()) return {};
  HandOver(true);
  Picture picture = window.TakePicture();
  window.Present();
  return picture;
}

bool DrawTree::SavePicture(const std::string& path) {
  Picture picture = TakePicture();
  return picture && SavePng(path, picture.Width(), picture.Height(), picture.Shared()->Rows());
}

void DrawTree::HandOver(bool sharp) {
  anythingMoves = false;
  renderer.Begin(background, sharp);
  DrawScreen(CanvasToPixels(window));
  renderer.End();
  Stage::TakeChanged();  // ignore changes caused by drawing itself, such as rebuilt meshes
  if (anythingMoves || renderer.AwaitsRest()) Stage::MarkChanged();
}

void DrawTree::DrawScreen(const Transform& canvas) {
  std::vector<Raised> outside = std::exchange(raised, {});
  for (const Ref<SceneObject>& layer : Stage::Layers()) {
    DrawObject(*layer, canvas);
    for (size_t i = 0; i < raised.size(); i++)
      if (Raised next = raised[i]; next.object) DrawObject(*next.object, next.parent, true);
    raised.clear();
  }
  raised = std::move(outside);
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
      case Visual::Role::Turn: parts.turn = static_cast<UprightTurn*>(visual); break;
      case Visual::Role::Mask:
        if (static_cast<Mask*>(visual)->mask) parts.mask = static_cast<Mask*>(visual);
        break;
    }
  }
  return parts;
}

void DrawTree::DrawObject(SceneObject& object, const Transform& parent, bool isRaised) {
  if (!object.ActiveSelf() || lensReached) return;
  Parts parts = PartsOf(object);
  float opacity = parts.group ? parts.group->Opacity() : 1;
  if (opacity <= 0) return;
  for (Graphic* graphic : parts.graphics) {
    if (!graphic->aboveAll || isRaised) continue;
    raised.push_back({&object, parent});
    return;
  }
  lensReached = &object == openLens;
  if (lensReached) return;

  Transform place = parent * Transform::Of(object.LocalPosition(), object.Rotation(), object.Scale());
  if (parts.turn) place = place * parts.turn->Narrowing();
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
  Lens* lens = dynamic_cast<Lens*>(&graphic);
  if (lens && openLens) return;
  bool inMotion = openLens ? graphic.drawnInMotion : NoteMotion(graphic, place);
  renderer.SetPlace(place, inMotion);
  graphic.drawnScale = renderer.PixelsPerUnit();

  for (Effect* effect : effects) effect->DrawBelow(renderer, graphic);
  if (renderer.CanSee(graphic.DrawnBounds())) {
    auto drawsInstead = [&](Effect* effect) { return effect->DrawInstead(renderer, graphic); };
    if (lens) DrawLens(*lens, place, inMotion);
    else if (std::ranges::none_of(effects, drawsInstead)) graphic.Paint(renderer);
  }
  for (Effect* effect : effects) effect->DrawAbove(renderer, graphic);
}

// Returns true if the graphic is in motion, which means that it has moved in two frames in a row. A single jump doesn't
// count.
bool DrawTree::NoteMotion(Graphic& graphic, const Transform& place) {
  double now = Clock::Now();
  bool moved = !(place == graphic.drawnAt);
  graphic.drawnInMotion = moved && graphic.movedAt < now && now - graphic.movedAt < 0.15;
  if (moved) graphic.movedAt = now;
  graphic.drawnAt = place;
  anythingMoves |= graphic.drawnInMotion;
  return graphic.drawnInMotion;
}

// Draws everything behind the lens again, enlarged. A mask leaves out whatever is outside the lens's rectangle.
void DrawTree::DrawLens(Lens& lens, const Transform& place, bool inMotion) {
  Rect box = lens.object->LocalRect();
  std::vector<Vec2> frame = OutlineOf({box}, 1), glass = lens.ConvexOutline();
  for (auto* outline : {&frame, &glass})
    for (Vec2& point : *outline) point = place.Point(point);
  float zoom = lens.Zoom();
  Transform enlarged = Transform::Of(place.Point(box.Centre()) * (1 - zoom), 0, {zoom, zoom});

  renderer.PushOpacity(1);
  renderer.Draw(lens.CurrentMesh(), background);
  renderer.PushMask(frame);
  openLens = lens.object.Get();
  DrawScreen(enlarged * CanvasToPixels(window));
  openLens = nullptr;
  lensReached = false;
  renderer.PopMask();
  renderer.PopOpacity(glass);
  renderer.SetPlace(place, inMotion);
}
