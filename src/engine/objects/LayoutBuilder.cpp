#include "engine/objects/LayoutBuilder.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "engine/objects/ObjectLifecycle.h"

namespace {
using Node = pugi::xml_node;

bool IsElement(const Node& node) { return node.type() == pugi::node_element; }

std::string Trimmed(std::string_view text) {
  size_t begin = text.find_first_not_of(" \n\t");
  if (begin == text.npos) return {};
  return std::string(text.substr(begin, text.find_last_not_of(" \n\t") - begin + 1));
}

std::string EventFieldName(std::string_view attribute) {
  std::string name = "on" + std::string(attribute);
  name[2] = char(std::toupper(name[2]));
  return name;
}

std::map<std::string_view, std::vector<std::string_view>>& Elements() {
  static std::map<std::string_view, std::vector<std::string_view>> elements = {{"object", {}}};
  return elements;
}
std::map<std::string_view, std::string_view>& AttributeComponents() {
  static std::map<std::string_view, std::string_view> components;
  return components;
}

}  // namespace

bool RegisterLayoutElement(std::string_view name, std::vector<std::string_view> components) {
  return Elements().emplace(name, std::move(components)).second;
}
bool RegisterLayoutAttribute(std::string_view name, std::string_view component) {
  return AttributeComponents().emplace(name, component).second;
}

SceneObject* LayoutBuilder::Build(const std::string& name) {
  SceneObject* root = BuildFromFile(name, "", nullptr);
  try {
    ResolveReferences();
    BindActions();
  } catch (...) {
    delete root;
    throw;
  }
  return root;
}

SceneObject* LayoutBuilder::BuildFromFile(const std::string& name, const std::string& overridingComponent,
                                          SceneObject* parent) {
  auto file = LayoutFile::Read(name);
  if (std::find(filesBeingBuilt.begin(), filesBeingBuilt.end(), name) != filesBeingBuilt.end())
    file->Fail(file->document.document_element(), "the template uses itself");
  filesBeingBuilt.push_back(name);
  Scope& scope = *scopes.emplace_back(std::make_unique<Scope>(Scope{file, overridingComponent}));
  SceneObject* root = BuildElement(scope, file->document.document_element(), parent, true);
  filesBeingBuilt.pop_back();
  return root;
}

SceneObject* LayoutBuilder::BuildElement(Scope& scope, const Node& node, SceneObject* parent, bool isRoot) {
  if (std::string_view(node.name()) == "use") return BuildUse(scope, node, parent, isRoot);
  auto element = Elements().find(node.name());
  if (element == Elements().end()) scope.file->Fail(node, "there is no element called " + std::string(node.name()));

  auto* object = new SceneObject(Value(scope, node, node.attribute("name").as_string()));
  if (isRoot && object->name.empty()) object->name = scope.file->name.substr(scope.file->name.rfind('/') + 1);
  ObjectLifecycle::LinkToParent(*object, parent);
  scopeOfObject[object] = &scope;
  try {
    std::string listed = Value(scope, node, node.attribute("component").as_string());
    for (std::string_view name : SplitAtWhitespace(listed)) AddComponent(scope, node, *object, name);
    for (std::string_view name : element->second) AddComponent(scope, node, *object, name);
    if (isRoot && !scope.overridingComponent.empty() && !scope.overridden)
      AddComponent(scope, node, *object, scope.overridingComponent);
    ApplyAttributes(scope, node, *object, object);
    BuildChildren(scope, node, *object);
  } catch (...) {
    if (!parent) delete object;
    throw;
  }
  return object;
}

// Builds the template that a <use> names, with the changes and additions of the <use>. If this <use> is the root of its
// file, as in a dialog based on another dialog, a <use> of that file may name a component, too. That component replaces
// the one named here if it's derived from it, and is added if not.
SceneObject* LayoutBuilder::BuildUse(Scope& scope, const Node& node, SceneObject* parent, bool isRoot) {
  std::string name = Value(scope, node, node.attribute("template").as_string());
  if (name.empty()) scope.file->Fail(node, "<use> needs a template");
  if (!LayoutFile::Exists(name)) scope.file->Fail(node, "there is no layout file " + name + ".xml");

  std::string component = Value(scope, node, node.attribute("component").as_string());
  if (isRoot && !scope.overridingComponent.empty()) {
    const ClassInfo *own = FindClass(component), *wanted = FindClass(scope.overridingComponent);
    scope.overridden = component.empty() || (own && wanted && DerivesFrom(*wanted, *own));
    if (scope.overridden) component = scope.overridingComponent;
  }
  const size_t builtBefore = built.size();
  SceneObject* root = BuildFromFile(name, component, parent);
  if (isRoot && !scope.overridingComponent.empty() && !scope.overridden)
    AddComponent(scope, node, *root, scope.overridingComponent);

  if (auto ownName = node.attribute("name")) root->name = Value(scope, node, ownName.as_string());
  scopeOfObject[root] = &scope;
  for (auto& component : built | std::views::drop(builtBefore))
    if (component->component->object == root) component->users.push_back(&scope);
  ApplyAttributes(scope, node, *root, parent);
  BuildChildren(scope, node, *root);
  return root;
}

