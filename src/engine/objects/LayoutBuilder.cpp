#include "engine/objects/LayoutBuilder.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "engine/objects/ObjectLifecycle.h"

namespace {
using Node = pugi::xml_node;

bool IsElement(const Node& node) { return node.type() == pugi::node_element; }

std::string Trimmed(std::string_view text) {
  const size_t first = text.find_first_not_of(" \n\t");
  if (first == text.npos) return {};
  const size_t last = text.find_last_not_of(" \n\t");
  return std::string(text.substr(first, last - first + 1));
}

// Returns "onClick" for "click".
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

std::vector<SceneObject*> ChildrenOfAll(const std::vector<SceneObject*>& parents) {
  std::vector<SceneObject*> all;
  for (const SceneObject* parent : parents) {
    const std::vector<SceneObject*>& children = ObjectLifecycle::ChildrenOf(*parent);
    all.insert(all.end(), children.begin(), children.end());
  }
  return all;
}
}  // namespace

bool RegisterLayoutElement(std::string_view name, std::vector<std::string_view> components) {
  return Elements().emplace(name, std::move(components)).second;
}
bool RegisterLayoutAttribute(std::string_view name, std::string_view component) {
  return AttributeComponents().emplace(name, component).second;
}

SceneObject* LayoutBuilder::Build(const std::string& name) {
  SceneObject* root = BuildFromFile(name, /*overridingComponent=*/"", /*parent=*/nullptr);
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
  const std::shared_ptr<LayoutFile> file = LayoutFile::Read(name);
  const Node rootNode = file->document.document_element();
  const bool usesItself = std::ranges::count(filesBeingBuilt, name) > 0;
  if (usesItself) file->Fail(rootNode, "the template uses itself");

  filesBeingBuilt.push_back(name);
  Scope& scope = *scopes.emplace_back(std::make_unique<Scope>(Scope{file, overridingComponent}));
  SceneObject* root = BuildElement(scope, rootNode, parent, /*isRoot=*/true);
  filesBeingBuilt.pop_back();  // not needed after an error, because that ends the whole build
  return root;
}

SceneObject* LayoutBuilder::BuildElement(Scope& scope, const Node& node, SceneObject* parent, bool isRoot) {
  if (std::string_view(node.name()) == "use") return BuildUse(scope, node, parent, isRoot);
  const auto element = Elements().find(node.name());
  if (element == Elements().end()) scope.file->Fail(node, "there is no element called " + std::string(node.name()));
  const std::vector<std::string_view>& usualComponents = element->second;

  SceneObject* object = CreateObject(scope, node, parent, isRoot);
  try {
    // If several components know an attribute, it goes to the first. So the components that the file lists come first.
    const std::string listedComponents = ReadAttribute(scope, node, "component");
    for (std::string_view name : SplitAtWhitespace(listedComponents)) AddComponent(scope, node, *object, name);
    for (std::string_view name : usualComponents) AddComponent(scope, node, *object, name);
    if (isRoot) AddUnusedOverridingComponent(scope, node, *object);
    ApplyAttributes(scope, node, *object, *object);
    BuildChildren(scope, node, *object);
  } catch (...) {
    if (!parent) delete object;  // otherwise, it's deleted with its parent
    throw;
  }
  return object;
}

SceneObject* LayoutBuilder::CreateObject(Scope& scope, const Node& node, SceneObject* parent, bool isRoot) {
  auto* object = new SceneObject(ReadAttribute(scope, node, "name"));
  if (isRoot && object->name.empty()) object->name = scope.file->name.substr(scope.file->name.rfind('/') + 1);
  ObjectLifecycle::LinkToParent(*object, parent);
  scopeOfObject[object] = &scope;
  return object;
}

