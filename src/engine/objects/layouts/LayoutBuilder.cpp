#include "engine/objects/layouts/LayoutBuilder.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/objects/ObjectLifecycle.h"

namespace {
// The components that the objects of each kind of element get.
std::map<std::string_view, std::vector<std::string_view>>& Elements() {
  static std::map<std::string_view, std::vector<std::string_view>> elements = {{"object", {}}};
  return elements;
}
// The components that attributes such as `shadow` add.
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

static const ClassInfo& FindComponentClass(std::string_view name, const LayoutElement& element) {
  const ClassInfo* info = FindClass(name);
  if (!info) element.Fail("there is no component called " + std::string(name));
  return *info;
}

// The <use> of this file may name a subclass of one of its root's components, which then takes its place: if the root
// has component="Card", <use component="PetCard"/> builds a PetCard. Returns `component` if nothing takes its place.
static const ClassInfo& ReplaceWithSubclass(const ClassInfo& component, LayoutScope& scope) {
  const ClassInfo* overriding = scope.overridingComponent;
  const bool isReplaced = overriding && (overriding == &component || DerivesFrom(*overriding, component));
  if (!isReplaced) return component;
  scope.overridingComponent = nullptr;  // or AddOverridingComponent would add it a second time
  return *overriding;
}

// Returns the component that a <use> names for the root of its template, or null. If the <use> is itself the root of a
// file, the outer <use> may have named one, too, which is passed on to the template if possible.
static const ClassInfo* ComponentForTemplate(const LayoutElement& use) {
  const std::string name = use.Read("component");
  if (name.empty()) return std::exchange(use.scope->overridingComponent, nullptr);
  return &ReplaceWithSubclass(FindComponentClass(name, use), *use.scope);
}

Component& LayoutBuilder::AddComponent(const LayoutElement& element, SceneObject& object, std::string_view name) {
  const ClassInfo& info = ReplaceWithSubclass(FindComponentClass(name, element), *element.scope);
  Component* component = ObjectLifecycle::ConstructComponent(object, info);
  references.AddComponent(*component, element);
  return *component;
}

// Adds the component that the <use> of this file names, unless it has already taken the place of another one.
void LayoutBuilder::AddOverridingComponent(const LayoutElement& element, SceneObject& object) {
  const ClassInfo* component = element.scope->overridingComponent;
  if (component) AddComponent(element, object, component->name);
}

// --- Objects

std::unique_ptr<SceneObject> LayoutBuilder::Build(const std::string& name) {
  BuildFile(name, /*overridingComponent=*/nullptr, /*parent=*/nullptr);
  references.FillAll();
  actions.BindAll();
  return std::move(root);
}

SceneObject* LayoutBuilder::BuildFile(const std::string& name, const ClassInfo* overridingComponent,
                                      SceneObject* parent) {
  LayoutScope& scope = scopes.emplace_back(LayoutFile::Read(name), overridingComponent);
  const LayoutElement rootElement{&scope, scope.file->document.document_element()};
  const bool usesItself = std::ranges::count(filesBeingBuilt, name) > 0;
  if (usesItself) rootElement.Fail("the template uses itself");

  filesBeingBuilt.push_back(name);
  SceneObject* object = BuildElement(rootElement, parent);
  filesBeingBuilt.pop_back();
  return object;
}

SceneObject* LayoutBuilder::BuildElement(const LayoutElement& element, SceneObject* parent) {
  if (element.Kind() == "use") return BuildUse(element, parent);
  const auto kind = Elements().find(element.Kind());
  if (kind == Elements().end()) element.Fail("there is no element called " + std::string(element.Kind()));
  const std::vector<std::string_view>& usualComponents = kind->second;

  SceneObject* object = CreateObject(element, parent);
  // If several components know an attribute, it goes to the first. So the components that the file lists come first.
  const std::string listedComponents = element.Read("component");
  for (std::string_view name : SplitAtWhitespace(listedComponents)) AddComponent(element, *object, name);
  for (std::string_view name : usualComponents) AddComponent(element, *object, name);
  AddOverridingComponent(element, *object);
  ApplyAttributes(element, *object);
  BuildChildren(element, *object);
  return object;
}

SceneObject* LayoutBuilder::CreateObject(const LayoutElement& element, SceneObject* parent) {
  auto* object = new SceneObject(element.Read("name"));
  if (!parent) root.reset(object);
  ObjectLifecycle::LinkToParent(*object, parent);
  references.AddObject(*object, element);

  const std::string& file = element.scope->file->name;
  if (element.IsRoot() && object->name.empty()) object->name = file.substr(file.rfind('/') + 1);
  return object;
}

// Builds the template that a <use> names, with the changes and additions of the <use>.
SceneObject* LayoutBuilder::BuildUse(const LayoutElement& use, SceneObject* parent) {
  const std::string name = use.Read("template");
  if (name.empty()) use.Fail("<use> needs a template");
  if (!LayoutFile::Find(name)) use.Fail("there is no layout file " + name + ".xml");

  SceneObject* object = BuildFile(name, ComponentForTemplate(use), parent);
  AddOverridingComponent(use, *object);  // unless it has been passed on
  references.ShareTemplateRoot(*object, use);

  if (use.node.attribute("name")) object->name = use.Read("name");
  ApplyAttributes(use, *object);
  BuildChildren(use, *object);
  return object;
}

// --- Inside an object

static void AddListItem(const LayoutElement& item, Component& component, const FieldInfo& list) {
  if (item.Kind() != "item") item.Fail("<list> can only contain <item> elements");
  std::map<std::string, std::string> texts;
  for (const auto& attribute : item.node.attributes()) texts[attribute.name()] = item.Read(attribute);
  try {
    list.addRecord(component, texts);
  } catch (const ValueError& error) {
    item.Fail(error.what());
  }
}

// A <list> in a <use> replaces the items of the template.
static void FillListField(const LayoutElement& list, SceneObject& object) {
  const std::string name = list.node.attribute("field").as_string();
  for (Component* component : object.Components()) {
    const FieldInfo* field = FindField(component->Class(), name);
    const bool isList = field && field->kind == FieldInfo::Kind::Records;
    if (!isList) continue;

    field->clear(*component);
    for (const pugi::xml_node& item : list.node.children()) AddListItem({list.scope, item}, *component, *field);
    return;
  }
  list.Fail("no component here has a list called " + name);
}

void LayoutBuilder::BuildChildren(const LayoutElement& element, SceneObject& object) {
  for (const pugi::xml_node& node : element.node.children()) {
    const LayoutElement child{element.scope, node};
    if (node.type() == pugi::node_pcdata) child.Fail("text is only allowed in attributes");
    const bool isElement = node.type() == pugi::node_element;  // and not a comment
    if (!isElement) continue;

    if (child.Kind() == "repeat") BuildRepeat(child, object);
    else if (child.Kind() == "part") OverrideTemplatePart(child, object);
    else if (child.Kind() == "list") FillListField(child, object);
    else if (child.Kind() == "component") AddExtraComponent(child, object);
    else BuildElement(child, &object);
  }
}

// A <repeat> inside another needs a variable of its own (`as`), because the inner one erases it at the end.
void LayoutBuilder::BuildRepeat(const LayoutElement& repeat, SceneObject& object) {
  const int count = repeat.node.attribute("count").as_int(-1);
  if (count < 0) repeat.Fail("<repeat> needs a count");

  const int first = repeat.node.attribute("from").as_int(0);
  const std::string variable = repeat.node.attribute("as").as_string("i");
  for (int i = first; i < first + count; ++i) {
    repeat.scope->variables[variable] = std::to_string(i);
    BuildChildren(repeat, object);
  }
  repeat.scope->variables.erase(variable);
}

void LayoutBuilder::OverrideTemplatePart(const LayoutElement& part, SceneObject& object) {
  const std::string path = part.Read("path");
  const Ref<SceneObject> target = object.Find(path);
  if (!target) part.Fail("the template has no part " + path);
  ApplyAttributes(part, *target);
  BuildChildren(part, *target);
}

void LayoutBuilder::AddExtraComponent(const LayoutElement& element, SceneObject& object) {
  Component& component = AddComponent(element, object, element.Read("type"));
  for (const auto& attribute : element.node.attributes()) {
    const std::string name = attribute.name();
    if (name == "type") continue;
    try {
      const bool isKnown = SetField(element, component, name, element.Read(attribute));
      if (!isKnown) element.Fail(std::string(component.Class().name) + " has no field " + name);
    } catch (const ValueError& error) {
      element.Fail(name + ": " + error.what());
    }
  }
}

// --- Attributes

void LayoutBuilder::ApplyAttributes(const LayoutElement& element, SceneObject& object) {
  static const std::set<std::string_view> readElsewhere = {"name", "component", "template", "path"};
  std::set<std::string> seen;
  for (const auto& attribute : element.node.attributes()) {
    const std::string name = attribute.name();
    const bool isNew = seen.insert(name).second;
    if (!isNew) element.Fail(name + " is given twice");
    if (readElsewhere.contains(name)) continue;

    try {
      const bool isKnown = ApplyAttribute(element, object, name, element.Read(attribute));
      if (!isKnown) element.Fail("unknown attribute " + name);
    } catch (const ValueError& error) {
      element.Fail(name + ": " + error.what());
    }
  }
}

// Applies the attribute to the object, or else to the first component that knows it. If there is none, adds the
// component that belongs to the attribute. Returns false if the attribute is unknown.
bool LayoutBuilder::ApplyAttribute(const LayoutElement& element, SceneObject& object, const std::string& name,
                                   const std::string& value) {
  if (ApplyObjectAttribute(object, name, value)) return true;
  for (Component* component : object.Components())
    if (SetField(element, *component, name, value)) return true;

  const auto ownComponent = AttributeComponents().find(name);
  if (ownComponent == AttributeComponents().end()) return false;
  Component& added = AddComponent(element, object, ownComponent->second);
  return SetField(element, added, name, value);
}

// The attribute for the event `onClick` is "click", and "onClick" itself is unknown, so there's only one spelling.
// Events that don't start with "on" keep their name.
static const FieldInfo* FindFieldOfAttribute(const ClassInfo& info, const std::string& attribute) {
  const FieldInfo* field = FindField(info, attribute);
  const bool isFullEventName = field && field->kind == FieldInfo::Kind::Event && attribute.starts_with("on");
  if (field && !isFullEventName) return field;

  std::string eventName = "on" + attribute;
  eventName[2] = char(std::toupper(eventName[2]));
  return FindField(info, eventName);
}

// Returns false if the component has no such field. References and actions are only noted for now, because the objects
// they name may not have been built yet.
bool LayoutBuilder::SetField(const LayoutElement& element, Component& component, const std::string& attribute,
                             const std::string& value) {
  const FieldInfo* field = FindFieldOfAttribute(component.Class(), attribute);
  if (!field || field->kind == FieldInfo::Kind::Records) return false;  // only a <list> can fill records

  if (field->kind == FieldInfo::Kind::Value) field->read(component, value);
  else if (field->kind == FieldInfo::Kind::Event)
    actions.Set(*field->event(component), *component.object, element, value);
  else references.SetPath(component, *field, element, value);
  return true;
}