void LayoutBuilder::BuildChildren(Scope& scope, const Node& node, SceneObject& object) {
  for (const Node& child : node.children()) {
    if (child.type() == pugi::node_pcdata) scope.file->Fail(child, "text is only allowed in attributes");
    if (!IsElement(child)) continue;
    std::string_view kind = child.name();
    if (kind == "repeat") BuildRepeat(scope, child, object);
    else if (kind == "part") OverrideTemplatePart(scope, child, object);
    else if (kind == "list") FillListField(scope, child, object);
    else if (kind == "component") AddExtraComponent(scope, child, object);
    else BuildElement(scope, child, &object, false);
  }
}

void LayoutBuilder::BuildRepeat(Scope& scope, const Node& node, SceneObject& object) {
  int count = node.attribute("count").as_int(-1), first = node.attribute("from").as_int(0);
  if (count < 0) scope.file->Fail(node, "<repeat> needs a count");
  std::string variable = node.attribute("as").as_string("i");
  for (int i = first; i < first + count; ++i) {
    scope.variables[variable] = std::to_string(i);
    BuildChildren(scope, node, object);
  }
  scope.variables.erase(variable);
}

void LayoutBuilder::OverrideTemplatePart(Scope& scope, const Node& node, SceneObject& object) {
  std::string path = Value(scope, node, node.attribute("path").as_string());
  Ref<SceneObject> part = object.Find(path);
  if (!part) scope.file->Fail(node, "the template has no part " + path);
  ApplyAttributes(scope, node, *part, part.Get());
  BuildChildren(scope, node, *part);
}

void LayoutBuilder::FillListField(Scope& scope, const Node& node, SceneObject& object) {
  std::string name = node.attribute("field").as_string();
  for (Component* component : object.Components()) {
    const FieldInfo* field = FindField(component->Class(), name);
    if (!field || field->kind != FieldInfo::Kind::Records) continue;
    field->clear(*component);
    for (const Node& item : node.children()) {
      if (std::string_view(item.name()) != "item") scope.file->Fail(item, "<list> can only contain <item> elements");
      std::map<std::string, std::string> texts;
      for (const auto& attribute : item.attributes()) texts[attribute.name()] = Value(scope, item, attribute.value());
      try {
        field->addRecord(*component, texts);
      } catch (const ValueError& error) {
        scope.file->Fail(item, error.what());
      }
    }
    return;
  }
  scope.file->Fail(node, "no component here has a list called " + name);
}

void LayoutBuilder::AddExtraComponent(Scope& scope, const Node& node, SceneObject& object) {
  BuiltComponent& added = AddComponent(scope, node, object, Value(scope, node, node.attribute("type").as_string()));
  for (const auto& attribute : node.attributes()) {
    std::string name = attribute.name(), value = Value(scope, node, attribute.value());
    if (name != "type" && !ApplyAttributeToComponent(scope, node, object, added, name, value, &object))
      scope.file->Fail(node, std::string(added.component->Class().name) + " has no field " + name);
  }
}

LayoutBuilder::BuiltComponent& LayoutBuilder::AddComponent(Scope& scope, const Node& node, SceneObject& object,
                                                           std::string_view name) {
  const ClassInfo* info = FindClass(name);
  if (!info) scope.file->Fail(node, "there is no component called " + std::string(name));
  bool isOverriding = scope.overridingComponent == name;
  if (!scope.overridingComponent.empty() && !scope.overridden && !isOverriding) {
    const ClassInfo* overriding = FindClass(scope.overridingComponent);
    if (overriding && DerivesFrom(*overriding, *info)) {
      info = overriding;
      scope.overridden = true;
    }
  }
  if (isOverriding) scope.overridden = true;
  auto entry = std::make_unique<BuiltComponent>();
  entry->component = ObjectLifecycle::ConstructComponent(object, *info);
  entry->scope = &scope;
  entry->node = node;
  return *built.emplace_back(std::move(entry));
}

// --- Attributes