// Builds the template that a <use> names, with the changes and additions of the <use>.
SceneObject* LayoutBuilder::BuildUse(Scope& scope, const Node& node, SceneObject* parent, bool isRoot) {
  const std::string name = ReadAttribute(scope, node, "template");
  if (name.empty()) scope.file->Fail(node, "<use> needs a template");
  if (!LayoutFile::Exists(name)) scope.file->Fail(node, "there is no layout file " + name + ".xml");

  std::string component = ReadAttribute(scope, node, "component");
  if (isRoot) component = ChooseTemplateComponent(scope, component);

  const size_t builtBefore = built.size();
  SceneObject* root = BuildFromFile(name, component, parent);
  std::unique_ptr<SceneObject> orphan(parent ? nullptr : root);  // deletes the object if this <use> has a mistake
  if (isRoot) AddUnusedOverridingComponent(scope, node, *root);

  if (auto ownName = node.attribute("name")) root->name = ReplaceVariables(scope, ownName.as_string());
  ShareTemplateRoot(*root, scope, builtBefore);

  // The actions of a <use> belong to this file, so search for them above the template's own components.
  SceneObject& actionSearchStart = parent ? *parent : *root;
  ApplyAttributes(scope, node, *root, actionSearchStart);
  BuildChildren(scope, node, *root);
  orphan.release();
  return root;
}

// Returns the component that a template's root gets if the <use> of that template is itself the root of a file, as in a
// dialog based on another dialog. A <use> of that file may name a component, too. That component replaces
// `ownComponent` if it's derived from it, and is added later if not.
std::string LayoutBuilder::ChooseTemplateComponent(Scope& scope, const std::string& ownComponent) {
  if (scope.overridingComponent.empty()) return ownComponent;

  const ClassInfo* own = FindClass(ownComponent);
  const ClassInfo* overriding = FindClass(scope.overridingComponent);
  const bool replacesOwn = own && overriding && DerivesFrom(*overriding, *own);
  scope.isOverridingUsed = ownComponent.empty() || replacesOwn;
  return scope.isOverridingUsed ? scope.overridingComponent : ownComponent;
}

// Without a path, a field in the file with the <use> can refer to the template's root, but not to the objects inside
// it. In return, the root's own fields can refer to objects of that file.
void LayoutBuilder::ShareTemplateRoot(SceneObject& root, Scope& scope, size_t builtBefore) {
  scopeOfObject[&root] = &scope;
  for (const auto& added : built | std::views::drop(builtBefore))
    if (added->component->object == &root) added->users.push_back(&scope);
}

void LayoutBuilder::BuildChildren(Scope& scope, const Node& node, SceneObject& object) {
  for (const Node& child : node.children()) {
    if (child.type() == pugi::node_pcdata) scope.file->Fail(child, "text is only allowed in attributes");
    if (!IsElement(child)) continue;

    const std::string_view kind = child.name();
    if (kind == "repeat") BuildRepeat(scope, child, object);
    else if (kind == "part") OverrideTemplatePart(scope, child, object);
    else if (kind == "list") FillListField(scope, child, object);
    else if (kind == "component") AddExtraComponent(scope, child, object);
    else BuildElement(scope, child, &object, /*isRoot=*/false);
  }
}

// A <repeat> inside another needs a variable of its own (`as`), because the inner one erases it at the end.
void LayoutBuilder::BuildRepeat(Scope& scope, const Node& node, SceneObject& object) {
  const int count = node.attribute("count").as_int(-1);
  if (count < 0) scope.file->Fail(node, "<repeat> needs a count");

  const int first = node.attribute("from").as_int(0);
  const std::string variable = node.attribute("as").as_string("i");
  for (int i = first; i < first + count; ++i) {
    scope.variables[variable] = std::to_string(i);
    BuildChildren(scope, node, object);
  }
  scope.variables.erase(variable);
}

void LayoutBuilder::OverrideTemplatePart(Scope& scope, const Node& node, SceneObject& object) {
  const std::string path = ReadAttribute(scope, node, "path");
  const Ref<SceneObject> part = object.Find(path);
  if (!part) scope.file->Fail(node, "the template has no part " + path);
  ApplyAttributes(scope, node, *part, *part);
  BuildChildren(scope, node, *part);
}

