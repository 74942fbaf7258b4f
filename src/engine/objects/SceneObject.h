// The building block of every screen: a named rectangle with a parent, ordered children and components. Names and the
// order of children matter: code finds children by them, and children are drawn in that order.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/objects/Ref.h"
#include "engine/values/Geometry.h"

class Component;
struct ClassInfo;
template <class T>
const ClassInfo& ClassInfoOf();

class SceneObject final : public EngineObject {
 public:
  std::string name;

  // Adds the new object as the last child of `parent`. An object without a parent doesn't run.
  static Ref<SceneObject> Create(std::string name, SceneObject* parent = nullptr);

  int64_t Id() const { return id; }
  std::string Path() const;  // "Scene/Card/Title"

  // --- Visibility
  bool ActiveSelf() const { return active; }
  bool IsActive() const;  // the object and all its ancestors are active, and on the stage
  void SetActive(bool on);

  // --- Parent and children
  SceneObject* Parent() const { return parent; }
  // What an object keeps when its parent changes: its place on the screen, or its values relative to the parent.
  enum class Keep { ScreenTransform, LocalTransform };
  void SetParent(SceneObject* newParent, Keep keep = Keep::ScreenTransform);
  size_t ChildCount() const { return children.size(); }
  Ref<SceneObject> Child(size_t index) const;      // null if out of range
  std::vector<Ref<SceneObject>> Children() const;  // a copy, so a loop may destroy the children it visits
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling();
  Ref<SceneObject> Find(std::string_view path) const;  // "Row3/CapsLock"; finds hidden objects, too
  bool IsInSubtreeOf(const SceneObject& other) const;  // also true for the object itself

  // --- Components. T may be a component, a base class or an interface.
  template <class T>
  Ref<T> Get() const;
  template <class T>
  std::vector<Ref<T>> GetAll() const;
  template <class T>
  Ref<T> GetInDirectChild() const;  // from the first child that has a T
  template <class T>
  Ref<T> GetInSubtree(bool includeInactive = false) const;  // on this object or a descendant
  template <class T>
  std::vector<Ref<T>> GetAllInSubtree(bool includeInactive = false) const;
  template <class T>
  Ref<T> GetInParents() const;  // on this object or the nearest ancestor with a T
  template <class T>
  Ref<T> GetOutermostInParents() const;
  template <class T>
  Ref<T> Add();
  template <class T>
  Ref<T> GetOrAdd();
  Ref<Component> Add(const ClassInfo& info);
  const std::vector<Component*>& Components() const { return components; }

  // --- Rectangle, in canvas units before scaling. Anchors are points in the parent, from 0 to 1. The anchored position
  // is the offset from the anchors to the pivot. The size is the distance between the anchors plus the size delta.
  Vec2 AnchorMin() const { return rect.anchorMin; }
  Vec2 AnchorMax() const { return rect.anchorMax; }
  Vec2 Pivot() const { return rect.pivot; }
  Vec2 AnchoredPosition() const { return rect.anchoredPosition; }
  Vec2 SizeDelta() const { return rect.sizeDelta; }
  void SetAnchors(Vec2 min, Vec2 max);  // keeps anchored position and size delta
  void SetPivot(Vec2 pivot);
  void SetAnchoredPosition(Vec2 position);
  void SetSizeDelta(Vec2 delta);

  Vec2 Size() const;  // the actual size, unlike the size delta
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetSize(Vec2 size);  // changes the size delta
  void SetWidth(float width);
  void SetHeight(float height);
  // For sizes that nobody has chosen: these leave `explicitSize` as it is.
  void SetSizeImplicitly(Vec2 size);
  void SetSizeDeltaImplicitly(Vec2 delta);
  // The distances from the anchors to the object's edges. Inwards is positive.
  Edges OffsetsFromAnchors() const;
  void SetOffsetsFromAnchors(const Edges& offsets);