void LayoutBuilder::ApplyAttributes(Scope& scope, const Node& node, SceneObject& object,
                                    SceneObject* actionSearchStart) {
  static const std::set<std::string_view> read = {"name", "component", "template", "path"};
  std::set<std::string> seen;
  for (const auto& attribute : node.attributes()) {
    std::string name = attribute.name();
    if (!seen.insert(name).second) scope.file->Fail(node, name + " is given twice");
    if (read.contains(name)) continue;
    std::string value = Value(scope, node, attribute.value());
    try {
      if (ApplyObjectAttribute(object, name, value)) continue;
    } catch (const ValueError& error) {
      scope.file->Fail(node, name + ": " + error.what());
    }
    bool known = false;
    for (Component* component : std::vector(object.Components()))
      if ((known = ApplyAttributeToComponent(scope, node, object, *Find(*component), name, value, actionSearchStart)))
        break;
    if (known) continue;
    auto bringsAlong = AttributeComponents().find(name);
    if (bringsAlong != AttributeComponents().end()) {
      BuiltComponent& added = AddComponent(scope, node, object, bringsAlong->second);
      known = ApplyAttributeToComponent(scope, node, object, added, name, value, actionSearchStart);
    }
    if (!known) scope.file->Fail(node, "unknown attribute " + name);
  }
}

bool LayoutBuilder::ApplyAttributeToComponent(Scope& scope, const Node& node, SceneObject& object,
                                              BuiltComponent& target, const std::string& attribute,
                                              const std::string& value, SceneObject* actionSearchStart) {
  const ClassInfo& info = target.component->Class();
  const FieldInfo* field = FindField(info, attribute);
  // The attribute for the event `onClick` is "click". Events that don't start with "on" keep their name.
  if (!field || (field->kind == FieldInfo::Kind::Event && attribute.starts_with("on")))
    field = FindField(info, EventFieldName(attribute));
  if (!field || field->kind == FieldInfo::Kind::Records) return false;
  target.filled.emplace_back(field->name);
  if (field->kind == FieldInfo::Kind::Value) {
    try {
      field->read(*target.component, value);
    } catch (const ValueError& error) {
      scope.file->Fail(node, attribute + ": " + error.what());
    }
  } else if (field->kind == FieldInfo::Kind::Event) {
    EventBase* event = field->event(*target.component);
    // The actions of a <use> replace those of the template.
    std::erase_if(actions, [&](const PendingAction& action) { return action.event == event; });
    actions.push_back({event, &object, actionSearchStart ? actionSearchStart : &object, &scope, node, value});
  } else {
    std::erase_if(paths, [&](const PendingReference& path) { return path.owner == &target && path.field == field; });
    paths.push_back({&target, field, &scope, node, value});
  }
  return true;
}

// Searches backwards, because a scene has thousands of components, and we usually want one of the last.
LayoutBuilder::BuiltComponent* LayoutBuilder::Find(const Component& component) {
  for (auto& entry : built | std::views::reverse)
    if (entry->component == &component) return entry.get();
  return nullptr;
}

// Returns the text with all variables of repeats replaced, such as {i}.
std::string LayoutBuilder::Value(Scope& scope, const Node& node, const char* text) {
  std::string value = text;
  for (const auto& [name, number] : scope.variables) {
    std::string mark = "{" + name + "}";
    for (size_t at = value.find(mark); at != value.npos; at = value.find(mark, at))
      value.replace(at, mark.size(), number);
  }
  return value;
}

// --- References

void LayoutBuilder::ResolveReferences() {
  for (const PendingReference& reference : paths) ResolveReferenceByPath(reference);
  for (auto& target : built)
    for (const FieldInfo& field : FieldsOf(target->component->Class()))
      if (field.kind == FieldInfo::Kind::Reference && std::ranges::count(target->filled, field.name) == 0)
        ResolveReferenceByName(*target, field);
}

// Searches level by level, so that the nearest object wins.
void LayoutBuilder::ResolveReferenceByName(BuiltComponent& target, const FieldInfo& field) {
  std::vector<SceneObject*> level = {target.component->object.Get()};
  while (!level.empty()) {
    std::vector<SceneObject*> below;
    SceneObject* found = nullptr;
    for (SceneObject* object : level)
      for (SceneObject* child : ObjectLifecycle::ChildrenOf(*object)) {
        below.push_back(child);
        Scope* writer = scopeOfObject[child];
        bool isSeen = writer == target.scope || std::ranges::count(target.users, writer) > 0;
        if (child->name != field.name || !isSeen) continue;
        if (found)
          target.scope->file->Fail(target.node,
                                   "two objects are called " + std::string(field.name) + ", so give a path");
        found = child;
      }
    if (found && field.refer(*target.component, *found)) return;
    level = std::move(below);
  }
  const std::string owner(target.component->Class().name);
  if (field.required)
    target.scope->file->Fail(target.node, owner + " needs an object called " + std::string(field.name));
}