// A <list> in a <use> replaces the items of the template.
void LayoutBuilder::FillListField(Scope& scope, const Node& node, SceneObject& object) {
  const std::string name = node.attribute("field").as_string();
  for (Component* component : object.Components()) {
    const FieldInfo* field = FindField(component->Class(), name);
    const bool isList = field && field->kind == FieldInfo::Kind::Records;
    if (!isList) continue;

    field->clear(*component);
    for (const Node& item : node.children()) AddListItem(scope, item, *component, *field);
    return;
  }
  scope.file->Fail(node, "no component here has a list called " + name);
}

void LayoutBuilder::AddListItem(Scope& scope, const Node& item, Component& component, const FieldInfo& list) {
  if (std::string_view(item.name()) != "item") scope.file->Fail(item, "<list> can only contain <item> elements");
  std::map<std::string, std::string> texts;
  for (const auto& attribute : item.attributes()) texts[attribute.name()] = ReplaceVariables(scope, attribute.value());
  try {
    list.addRecord(component, texts);
  } catch (const ValueError& error) {
    scope.file->Fail(item, error.what());
  }
}

void LayoutBuilder::AddExtraComponent(Scope& scope, const Node& node, SceneObject& object) {
  BuiltComponent& added = AddComponent(scope, node, object, ReadAttribute(scope, node, "type"));
  for (const auto& xmlAttribute : node.attributes()) {
    const std::string name = xmlAttribute.name();
    if (name == "type") continue;
    const Attribute attribute{.scope = scope,
                              .node = node,
                              .object = object,
                              .actionSearchStart = object,
                              .name = name,
                              .value = ReplaceVariables(scope, xmlAttribute.value())};
    const bool isKnown = ApplyToComponent(attribute, added);
    if (!isKnown) scope.file->Fail(node, std::string(added.component->Class().name) + " has no field " + name);
  }
}

void LayoutBuilder::AddUnusedOverridingComponent(Scope& scope, const Node& node, SceneObject& root) {
  const bool isUnused = !scope.overridingComponent.empty() && !scope.isOverridingUsed;
  if (isUnused) AddComponent(scope, node, root, scope.overridingComponent);
}

// Returns the named class, or the scope's overriding component if that is derived from it. Only does so once, because
// the overriding component is then marked as used.
const ClassInfo& LayoutBuilder::ChooseClass(Scope& scope, const Node& node, std::string_view name) {
  const ClassInfo* named = FindClass(name);
  if (!named) scope.file->Fail(node, "there is no component called " + std::string(name));
  if (scope.isOverridingUsed) return *named;

  const ClassInfo* overriding = FindClass(scope.overridingComponent);
  const bool replacesNamed = overriding && (overriding == named || DerivesFrom(*overriding, *named));
  if (!replacesNamed) return *named;
  scope.isOverridingUsed = true;
  return *overriding;
}

LayoutBuilder::BuiltComponent& LayoutBuilder::AddComponent(Scope& scope, const Node& node, SceneObject& object,
                                                           std::string_view name) {
  const ClassInfo& info = ChooseClass(scope, node, name);
  auto entry = std::make_unique<BuiltComponent>();
  entry->component = ObjectLifecycle::ConstructComponent(object, info);
  entry->scope = &scope;
  entry->node = node;
  return *built.emplace_back(std::move(entry));
}

// --- Attributes

void LayoutBuilder::ApplyAttributes(Scope& scope, const Node& node, SceneObject& object,
                                    SceneObject& actionSearchStart) {
  static const std::set<std::string_view> readElsewhere = {"name", "component", "template", "path"};
  std::set<std::string> seen;
  for (const auto& xmlAttribute : node.attributes()) {
    const std::string name = xmlAttribute.name();
    const bool isNew = seen.insert(name).second;
    if (!isNew) scope.file->Fail(node, name + " is given twice");
    if (readElsewhere.contains(name)) continue;

    const std::string value = ReplaceVariables(scope, xmlAttribute.value());
    const bool isKnown = Apply({scope, node, object, actionSearchStart, name, value});
    if (!isKnown) scope.file->Fail(node, "unknown attribute " + name);
  }
}

