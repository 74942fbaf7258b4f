#include "engine/objects/ObjectLifecycle.h"

#include <optional>

#include "engine/objects/Guard.h"
#include "engine/objects/Stage.h"

namespace {
// Destroyed in this frame. Their memory is freed later, because their functions may still be on the call stack.
std::vector<SceneObject*> deadObjects;
std::vector<Component*> deadComponents;

void CollectComponents(const SceneObject& object, std::vector<Ref<Component>>& found) {
  for (Component* component : object.Components()) found.push_back(component);
  for (SceneObject* child : ObjectLifecycle::ChildrenOf(object)) CollectComponents(*child, found);
}

void CollectAll(SceneObject& object, std::vector<EngineObject*>& found) {
  found.push_back(&object);
  for (Component* component : object.Components()) found.push_back(component);
  for (SceneObject* child : ObjectLifecycle::ChildrenOf(object)) CollectAll(*child, found);
}
}  // namespace

std::vector<Ref<Component>> ObjectLifecycle::ComponentsInSubtree(const SceneObject& root) {
  std::vector<Ref<Component>> found;
  CollectComponents(root, found);
  return found;
}

std::vector<EngineObject*> ObjectLifecycle::ObjectsAndComponentsInSubtree(SceneObject& root) {
  std::vector<EngineObject*> found;
  CollectAll(root, found);
  return found;
}

std::vector<SceneObject*> ObjectLifecycle::ChildrenOfAll(const std::vector<SceneObject*>& parents) {
  std::vector<SceneObject*> all;
  for (const SceneObject* parent : parents) all.insert(all.end(), parent->children.begin(), parent->children.end());
  return all;
}

void ObjectLifecycle::LinkToParent(SceneObject& child, SceneObject* parent) {
  child.parent = parent;
  if (!parent) return;
  parent->children.push_back(&child);
  parent->OnRectChanged();
  Stage::InvalidateUpdateOrder();
}

void ObjectLifecycle::UnlinkFromParent(SceneObject& child) {
  if (!child.parent) return;
  std::erase(child.parent->children, &child);
  child.parent->OnRectChanged();
  child.parent = nullptr;
  Stage::InvalidateUpdateOrder();
}

// Allocates the memory itself, as for a copy (see CopyTargets), so that DestructAndFree can free both.
Component* ObjectLifecycle::ConstructComponent(SceneObject& object, const ClassInfo& info) {
  if (!info.create) throw std::logic_error(std::string(info.name) + " is abstract");
  void* memory = ::operator new(info.size);
  Component* component = info.create(memory);
  component->GetControlBlock()->memory = static_cast<char*>(memory);  // `component` may point to the middle of it
  component->object = &object;
  component->info = &info;
  object.components.push_back(component);
  return component;
}

void ObjectLifecycle::DestructAndFree(Component* component) {
  void* memory = component->GetControlBlock()->memory;
  component->~Component();
  ::operator delete(memory);
}

static void MarkSubtreeOnStage(SceneObject& object) {
  ObjectLifecycle::MarkOnStage(object);
  for (SceneObject* child : ObjectLifecycle::ChildrenOf(object)) MarkSubtreeOnStage(*child);
}

// Calls every Awake first, even in hidden objects, and then OnEnable in the visible ones. So an OnEnable finds the
// whole tree awake.
void ObjectLifecycle::Enter(SceneObject& root) {
  Ref<SceneObject> self(&root);
  MarkSubtreeOnStage(root);
  for (const Ref<Component>& component : ComponentsInSubtree(root)) {
    if (!component || component->awake) continue;
    component->awake = true;
    CallAndLogErrors(*component, [&] { component->Awake(); });
  }
  if (self) Refresh(root);  // unless an Awake has destroyed it
}

void ObjectLifecycle::Refresh(SceneObject& root) {
  for (const Ref<Component>& component : ComponentsInSubtree(root))
    if (component) Refresh(*component);
}

// Checks the state again for each component, because the previous call may have hidden the object.
void ObjectLifecycle::Refresh(Component& component) {
  const bool shouldRun = component.enabled && component.awake && component.object && component.object->IsActive();
  if (shouldRun == component.running) return;

  component.running = shouldRun;
  Stage::RequestRedraw();
  Stage::InvalidateUpdateOrder();
  if (NeedsStart(component)) Stage::MarkStartPending();
  if (shouldRun) CallAndLogErrors(component, [&] { component.OnEnable(); });
  else CallAndLogErrors(component, [&] { component.OnDisable(); });
}

void ObjectLifecycle::CallOnDisableAndOnDestroy(const std::vector<Ref<Component>>& components) {
  for (const Ref<Component>& component : components)
    if (component) Refresh(*component);  // calls OnDisable, because a dying object isn't active
  for (const Ref<Component>& component : components)
    if (component && component->awake) CallAndLogErrors(*component, [&] { component->OnDestroy(); });
}

void ObjectLifecycle::DestroyObject(SceneObject& root) {
  if (root.dying) return;

  std::vector<EngineObject*> members = ObjectsAndComponentsInSubtree(root);
  for (EngineObject* member : members)
    if (auto* object = dynamic_cast<SceneObject*>(member)) object->dying = true;
  EndHostedActivities(members);
  CallOnDisableAndOnDestroy(ComponentsInSubtree(root));

  // OnDisable and OnDestroy may have destroyed or started something, so look again.
  members = ObjectsAndComponentsInSubtree(root);
  EndHostedActivities(members);
  for (EngineObject* member : members) member->GetControlBlock()->alive = false;
  UnlinkFromParent(root);
  deadObjects.push_back(&root);
}

