#include "engine/objects/SceneObject.h"

#include <algorithm>

#include "engine/objects/ObjectLifecycle.h"
#include "engine/objects/Stage.h"

namespace {
int64_t objectsMade = 0;
}

SceneObject::SceneObject(std::string name) : name(std::move(name)), id(++objectsMade) {}

SceneObject::SceneObject(const SceneObject& original)
    : EngineObject(original),
      name(original.name),
      explicitSize(original.explicitSize),
      id(++objectsMade),
      active(original.active),
      rect(original.rect) {}

SceneObject::~SceneObject() {
  for (Component* component : components) ObjectLifecycle::DestructAndFree(component);
  for (SceneObject* child : children) delete child;
}

Ref<SceneObject> SceneObject::Create(std::string name, SceneObject* parent) {
  if (parent && parent->dying) return {};
  auto* object = new SceneObject(std::move(name));
  if (parent) object->SetParent(parent, Keep::LocalTransform);
  return object;
}

std::string SceneObject::Path() const { return parent ? parent->Path() + "/" + name : name; }

bool SceneObject::IsActive() const {
  for (const SceneObject* object = this; object; object = object->parent)
    if (!object->active || object->dying) return false;
  return staged;
}

void SceneObject::SetActive(bool on) {
  if (active == on || dying) return;

  const bool wasShown = IsActive();
  active = on;
  OnRectChanged();
  const bool hasAppearedOrVanished = staged && wasShown != IsActive();
  if (!hasAppearedOrVanished) return;

  Ref<SceneObject> self(this);  // an activity may destroy this object when it's notified
  if (!on) NotifyActivitiesOfHiddenHosts(ObjectLifecycle::ObjectsAndComponentsInSubtree(*this));
  if (self) ObjectLifecycle::Refresh(*this);
}

Ref<SceneObject> SceneObject::Child(size_t index) const { return index < children.size() ? children[index] : nullptr; }

std::vector<Ref<SceneObject>> SceneObject::Children() const { return {children.begin(), children.end()}; }

int SceneObject::SiblingIndex() const {
  if (!parent) return 0;
  return int(std::find(parent->children.begin(), parent->children.end(), this) - parent->children.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  if (!parent) return;
  std::vector<SceneObject*>& siblings = parent->children;
  siblings.erase(siblings.begin() + SiblingIndex());
  siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
  parent->OnRectChanged();
  Stage::InvalidateUpdateOrder();
}

void SceneObject::SetAsLastSibling() {
  if (parent) SetSiblingIndex(int(parent->children.size()));
}

void SceneObject::SetParent(SceneObject* newParent, Keep keep) {
  if (newParent == parent || dying) return;
  const bool isImpossible = newParent && (newParent->dying || newParent->IsInSubtreeOf(*this));
  if (isImpossible) return;

  const SceneObject* keepPlacementOf = keep == Keep::ScreenTransform ? this : nullptr;
  ObjectLifecycle::Reparent(*this, newParent, keepPlacementOf);
}

// If several children have the same name, looks for the rest of the path in each of them.
Ref<SceneObject> SceneObject::Find(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view childName = path.substr(0, slash);
  for (SceneObject* child : children) {
    if (child->name != childName) continue;
    if (slash == path.npos) return child;
    if (Ref<SceneObject> found = child->Find(path.substr(slash + 1))) return found;
  }
  return {};
}

bool SceneObject::IsInSubtreeOf(const SceneObject& other) const {
  for (const SceneObject* object = this; object; object = object->parent)
    if (object == &other) return true;
  return false;
}

Ref<Component> SceneObject::Add(const ClassInfo& info) {
  if (dying) return {};
  Ref<Component> component(ObjectLifecycle::ConstructComponent(*this, info));
  OnRectChanged();
  if (staged) ObjectLifecycle::Enter(*this);  // skips components that are already awake
  return component;
}