// Applies the attribute to the object, or else to the first component that knows it. If there is none, adds the
// component that belongs to the attribute. Returns false if the attribute is unknown.
bool LayoutBuilder::Apply(const Attribute& attribute) {
  try {
    if (ApplyObjectAttribute(attribute.object, attribute.name, attribute.value)) return true;
  } catch (const ValueError& error) {
    attribute.scope.file->Fail(attribute.node, attribute.name + ": " + error.what());
  }
  for (const Component* component : attribute.object.Components())
    if (ApplyToComponent(attribute, *Find(*component))) return true;

  const auto ownComponent = AttributeComponents().find(attribute.name);
  if (ownComponent == AttributeComponents().end()) return false;
  BuiltComponent& added = AddComponent(attribute.scope, attribute.node, attribute.object, ownComponent->second);
  return ApplyToComponent(attribute, added);
}

// The attribute for the event `onClick` is "click", and "onClick" itself is unknown, so there's only one spelling.
// Events that don't start with "on" keep their name.
static const FieldInfo* FindFieldOfAttribute(const ClassInfo& info, const std::string& attribute) {
  const FieldInfo* field = FindField(info, attribute);
  const bool isFullEventName = field && field->kind == FieldInfo::Kind::Event && attribute.starts_with("on");
  if (!field || isFullEventName) return FindField(info, EventFieldName(attribute));
  return field;
}

// Returns false if the component has no such field. If a <use> sets a field again, this replaces what the template has
// set. References and actions are only noted for now, because the objects they name may not have been built yet.
bool LayoutBuilder::ApplyToComponent(const Attribute& attribute, BuiltComponent& target) {
  const FieldInfo* field = FindFieldOfAttribute(target.component->Class(), attribute.name);
  if (!field || field->kind == FieldInfo::Kind::Records) return false;

  target.filled.emplace_back(field->name);
  if (field->kind == FieldInfo::Kind::Value) ReadValue(attribute, *target.component, *field);
  else if (field->kind == FieldInfo::Kind::Event) NoteActions(attribute, field->event(*target.component));
  else NoteReference(attribute, target, *field);
  return true;
}

void LayoutBuilder::ReadValue(const Attribute& attribute, Component& component, const FieldInfo& field) {
  try {
    field.read(component, attribute.value);
  } catch (const ValueError& error) {
    attribute.scope.file->Fail(attribute.node, attribute.name + ": " + error.what());
  }
}

void LayoutBuilder::NoteActions(const Attribute& attribute, EventBase* event) {
  std::erase_if(actions, [&](const PendingAction& action) { return action.event == event; });
  actions.push_back({.event = event,
                     .object = &attribute.object,
                     .searchStart = &attribute.actionSearchStart,
                     .scope = &attribute.scope,
                     .node = attribute.node,
                     .text = attribute.value});
}

void LayoutBuilder::NoteReference(const Attribute& attribute, BuiltComponent& target, const FieldInfo& field) {
  std::erase_if(references, [&](const PendingReference& reference) {
    return reference.owner == &target && reference.field == &field;
  });
  references.push_back(
      {.owner = &target, .field = &field, .scope = &attribute.scope, .node = attribute.node, .path = attribute.value});
}

// Searches backwards, because a scene has thousands of components, and we usually want one of the last.
LayoutBuilder::BuiltComponent* LayoutBuilder::Find(const Component& component) {
  for (const auto& entry : built | std::views::reverse)
    if (entry->component == &component) return entry.get();
  return nullptr;
}

// Replaces the variables of repeats, such as {i}.
std::string LayoutBuilder::ReplaceVariables(const Scope& scope, std::string text) {
  for (const auto& [name, value] : scope.variables) {
    const std::string placeholder = "{" + name + "}";
    for (size_t start = text.find(placeholder); start != text.npos; start = text.find(placeholder, start))
      text.replace(start, placeholder.size(), value);
  }
  return text;
}

