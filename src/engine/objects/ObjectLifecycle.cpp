#include "engine/objects/ObjectLifecycle.h"

#include <algorithm>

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

std::vector<EngineObject*> ObjectLifecycle::ObjectsAndComponentsInSubtree(const SceneObject& root) {
  std::vector<EngineObject*> found;
  CollectAll(const_cast<SceneObject&>(root), found);
  return found;
}

void ObjectLifecycle::LinkToParent(SceneObject& child, SceneObject* parent) {
  child.parent = parent;
  if (!parent) return;
  auto& siblings = parent->children;
  siblings.push_back(&child);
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

Component* ObjectLifecycle::ConstructComponent(SceneObject& object, const ClassInfo& info) {
  if (!info.create) throw std::logic_error(std::string(info.name) + " is abstract");
  void* memory = ::operator new(info.size);
  Component* component = info.create(memory);
  component->GetControlBlock()->memory = static_cast<char*>(memory);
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

// Calls every Awake first, even in hidden objects, and then OnEnable in the visible ones.
void ObjectLifecycle::Enter(SceneObject& root) {
  Ref<SceneObject> self(&root);
  MarkSubtreeOnStage(root);
  for (const Ref<Component>& component : ComponentsInSubtree(root)) {
    if (!component || component->awake) continue;
    component->awake = true;
    CallAndLogErrors(*component, [&] { component->Awake(); });
  }
  if (self) Refresh(root);
}

void ObjectLifecycle::Refresh(SceneObject& root) {
  for (const Ref<Component>& component : ComponentsInSubtree(root))
    if (component) Refresh(*component);
}

// Checks the state again for each component, because the previous call may have hidden the object.
void ObjectLifecycle::Refresh(Component& component) {
  bool wanted = component.enabled && component.awake && component.object && component.object->IsActive();
  if (wanted == component.running) return;
  component.running = wanted;
  Stage::RequestRedraw();
  Stage::InvalidateUpdateOrder();
  if (NeedsStart(component)) Stage::MarkStartPending();
  CallAndLogErrors(component, [&] { wanted ? component.OnEnable() : component.OnDisable(); });
}

void ObjectLifecycle::DestroyObject(SceneObject& root) {
  if (root.dying) return;
  std::vector<EngineObject*> all = ObjectsAndComponentsInSubtree(root);
  for (EngineObject* living : all)
    if (auto* object = dynamic_cast<SceneObject*>(living)) object->dying = true;
  EndHostedActivities(all);
  std::vector<Ref<Component>> components = ComponentsInSubtree(root);
  for (const Ref<Component>& component : components)
    if (component) Refresh(*component);
  for (const Ref<Component>& component : components)
    if (component && component->awake) CallAndLogErrors(*component, [&] { component->OnDestroy(); });
  all = ObjectsAndComponentsInSubtree(root);
  EndHostedActivities(all);  // ends whatever OnDisable and OnDestroy have started
  for (EngineObject* living : all) living->GetControlBlock()->alive = false;
  UnlinkFromParent(root);
  deadObjects.push_back(&root);
}

void ObjectLifecycle::DestroyComponent(Component& component) {
  if (!component.IsAlive() || !component.object || component.object->dying) return;
  SceneObject& object = *component.object;
  EndHostedActivities({&component});
  component.enabled = false;
  Refresh(component);
  if (component.awake) CallAndLogErrors(component, [&] { component.OnDestroy(); });
  EndHostedActivities({&component});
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

void ObjectLifecycle::Reparent(SceneObject& object, SceneObject* parent, const SceneObject* keepPlacementOf) {
  Vec2 position, scale, size;
  float rotation = 0;
  if (keepPlacementOf) {
    position = keepPlacementOf->Position();
    scale = keepPlacementOf->WorldScale();
    size = keepPlacementOf->Size();
    rotation = keepPlacementOf->WorldRotation();
  }
  UnlinkFromParent(object);
  LinkToParent(object, parent);
  if (keepPlacementOf) {
    Vec2 above = parent ? parent->WorldScale() : Vec2(1, 1);
    Vec2 explicitSize = object.explicitSize;
    object.SetSize(size);
    object.explicitSize = explicitSize;
    object.SetScale(Vec2(above.x ? scale.x / above.x : 1, above.y ? scale.y / above.y : 1));
    object.SetWorldRotation(rotation);
    object.SetPosition(position);
  }
  if (!parent || !parent->staged) return;
  // The object may have left the stage before its Start was called. Refresh doesn't notice that.
  Stage::MarkStartPending();
  object.staged ? Refresh(object) : Enter(object);
}

// --- Copying a tree

namespace {
// Allocates memory and a control block for every copy first, so that each Ref can find the copy of its target.
struct TreeCopy {
  std::vector<Life*> originals;

  void Prepare(EngineObject& original, size_t size) {
    Life* life = original.GetControlBlock();
    life->copy = new Life;
    life->copy->memory = static_cast<char*>(::operator new(size));
    originals.push_back(life);
  }
  void Prepare(SceneObject& object) {
    Prepare(object, sizeof(SceneObject));
    for (Component* component : object.Components()) Prepare(*component, component->Class().size);
    for (SceneObject* child : ObjectLifecycle::ChildrenOf(object)) Prepare(*child);
  }
  TreeCopy() { copyingTree = true; }
  ~TreeCopy() {
    copyingTree = false;
    for (Life* life : originals) life->copy = nullptr;
  }
};
}  // namespace

static SceneObject* CopyIntoPreparedMemory(SceneObject& original) {
  auto* copy = new (original.GetControlBlock()->copy->memory) SceneObject(original);
  for (SceneObject* child : ObjectLifecycle::ChildrenOf(original))
    ObjectLifecycle::LinkToParent(*CopyIntoPreparedMemory(*child), copy);
  return copy;
}

static void CopyComponentsInSubtree(SceneObject& original, std::vector<Component*> SceneObject::* list) {
  auto& copy = *reinterpret_cast<SceneObject*>(original.GetControlBlock()->copy->memory);
  for (Component* component : original.Components())
    (copy.*list).push_back(component->Class().copy(component->GetControlBlock()->copy->memory, *component));
  for (SceneObject* child : ObjectLifecycle::ChildrenOf(original)) CopyComponentsInSubtree(*child, list);
}

SceneObject* ObjectLifecycle::CopyTree(const SceneObject& original) {
  auto& source = const_cast<SceneObject&>(original);
  TreeCopy tree;
  tree.Prepare(source);
  SceneObject* copy = CopyIntoPreparedMemory(source);
  CopyComponentsInSubtree(source, &SceneObject::components);
  return copy;
}

Ref<SceneObject> Duplicate(const SceneObject& original, SceneObject* parent) {
  if (ObjectLifecycle::IsDying(original)) return {};
  SceneObject* copy = ObjectLifecycle::CopyTree(original);
  copy->SetActive(true);
  if (!parent) parent = original.Parent();
  if (parent) ObjectLifecycle::Reparent(*copy, parent, parent == original.Parent() ? nullptr : &original);
  return copy;
}
