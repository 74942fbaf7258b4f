// What every screen is made of: a named rectangle with a parent, ordered children and components.
// Names and child order are data: code finds children by them, and drawing follows the order.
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

class SceneObject final : public Living {
 public:
  std::string name;

  // An object of its own, below `parent` when there is one.
  static Ref<SceneObject> Create(std::string name, SceneObject* parent = nullptr);

  int64_t Id() const { return id; }
  std::string Path() const;  // "Scene/Card/Title", for the log

  // --- Shown or hidden
  bool ActiveSelf() const { return active; }
  bool IsActive() const;  // with all its parents
  void SetActive(bool on);

  // --- Family
  SceneObject* Parent() const { return parent; }
  // A new parent can keep the place on screen or the local values.
  enum class Keep { PlaceOnScreen, LocalValues };
  void SetParent(SceneObject* newParent, Keep keep = Keep::PlaceOnScreen);
  size_t ChildCount() const { return children.size(); }
  Ref<SceneObject> Child(size_t index) const;      // empty outside the list
  std::vector<Ref<SceneObject>> Children() const;  // a copy: a loop may destroy what it visits
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling();
  Ref<SceneObject> Find(std::string_view path) const;  // "Row3/CapsLock", hidden ones too
  bool IsBelow(const SceneObject& other) const;        // or the same

  // --- Components. T may be a component, a base class or an interface.
  template <class T>
  Ref<T> Get() const;
  template <class T>
  std::vector<Ref<T>> GetAll() const;
  template <class T>
  Ref<T> GetInDirectChild() const;  // of the first child that has one
  template <class T>
  Ref<T> GetBelow(bool hiddenToo = false) const;  // here or below
  template <class T>
  std::vector<Ref<T>> GetAllBelow(bool hiddenToo = false) const;
  template <class T>
  Ref<T> GetAbove() const;  // here or in the nearest parent
  template <class T>
  Ref<T> GetOutermost() const;
  template <class T>
  Ref<T> Add();
  template <class T>
  Ref<T> GetOrAdd();
  Ref<Component> Add(const ClassInfo& info);
  const std::vector<Component*>& Components() const { return components; }

  // --- Rectangle, in canvas units. Anchors are places in the parent from 0 to 1; the anchored
  // position leads from them to the pivot, the size delta is added to the span between them.
  Vec2 AnchorMin() const { return rect.anchorMin; }
  Vec2 AnchorMax() const { return rect.anchorMax; }
  Vec2 Pivot() const { return rect.pivot; }
  Vec2 AnchoredPosition() const { return rect.anchoredPosition; }
  Vec2 SizeDelta() const { return rect.sizeDelta; }
  void SetAnchors(Vec2 min, Vec2 max);  // keeps anchored position and size delta
  void SetPivot(Vec2 pivot);
  void SetAnchoredPosition(Vec2 position);
  void SetSizeDelta(Vec2 delta);

  Vec2 Size() const;  // as laid out
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetSize(Vec2 size);  // changes the size delta
  void SetWidth(float width);
  void SetHeight(float height);
  // Distances of the edges from the anchors, counted inwards.
  Edges Offsets() const;
  void SetOffsets(const Edges& offsets);

  // --- Place. Local: from the parent's pivot to this one's. Canvas: on the screen. World: canvas
  // units divided by the running scene's world unit.
  Vec2 LocalPosition() const;
  void SetLocalPosition(Vec2 position);
  Vec2 Position() const { return ToCanvas().Point({}); }
  void SetPosition(Vec2 canvasPosition);
  Vec2 WorldPosition() const;
  void SetWorldPosition(Vec2 position);
  float Rotation() const { return rect.rotation; }  // degrees counter-clockwise, 0 to 360
  void SetRotation(float degrees);
  float WorldRotation() const;
  void SetWorldRotation(float degrees);
  Vec2 Scale() const { return rect.scale; }
  void SetScale(Vec2 scale);
  void SetScale(float both) { SetScale(Vec2(both, both)); }
  Vec2 WorldScale() const;

  Rect LocalRect() const;               // the box as seen from its own pivot
  std::array<Vec2, 4> Corners() const;  // on the canvas: bottom left, top left, top right, bottom right
  Rect BoxOnCanvas() const;             // the upright box around them
  Vec2 MiddleOnCanvas() const { return ToCanvas().Point(LocalRect().Centre()); }
  Transform ToCanvas() const;
  Vec2 CanvasToLocal(Vec2 point) const { return ToCanvas().Inverse().Point(point); }
  Vec2 PointTo(const SceneObject& other, Vec2 localPoint) const {
    return other.CanvasToLocal(ToCanvas().Point(localPoint));
  }
  Vec2 DirectionTo(const SceneObject& other, Vec2 localDirection) const {
    return other.ToCanvas().Inverse().Direction(ToCanvas().Direction(localDirection));
  }

  // --- Layout: groups and fitters above a changed size work again before the next drawing. A place
  // alone changes nothing, so what stands in a group can still be shaken or dragged.
  void RequestLayout();
  bool layoutWanted = true;  // here or somewhere below
  Vec2 ownSize{-1, -1};      // as given by the layout file or by code, which groups respect; below 0: none
  Vec2 laidOutSize{-1, -1};  // for which the last layout was made

  SceneObject(std::string name);
  SceneObject(const SceneObject& original);  // only as part of a tree copy
  ~SceneObject() override;

 private:
  friend struct ObjectLife;
  friend class Component;
  struct Rectangle {
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vec2 anchoredPosition, sizeDelta{100, 100}, scale{1, 1};
    float rotation = 0;
  };

  int64_t id;
  bool active = true;
  bool staged = false;  // part of the running screen: its components are awake
  bool dying = false;
  SceneObject* parent = nullptr;
  std::vector<SceneObject*> children;  // owned
  std::vector<Component*> components;  // owned
  Rectangle rect;

  Vec2 AnchorPoint() const;  // where the anchored position starts, seen from the parent's pivot
  void PlaceChanged();
  template <class T>
  static T* As(Component* component);
  template <class T>
  static T* FirstOf(const SceneObject& object);
  template <class T>
  static void Collect(const SceneObject& object, bool hiddenToo, std::vector<Ref<T>>& found);
};

// Destroys the object with all below it. Within the call its tasks and tweens end, it hears
// OnDisable and OnDestroy, all references to it read as empty, and it leaves its parent. The memory
// goes at the end of the frame.
void Destroy(SceneObject& object);
template <class T>
void Destroy(const Ref<T>& target) {
  if (target) Destroy(*target);
}

// A copy of a live object, beside the original unless told otherwise, at the same place on screen and
// shown. References inside the tree point into the copy; code listeners, tasks and tweens stay behind.
Ref<SceneObject> Duplicate(const SceneObject& original, SceneObject* parent = nullptr);
template <class T>
Ref<T> Duplicate(const Ref<T>& original, SceneObject* parent = nullptr);

#include "engine/objects/Component.h"