std::string LayoutBuilder::ReadAttribute(const Scope& scope, const Node& node, const char* name) {
  return ReplaceVariables(scope, node.attribute(name).as_string());
}

// --- References

void LayoutBuilder::ResolveReferences() {
  for (const PendingReference& reference : references) ResolveReferenceByPath(reference);
  for (const auto& target : built) {
    for (const FieldInfo& field : FieldsOf(target->component->Class())) {
      if (field.kind != FieldInfo::Kind::Reference) continue;
      const bool isFilled = std::ranges::count(target->filled, field.name) > 0;
      if (!isFilled) ResolveReferenceByName(*target, field);
    }
  }
}

// Searches level by level, so that the nearest object wins. An object without the component that the field needs
// doesn't count, so the search goes on below it.
void LayoutBuilder::ResolveReferenceByName(BuiltComponent& target, const FieldInfo& field) {
  std::vector<SceneObject*> level = ObjectLifecycle::ChildrenOf(*target.component->object);
  while (!level.empty()) {
    if (SceneObject* found = FindReferredObject(level, target, field)) {
      const bool hasFilledField = field.refer(*target.component, *found);
      if (hasFilledField) return;
    }
    level = ChildrenOfAll(level);
  }

  if (!field.required) return;
  const std::string owner(target.component->Class().name);
  target.scope->file->Fail(target.node, owner + " needs an object called " + std::string(field.name));
}

// A component can refer to the objects of its own file. On the root of a template, it can also refer to the objects of
// the file that uses the template. The inside of nested templates is private.
bool LayoutBuilder::CanReferTo(const BuiltComponent& component, const SceneObject& candidate) {
  const Scope* scope = scopeOfObject[&candidate];
  return scope == component.scope || std::ranges::count(component.users, scope) > 0;
}

// Returns the object with the field's name, or null.
SceneObject* LayoutBuilder::FindReferredObject(const std::vector<SceneObject*>& candidates,
                                               const BuiltComponent& target, const FieldInfo& field) {
  SceneObject* found = nullptr;
  for (SceneObject* candidate : candidates) {
    if (candidate->name != field.name || !CanReferTo(target, *candidate)) continue;
    if (found)
      target.scope->file->Fail(target.node, "two objects are called " + std::string(field.name) + ", so give a path");
    found = candidate;
  }
  return found;
}