// A path is "card/title", "tiles/*", "this" or "none". A list can have several paths.
void LayoutBuilder::ResolveReferenceByPath(const PendingReference& reference) {
  Component& component = *reference.owner->component;
  const FieldInfo& field = *reference.field;
  if (reference.path == "none") return;
  if (field.clear) field.clear(component);
  for (std::string_view path : SplitAtWhitespace(reference.path)) {
    std::vector<Ref<SceneObject>> targets;
    bool all = path.ends_with("*");
    if (all) path.remove_suffix(path.ends_with("/*") ? 2 : 1);
    // Looks below the component's object first, then below its ancestors.
    for (SceneObject* from = component.object.Get(); from && targets.empty(); from = from->Parent()) {
      Ref<SceneObject> found = path == "this" || path.empty() ? from : from->Find(path);
      if (found && all) targets = found->Children();
      else if (found) targets = {found};
    }
    size_t filled = 0;
    for (const Ref<SceneObject>& target : targets) filled += field.refer(component, *target);
    if (filled || all) continue;
    const std::string wanted(field.name), place(path);
    reference.scope->file->Fail(reference.node, "nothing at " + place + " can be used for " + wanted);
  }
}

// --- Actions

void LayoutBuilder::BindActions() {
  std::set<EventBase*> replaced;
  for (const PendingAction& action : actions) {
    if (replaced.insert(action.event).second) action.event->ClearLayoutActions();
    std::string_view rest = action.text;
    while (!rest.empty()) {
      size_t end = std::min(rest.find(';'), rest.size());
      std::string one = Trimmed(rest.substr(0, end));
      if (!one.empty()) action.event->Bind(ParseAction(action, one));
      rest.remove_prefix(std::min(end + 1, rest.size()));
    }
  }
}

LayoutAction LayoutBuilder::ParseAction(const PendingAction& action, std::string text) {
  LayoutAction result;
  if (size_t bracket = text.find('('); bracket != text.npos) {
    if (text.back() != ')') action.scope->file->Fail(action.node, "a closing bracket is missing in " + text);
    std::string argument = text.substr(bracket + 1, text.size() - bracket - 2);
    if (argument == "self") result.argument = ActionArgument::Object(action.object);
    else if (!argument.empty()) result.argument = ActionArgument::Literal(argument);
    text.resize(bracket);
  }

  SceneObject* from = action.searchFrom;
  if (size_t dot = text.find('.'); dot != text.npos) {
    Ref<SceneObject> named = FindNearestByName(from, text.substr(0, dot));
    if (!named) action.scope->file->Fail(action.node, "there is no object called " + text.substr(0, dot));
    text = text.substr(dot + 1);
    from = named.Get();
    using Verb = LayoutAction::Verb;
    static const std::map<std::string, Verb> verbs = {
        {"Show", Verb::Show}, {"Hide", Verb::Hide}, {"Toggle", Verb::Toggle}, {"Play", Verb::Play}};
    bool hasOwn = std::any_of(from->Components().begin(), from->Components().end(),
                              [&](Component* component) { return FindAction(component->Class(), text); });
    if (auto verb = verbs.find(text); verb != verbs.end() && !hasOwn) {
      result.object = named;
      result.verb = verb->second;
      return result;
    }
  }

  for (SceneObject* object = from; object; object = object->Parent())
    for (Component* component : object->Components())
      if (const ActionInfo* operation = FindAction(component->Class(), text)) {
        bool fits =
            result.argument ? operation->callWithArgument != nullptr : operation->call || action.event->HasArgument();
        if (!fits)
          action.scope->file->Fail(action.node, text + (result.argument ? " takes no argument" : " needs an argument"));
        result.component = component;
        result.operation = operation;
        return result;
      }
  action.scope->file->Fail(action.node, "no component here or in a parent has the action " + text);
}

// Searches the object and its descendants, nearest first, then does the same for each ancestor.
Ref<SceneObject> LayoutBuilder::FindNearestByName(SceneObject* from, std::string_view name) {
  for (SceneObject* object = from; object; object = object->Parent()) {
    if (object->name == name) return object;
    std::vector<SceneObject*> level = {object};
    while (!level.empty()) {
      std::vector<SceneObject*> below;
      for (SceneObject* parent : level)
        for (SceneObject* child : ObjectLifecycle::ChildrenOf(*parent)) {
          if (child->name == name) return child;
          below.push_back(child);
        }
      level = std::move(below);
    }
  }
  return {};
}
