#include "engine/objects/layouts/LayoutReferences.h"

#include <algorithm>

#include "engine/objects/ObjectLifecycle.h"

void LayoutReferences::AddObject(const SceneObject& object, const LayoutElement& element) {
  scopeOfObject[&object] = element.scope;
}

void LayoutReferences::AddComponent(Component& component, const LayoutElement& element) {
  owners.push_back({.component = &component, .element = element});
}

void LayoutReferences::ShareTemplateRoot(const SceneObject& root, const LayoutElement& use) {
  scopeOfObject[&root] = use.scope;
  for (const Component* component : root.Components()) Find(*component).users.push_back(use.scope);
}

void LayoutReferences::SetPath(const Component& component, const FieldInfo& field, const LayoutElement& element,
                               std::string path) {
  std::vector<GivenPath>& paths = Find(component).paths;
  std::erase_if(paths, [&](const GivenPath& given) { return given.field == &field; });
  paths.push_back({.field = &field, .element = element, .path = std::move(path)});
}

// Searches backwards, because a scene has thousands of components, and we usually want one of the last.
LayoutReferences::Owner& LayoutReferences::Find(const Component& component) {
  return *std::find_if(owners.rbegin(), owners.rend(),
                       [&](const Owner& owner) { return owner.component == &component; });
}

// --- By path

// Looks below `start` first, then below its ancestors. A path such as "tiles/*" stands for all children of an object,
// so the search skips objects without children. "*" alone stands for the children of `start`, even if there are none.
static std::vector<Ref<SceneObject>> FindObjectsByPath(SceneObject* start, std::string_view path) {
  if (path == "this") return {start};
  if (path == "*" || path == "this/*") return start->Children();

  const bool wantsChildren = path.ends_with("*");
  if (wantsChildren) path.remove_suffix(path.ends_with("/*") ? 2 : 1);
  for (SceneObject* ancestor = start; ancestor; ancestor = ancestor->Parent()) {
    const Ref<SceneObject> found = ancestor->Find(path);
    if (!found) continue;
    if (!wantsChildren) return {found};
    std::vector<Ref<SceneObject>> children = found->Children();
    if (!children.empty()) return children;
  }
  return {};
}

// Returns false if nothing at the path suits the field.
static bool FillFromPath(Component& component, const FieldInfo& field, std::string_view path) {
  bool isFilled = false;
  for (const Ref<SceneObject>& object : FindObjectsByPath(component.object.Get(), path)) {
    const bool isSuitable = field.refer(component, *object);
    if (isSuitable) isFilled = true;
  }
  return isFilled;
}

// A path is "card/title", "tiles/*", "this" or "none". A list can have several paths.
static void FillFromPaths(Component& component, const FieldInfo& field, const LayoutElement& element,
                          std::string_view paths) {
  if (paths == "none") return;
  if (field.clear) field.clear(component);
  for (std::string_view path : SplitAtWhitespace(paths)) {
    const bool isFilled = FillFromPath(component, field, path);
    const bool mayBeEmpty = path.ends_with("*");
    if (isFilled || mayBeEmpty) continue;
    const std::string where(path);
    const std::string wanted(field.name);
    element.Fail("nothing at " + where + " can be used for " + wanted);
  }
}

void LayoutReferences::FillAll() {
  for (const Owner& owner : owners) {
    for (const GivenPath& given : owner.paths) FillFromPaths(*owner.component, *given.field, given.element, given.path);
  }
  for (const Owner& owner : owners) {
    for (const FieldInfo& field : FieldsOf(owner.component->Class())) {
      if (field.kind != FieldInfo::Kind::Reference) continue;
      const bool hasPath = std::ranges::count(owner.paths, &field, &GivenPath::field) > 0;
      if (!hasPath) FillByName(owner, field);
    }
  }
}

// --- By name

// Searches level by level, so that the nearest object wins. An object without the component that the field needs
// doesn't count, so the search goes on below it.
void LayoutReferences::FillByName(const Owner& owner, const FieldInfo& field) {
  std::vector<SceneObject*> level = ObjectLifecycle::ChildrenOf(*owner.component->object);
  while (!level.empty()) {
    if (SceneObject* found = FindNamedObject(level, owner, field)) {
      const bool isFilled = field.refer(*owner.component, *found);
      if (isFilled) return;
    }
    level = ObjectLifecycle::ChildrenOfAll(level);
  }

  if (!field.required) return;
  const std::string className(owner.component->Class().name);
  owner.element.Fail(className + " needs an object called " + std::string(field.name));
}

// Returns null if none of the candidates has the field's name.
SceneObject* LayoutReferences::FindNamedObject(const std::vector<SceneObject*>& candidates, const Owner& owner,
                                               const FieldInfo& field) const {
  SceneObject* found = nullptr;
  for (SceneObject* candidate : candidates) {
    if (candidate->name != field.name || !CanReferTo(owner, *candidate)) continue;
    if (found) owner.element.Fail("two objects are called " + std::string(field.name) + ", so give a path");
    found = candidate;
  }
  return found;
}

bool LayoutReferences::CanReferTo(const Owner& owner, const SceneObject& candidate) const {
  const LayoutScope* scope = scopeOfObject.at(&candidate);
  return scope == owner.element.scope || std::ranges::count(owner.users, scope) > 0;
}