// Looks below `start` first, then below its ancestors. A path that ends with "*" stands for all children of an object,
// so it skips objects without children.
static std::vector<Ref<SceneObject>> FindObjectsByPath(SceneObject* start, std::string_view path) {
  const bool wantsChildren = path.ends_with("*");
  if (wantsChildren) path.remove_suffix(path.ends_with("/*") ? 2 : 1);
  const bool isOwnObject = path == "this" || path.empty();  // "*" alone leaves an empty path

  for (SceneObject* ancestor = start; ancestor; ancestor = ancestor->Parent()) {
    const Ref<SceneObject> found = isOwnObject ? ancestor : ancestor->Find(path);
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
void LayoutBuilder::ResolveReferenceByPath(const PendingReference& reference) {
  if (reference.path == "none") return;

  Component& component = *reference.owner->component;
  const FieldInfo& field = *reference.field;
  if (field.clear) field.clear(component);
  for (std::string_view path : SplitAtWhitespace(reference.path)) {
    const bool isFilled = FillFromPath(component, field, path);
    const bool mayBeEmpty = path.ends_with("*");
    if (isFilled || mayBeEmpty) continue;
    const std::string where(path);
    const std::string wanted(field.name);
    reference.scope->file->Fail(reference.node, "nothing at " + where + " can be used for " + wanted);
  }
}

// --- Actions

void LayoutBuilder::BindActions() {
  for (const PendingAction& action : actions) {
    for (auto part : std::views::split(action.text, ';')) {
      const std::string text = Trimmed({part.begin(), part.end()});
      if (!text.empty()) action.event->Bind(ParseAction(action, text));
    }
  }
}

// Searches the object and its descendants, nearest first, then does the same for each ancestor.
static SceneObject* FindNearestByName(SceneObject* start, std::string_view name) {
  for (SceneObject* ancestor = start; ancestor; ancestor = ancestor->Parent()) {
    std::vector<SceneObject*> level = {ancestor};
    while (!level.empty()) {
      const auto found = std::ranges::find(level, name, &SceneObject::name);
      if (found != level.end()) return *found;
      level = ChildrenOfAll(level);
    }
  }
  return nullptr;
}

// Show, Hide, Toggle and Play work on any object, unless one of its components has an action with that name.
static LayoutAction::Verb FindVerb(const SceneObject& object, const std::string& name) {
  using Verb = LayoutAction::Verb;
  static const std::map<std::string, Verb> verbs = {
      {"Show", Verb::Show}, {"Hide", Verb::Hide}, {"Toggle", Verb::Toggle}, {"Play", Verb::Play}};
  const auto verb = verbs.find(name);
  if (verb == verbs.end()) return Verb::None;

  const bool isComponentAction = std::ranges::any_of(
      object.Components(), [&](const Component* component) { return FindAction(component->Class(), name) != nullptr; });
  return isComponentAction ? Verb::None : verb->second;
}

// Searches the object first, and then its ancestors.
static Component* FindComponentWithAction(SceneObject* start, const std::string& action) {
  for (SceneObject* object = start; object; object = object->Parent()) {
    for (Component* component : object->Components())
      if (FindAction(component->Class(), action)) return component;
  }
  return nullptr;
}

// Removes the argument of "Close(no)" from the text, and returns it.
std::optional<ActionArgument> LayoutBuilder::TakeArgument(const PendingAction& action, std::string& text) {
  const size_t bracket = text.find('(');
  if (bracket == text.npos) return {};
  if (text.back() != ')') action.scope->file->Fail(action.node, "a closing bracket is missing in " + text);

  const std::string argument = text.substr(bracket + 1, text.size() - bracket - 2);
  text.resize(bracket);
  if (argument.empty()) return {};
  return argument == "self" ? ActionArgument::Object(action.object) : ActionArgument::Literal(argument);
}

// Removes the object's name of "keyboard.Enable" from the text, and returns the object, or null if there's no name.
SceneObject* LayoutBuilder::TakeNamedObject(const PendingAction& action, std::string& text) {
  const size_t dot = text.find('.');
  if (dot == text.npos) return nullptr;

  const std::string objectName = text.substr(0, dot);
  SceneObject* object = FindNearestByName(action.searchStart, objectName);
  if (!object) action.scope->file->Fail(action.node, "there is no object called " + objectName);
  text = text.substr(dot + 1);
  return object;
}

// Parses an action such as "Press", "Close(no)" or "keyboard.Enable".
LayoutAction LayoutBuilder::ParseAction(const PendingAction& action, std::string text) {
  LayoutAction result;
  result.argument = TakeArgument(action, text);
  SceneObject* namedObject = TakeNamedObject(action, text);
  const std::string& name = text;  // only the action's name is left

  if (namedObject) result.verb = FindVerb(*namedObject, name);
  if (result.verb != LayoutAction::Verb::None) {
    result.object = namedObject;
    return result;
  }

  Component* component = FindComponentWithAction(namedObject ? namedObject : action.searchStart, name);
  if (!component) action.scope->file->Fail(action.node, "no component here or in a parent has the action " + name);
  result.component = component;
  result.operation = FindAction(component->Class(), name);

  if (result.argument && !result.operation->callWithArgument)
    action.scope->file->Fail(action.node, name + " takes no argument");
  const bool hasArgument = result.argument || action.event->HasArgument();
  if (!hasArgument && !result.operation->call) action.scope->file->Fail(action.node, name + " needs an argument");
  return result;
}
