// The position and size of scene objects. Values that depend on anchors are calculated when they are read, so they are
// always up to date.
#include <cmath>

#include "engine/objects/SceneObject.h"
#include "engine/objects/Stage.h"

static float WrapAngleTo360(float degrees) {
  const float remainder = std::fmod(degrees, 360.f);
  return remainder < 0 ? remainder + 360 : remainder;
}

// Requests a redraw, but not for hidden objects, because animations on a hidden page would cause one in every frame.
static void RequestRedrawIfVisible(const SceneObject& object) {
  if (object.IsActive()) Stage::RequestRedraw();
}

void SceneObject::OnRectChanged() {
  RequestLayout();
  RequestRedrawIfVisible(*this);
}

void SceneObject::RequestLayout() {
  // Stops at the first marked object, because its ancestors are marked, too.
  for (SceneObject* object = this; object && !object->needsLayout; object = object->parent) object->needsLayout = true;
}

Vec2 SceneObject::Size() const {
  const bool dependsOnParent = parent && rect.anchorMin != rect.anchorMax;
  if (!dependsOnParent) return rect.sizeDelta;
  return parent->Size() * (rect.anchorMax - rect.anchorMin) + rect.sizeDelta;
}

void SceneObject::SetSize(Vec2 size) { SetSizeDelta(SizeDeltaFor(size)); }
void SceneObject::SetSizeImplicitly(Vec2 size) { SetSizeDeltaImplicitly(SizeDeltaFor(size)); }

void SceneObject::SetWidth(float width) {
  const Vec2 delta = SizeDeltaFor({width, Height()});
  explicitSize.x = delta.x;
  SetSizeDeltaImplicitly(delta);
}

void SceneObject::SetHeight(float height) {
  const Vec2 delta = SizeDeltaFor({Width(), height});
  explicitSize.y = delta.y;
  SetSizeDeltaImplicitly(delta);
}

void SceneObject::SetAnchors(Vec2 min, Vec2 max) {
  if (rect.anchorMin == min && rect.anchorMax == max) return;
  rect.anchorMin = min;
  rect.anchorMax = max;
  OnRectChanged();
}

void SceneObject::SetPivot(Vec2 pivot) {
  if (rect.pivot == pivot) return;
  rect.pivot = pivot;
  RequestRedrawIfVisible(*this);
}

void SceneObject::SetAnchoredPosition(Vec2 position) {
  if (rect.anchoredPosition == position) return;
  rect.anchoredPosition = position;
  RequestRedrawIfVisible(*this);
}

void SceneObject::SetSizeDelta(Vec2 delta) {
  explicitSize = delta;
  SetSizeDeltaImplicitly(delta);
}

void SceneObject::SetSizeDeltaImplicitly(Vec2 delta) {
  if (rect.sizeDelta == delta) return;
  rect.sizeDelta = delta;
  OnRectChanged();
}

Edges SceneObject::OffsetsFromAnchors() const {
  const Vec2 bottomLeft = rect.anchoredPosition - rect.sizeDelta * rect.pivot;
  const Vec2 topRight = bottomLeft + rect.sizeDelta;
  return {.left = bottomLeft.x, .right = -topRight.x, .top = -topRight.y, .bottom = bottomLeft.y};
}

void SceneObject::SetOffsetsFromAnchors(const Edges& offsets) {
  const Vec2 bottomLeft(offsets.left, offsets.bottom);
  const Vec2 topRight(-offsets.right, -offsets.top);
  SetSizeDelta(topRight - bottomLeft);
  SetAnchoredPosition(bottomLeft + (topRight - bottomLeft) * rect.pivot);
}

Vec2 SceneObject::AnchorPoint() const {
  if (!parent) return {};
  // If the anchors are apart, the pivot says which point between them counts.
  Vec2 anchor = rect.anchorMin + (rect.anchorMax - rect.anchorMin) * rect.pivot;
  return (anchor - parent->rect.pivot) * parent->Size();
}

Vec2 SceneObject::LocalPosition() const { return AnchorPoint() + rect.anchoredPosition; }
void SceneObject::SetLocalPosition(Vec2 position) { SetAnchoredPosition(position - AnchorPoint()); }

Transform SceneObject::LocalToCanvas() const {
  Transform own = Transform::Of(LocalPosition(), rect.rotation, rect.scale);
  return parent ? parent->LocalToCanvas() * own : own;
}

void SceneObject::SetPosition(Vec2 canvasPosition) {
  SetLocalPosition(parent ? parent->CanvasToLocal(canvasPosition) : canvasPosition);
}

Vec2 SceneObject::PositionInWorldUnits() const { return Position() / Stage::CanvasUnitsPerWorldUnit(); }
void SceneObject::SetPositionInWorldUnits(Vec2 position) { SetPosition(position * Stage::CanvasUnitsPerWorldUnit()); }

void SceneObject::SetRotation(float degrees) {
  degrees = WrapAngleTo360(degrees);
  if (rect.rotation == degrees) return;
  rect.rotation = degrees;
  RequestRedrawIfVisible(*this);
}

float SceneObject::CanvasRotation() const {
  return WrapAngleTo360(rect.rotation + (parent ? parent->CanvasRotation() : 0));
}
void SceneObject::SetCanvasRotation(float degrees) { SetRotation(degrees - (parent ? parent->CanvasRotation() : 0)); }

void SceneObject::SetScale(Vec2 scale) {
  if (rect.scale == scale) return;
  rect.scale = scale;
  RequestRedrawIfVisible(*this);
}

Vec2 SceneObject::CanvasScale() const { return parent ? parent->CanvasScale() * rect.scale : rect.scale; }

Rect SceneObject::LocalRect() const {
  const Vec2 size = Size();
  const Vec2 bottomLeft = -(size * rect.pivot);
  return {bottomLeft.x, bottomLeft.y, size.x, size.y};
}

std::array<Vec2, 4> SceneObject::Corners() const {
  Rect box = LocalRect();
  Transform canvas = LocalToCanvas();
  return {canvas.Point({box.Left(), box.Bottom()}), canvas.Point({box.Left(), box.Top()}),
          canvas.Point({box.Right(), box.Top()}), canvas.Point({box.Right(), box.Bottom()})};
}

Rect SceneObject::CanvasBounds() const {
  const auto corners = Corners();
  const auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
  const auto [bottom, top] = std::ranges::minmax(corners, {}, &Vec2::y);
  return Rect::FromEdges(left.x, bottom.y, right.x, top.y);
}