void ObjectLifecycle::DestroyComponent(Component& component) {
  if (!component.IsAlive() || !component.object || component.object->dying) return;

  SceneObject& object = *component.object;
  EndHostedActivities({&component});
  component.enabled = false;
  Refresh(component);  // calls OnDisable
  if (component.awake) CallAndLogErrors(component, [&] { component.OnDestroy(); });
  EndHostedActivities({&component});  // ends whatever OnDisable and OnDestroy have started

  component.GetControlBlock()->alive = false;
  std::erase(object.components, &component);
  object.OnRectChanged();
  deadComponents.push_back(&component);
}

void Destroy(SceneObject& object) { ObjectLifecycle::DestroyObject(object); }
void Destroy(Component& component) { ObjectLifecycle::DestroyComponent(component); }

void Stage::FreeDestroyedObjects() {
  // Destructors may destroy more objects.
  while (!deadObjects.empty() || !deadComponents.empty()) {
    std::vector<SceneObject*> objects = std::exchange(deadObjects, {});
    std::vector<Component*> components = std::exchange(deadComponents, {});
    for (Component* component : components) ObjectLifecycle::DestructAndFree(component);
    for (SceneObject* object : objects) delete object;
  }
}

void Component::SetEnabled(bool on) {
  if (enabled == on) return;
  enabled = on;
  if (object) object->RequestLayout();
  ObjectLifecycle::Refresh(*this);
}

namespace {
struct ScreenPlacement {
  Vec2 position, scale, size;
  float rotation;

  static ScreenPlacement Of(const SceneObject& object) {
    return {object.Position(), object.CanvasScale(), object.Size(), object.CanvasRotation()};
  }

  void ApplyTo(SceneObject& object) const {
    object.SetSizeImplicitly(size);
    const Vec2 parentScale = object.Parent() ? object.Parent()->CanvasScale() : Vec2(1, 1);
    const float scaleX = parentScale.x ? scale.x / parentScale.x : 1;  // a parent may be scaled to nothing
    const float scaleY = parentScale.y ? scale.y / parentScale.y : 1;
    object.SetScale({scaleX, scaleY});
    object.SetCanvasRotation(rotation);
    object.SetPosition(position);
  }
};
}  // namespace

void ObjectLifecycle::Reparent(SceneObject& object, SceneObject* parent, const SceneObject* keepPlacementOf) {
  std::optional<ScreenPlacement> placement;
  if (keepPlacementOf) placement = ScreenPlacement::Of(*keepPlacementOf);
  UnlinkFromParent(object);
  LinkToParent(object, parent);
  if (placement) placement->ApplyTo(object);
  if (!parent || !parent->staged) return;

  // The object may have left the stage before its Start was called. Refresh doesn't notice that.
  Stage::MarkStartPending();
  const bool hasBeenOnStage = object.staged;  // so its components are already awake
  if (hasBeenOnStage) Refresh(object);
  else Enter(object);
}

// --- Copying a tree

namespace {
// Allocates memory and a control block for every copy in a tree. As long as this exists, the control block of each
// original leads to them, so that references can find the copies of their targets.
class CopyTargets {
 public:
  explicit CopyTargets(const SceneObject& root) : CopyTargets() { Prepare(root); }
  ~CopyTargets() {
    copyingTree = false;
    for (Life* life : originals) life->copy = nullptr;
  }
  CopyTargets(const CopyTargets&) = delete;

 private:
  std::vector<Life*> originals;

  CopyTargets() { copyingTree = true; }
  void Prepare(const EngineObject& original, size_t size) {
    Life* life = original.GetControlBlock();
    life->copy = new Life;
    life->copy->memory = static_cast<char*>(::operator new(size));
    originals.push_back(life);
  }
  void Prepare(const SceneObject& object) {
    Prepare(object, sizeof(SceneObject));
    for (const Component* component : object.Components()) Prepare(*component, component->Class().size);
    for (const SceneObject* child : ObjectLifecycle::ChildrenOf(object)) Prepare(*child);
  }
};

char* MemoryForCopyOf(const EngineObject& original) { return original.GetControlBlock()->copy->memory; }

// Only call this once CopyObjects has built the copy.
SceneObject& CopyOf(const SceneObject& original) { return *reinterpret_cast<SceneObject*>(MemoryForCopyOf(original)); }
}  // namespace

SceneObject* ObjectLifecycle::CopyObjects(const SceneObject& root) {
  auto* copy = new (MemoryForCopyOf(root)) SceneObject(root);
  for (const SceneObject* child : root.children) {
    SceneObject* childCopy = CopyObjects(*child);
    LinkToParent(*childCopy, copy);
  }
  return copy;
}

void ObjectLifecycle::CopyComponents(const SceneObject& root) {
  SceneObject& copy = CopyOf(root);
  for (const Component* component : root.components) {
    Component* componentCopy = component->Class().copy(MemoryForCopyOf(*component), *component);
    copy.components.push_back(componentCopy);
  }
  for (const SceneObject* child : root.children) CopyComponents(*child);
}

SceneObject* ObjectLifecycle::CopyTree(const SceneObject& original) {
  const CopyTargets targets(original);  // the functions below build the copies there
  SceneObject* copy = CopyObjects(original);
  CopyComponents(original);  // once all objects exist, because a component can refer to any of them
  return copy;
}

Ref<SceneObject> Duplicate(const SceneObject& original, SceneObject* parent) {
  if (ObjectLifecycle::IsDying(original)) return {};

  SceneObject* copy = ObjectLifecycle::CopyTree(original);
  copy->SetActive(true);
  if (!parent) parent = original.Parent();
  // Beside the original, the copied local values already put it in the same place on screen.
  const bool isBesideOriginal = parent == original.Parent();
  if (parent) ObjectLifecycle::Reparent(*copy, parent, isBesideOriginal ? nullptr : &original);
  return copy;
}
