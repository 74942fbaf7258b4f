// Builds the objects of a layout file and of the templates that it uses. Only for use within engine/objects.
#pragma once

#include <pugixml.hpp>

#include <map>
#include <memory>
#include <unordered_map>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/objects/Layouts.h"

struct LayoutFile {
  std::string name, text;
  pugi::xml_document document;

  static bool Exists(const std::string& name);
  static std::shared_ptr<LayoutFile> Read(const std::string& name);  // cached after the first call
  [[noreturn]] void Fail(const pugi::xml_node& node, const std::string& what) const;
};

class LayoutBuilder {
 public:
  SceneObject* Build(const std::string& name);

 private:
  // One use of a layout file. The builder remembers which scope each object and component comes from.
  struct Scope {
    std::shared_ptr<LayoutFile> file;
    std::string overridingComponent;  // named by the <use>; replaces its base class on the root, or else is added there
    bool isOverridingUsed = false;    // the overriding component has been added, or passed on to a template
    std::map<std::string, std::string> variables;  // of the enclosing repeats, such as {i}
  };
  struct BuiltComponent {
    Ref<Component> component;
    Scope* scope;
    std::vector<Scope*> users;  // scopes of files that use the template: fields can refer to their objects, too
    pugi::xml_node node;
    std::vector<std::string> filled;  // fields set by attributes
  };
  // An attribute of an element, with the variables of repeats already replaced.
  struct Attribute {
    Scope& scope;
    pugi::xml_node node;
    SceneObject& object;
    SceneObject& actionSearchStart;  // where the search for an event's actions starts, going upwards
    std::string name, value;
  };
  struct PendingReference {
    BuiltComponent* owner;
    const FieldInfo* field;
    Scope* scope;
    pugi::xml_node node;
    std::string path;
  };
  struct PendingAction {
    EventBase* event;
    SceneObject* object;  // the object with the event
    SceneObject* searchStart;
    Scope* scope;
    pugi::xml_node node;
    std::string text;
  };

  std::vector<std::unique_ptr<Scope>> scopes;
  std::vector<std::string> filesBeingBuilt;  // to detect templates that use themselves
  std::unordered_map<const SceneObject*, Scope*> scopeOfObject;
  std::vector<std::unique_ptr<BuiltComponent>> built;
  std::vector<PendingReference> references;
  std::vector<PendingAction> actions;

  SceneObject* BuildFromFile(const std::string& name, const std::string& overridingComponent, SceneObject* parent);
  SceneObject* BuildElement(Scope& scope, const pugi::xml_node& node, SceneObject* parent, bool isRoot);
  SceneObject* CreateObject(Scope& scope, const pugi::xml_node& node, SceneObject* parent, bool isRoot);
  SceneObject* BuildUse(Scope& scope, const pugi::xml_node& node, SceneObject* parent, bool isRoot);
  static std::string ChooseTemplateComponent(Scope& scope, const std::string& ownComponent);
  void ShareTemplateRoot(SceneObject& root, Scope& scope, size_t builtBefore);
  void BuildChildren(Scope& scope, const pugi::xml_node& node, SceneObject& object);
  void BuildRepeat(Scope& scope, const pugi::xml_node& node, SceneObject& object);
  void OverrideTemplatePart(Scope& scope, const pugi::xml_node& node, SceneObject& object);
  void FillListField(Scope& scope, const pugi::xml_node& node, SceneObject& object);
  void AddListItem(Scope& scope, const pugi::xml_node& item, Component& component, const FieldInfo& list);
  void AddExtraComponent(Scope& scope, const pugi::xml_node& node, SceneObject& object);
  void AddUnusedOverridingComponent(Scope& scope, const pugi::xml_node& node, SceneObject& root);
  BuiltComponent& AddComponent(Scope& scope, const pugi::xml_node& node, SceneObject& object, std::string_view name);
  static const ClassInfo& ChooseClass(Scope& scope, const pugi::xml_node& node, std::string_view name);

  void ApplyAttributes(Scope& scope, const pugi::xml_node& node, SceneObject& object, SceneObject& actionSearchStart);
  bool Apply(const Attribute& attribute);
  bool ApplyToComponent(const Attribute& attribute, BuiltComponent& target);
  static void ReadValue(const Attribute& attribute, Component& component, const FieldInfo& field);
  void NoteActions(const Attribute& attribute, EventBase* event);
  void NoteReference(const Attribute& attribute, BuiltComponent& target, const FieldInfo& field);
  BuiltComponent* Find(const Component& component);
  static std::string ReplaceVariables(const Scope& scope, std::string text);
  static std::string ReadAttribute(const Scope& scope, const pugi::xml_node& node, const char* name);

  void ResolveReferences();
  void ResolveReferenceByName(BuiltComponent& target, const FieldInfo& field);
  SceneObject* FindReferredObject(const std::vector<SceneObject*>& candidates, const BuiltComponent& target,
                                  const FieldInfo& field);
  bool CanReferTo(const BuiltComponent& component, const SceneObject& candidate);
  void ResolveReferenceByPath(const PendingReference& reference);
  void BindActions();
  LayoutAction ParseAction(const PendingAction& action, std::string text);
  static std::optional<ActionArgument> TakeArgument(const PendingAction& action, std::string& text);
  static SceneObject* TakeNamedObject(const PendingAction& action, std::string& text);
};

// Handles the attributes that every object has, such as `size`. Returns false for all others.
bool ApplyObjectAttribute(SceneObject& object, std::string_view name, const std::string& value);