  // --- Position of the pivot. Local: relative to the parent's pivot. Canvas: from the bottom left of the canvas.
  // World: the canvas position divided by Stage::CanvasUnitsPerWorldUnit().
  Vec2 LocalPosition() const;
  void SetLocalPosition(Vec2 position);
  Vec2 Position() const { return LocalToCanvas().Point({}); }
  void SetPosition(Vec2 canvasPosition);
  Vec2 PositionInWorldUnits() const;
  void SetPositionInWorldUnits(Vec2 position);
  float Rotation() const { return rect.rotation; }  // degrees counter-clockwise, 0 to 360
  void SetRotation(float degrees);
  float CanvasRotation() const;
  void SetCanvasRotation(float degrees);
  Vec2 Scale() const { return rect.scale; }
  void SetScale(Vec2 scale);
  void SetScale(float both) { SetScale(Vec2(both, both)); }
  Vec2 CanvasScale() const;

  Rect LocalRect() const;               // relative to the pivot
  std::array<Vec2, 4> Corners() const;  // on the canvas: bottom left, top left, top right, bottom right
  Rect CanvasBounds() const;            // the axis-aligned bounding box of the corners
  Vec2 CanvasCentre() const { return LocalToCanvas().Point(LocalRect().Centre()); }
  Transform LocalToCanvas() const;
  Vec2 CanvasToLocal(Vec2 point) const { return LocalToCanvas().Inverse().Point(point); }
  Vec2 ConvertPointTo(const SceneObject& other, Vec2 localPoint) const {
    return other.CanvasToLocal(LocalToCanvas().Point(localPoint));
  }
  Vec2 ConvertDirectionTo(const SceneObject& other, Vec2 localDirection) const {
    return other.LocalToCanvas().Inverse().Direction(LocalToCanvas().Direction(localDirection));
  }

  // --- Layout. When a size changes, the groups and fitters above it are laid out again before the next frame is drawn.
  // Moving an object doesn't cause that, so objects in a group can still be shaken or dragged.
  void RequestLayout();
  bool needsLayout = true;  // for this object or a descendant
  static constexpr Vec2 noExplicitSize{-1, -1};
  // Set by the layout file or by code, for groups (see Layout.h). Negative if it isn't set.
  Vec2 explicitSize = noExplicitSize;
  Vec2 lastLayoutSize{-1, -1};  // the size at the last layout

  SceneObject(std::string name);
  SceneObject(const SceneObject& original);  // only for copying a whole tree: see Duplicate
  ~SceneObject() override;

 private:
  friend struct ObjectLifecycle;
  friend class Component;
  struct Rectangle {
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vec2 anchoredPosition, sizeDelta{100, 100}, scale{1, 1};
    float rotation = 0;
  };

  int64_t id;
  bool active = true;
  bool staged = false;  // on the stage, so its components are awake
  bool dying = false;
  SceneObject* parent = nullptr;
  std::vector<SceneObject*> children;  // owned
  std::vector<Component*> components;  // owned
  Rectangle rect;

  Vec2 SizeDeltaFor(Vec2 size) const { return rect.sizeDelta + size - Size(); }
  Vec2 AnchorPoint() const;  // where the anchored position starts, relative to the parent's pivot
  void OnRectChanged();
  template <class T>
  static T* As(Component* component);
  template <class T>
  static T* FirstComponentOf(const SceneObject& object);
  template <class T>
  static void Collect(const SceneObject& object, bool includeInactive, std::vector<Ref<T>>& found);
};

// Destroys the object and its descendants. Before this returns, their tasks and tweens end, OnDisable and OnDestroy are
// called, all Refs to them become null, and the object leaves its parent. But a task that is running right now ends at
// its next wait. The memory is freed at the end of the frame.
void Destroy(SceneObject& object);
template <class T>
void Destroy(const Ref<T>& target) {
  if (target) Destroy(*target);
}

// Copies an object and its descendants. The copy is active, in the same place on screen, and gets the same parent
// unless `parent` is given. Refs within the tree point into the copy. Tasks, tweens and code listeners aren't copied.
Ref<SceneObject> Duplicate(const SceneObject& original, SceneObject* parent = nullptr);
template <class T>
Ref<T> Duplicate(const Ref<T>& original, SceneObject* parent = nullptr);

#include "engine/objects/Component.h"
