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
    std::string overridingComponent;  // a derived component that replaces its base class in this file
    bool overridden = false;
    std::map<std::string, std::string> variables;  // of the enclosing repeats, such as {i}
  };
  struct BuiltComponent {
    Ref<Component> component;
    Scope* scope;
    std::vector<Scope*> users;  // scopes of files that use the template: fields can refer to their objects, too
    pugi::xml_node node;
    std::vector<std::string> filled;  // fields set by attributes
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
    SceneObject* object;      // the object with the event
    SceneObject* searchFrom;  // where the search for the action starts, going upwards
    Scope* scope;
    pugi::xml_node node;
    std::string text;
  };

  std::vector<std::unique_ptr<Scope>> scopes;
  std::vector<std::string> filesBeingBuilt;  // to detect templates that use themselves
  std::unordered_map<const SceneObject*, Scope*> scopeOfObject;
  std::vector<std::unique_ptr<BuiltComponent>> built;
  std::vector<PendingReference> paths;
  std::vector<PendingAction> actions;

  SceneObject* BuildFromFile(const std::string& name, const std::string& overridingComponent, SceneObject* parent);
  SceneObject* BuildElement(Scope& scope, const pugi::xml_node& node, SceneObject* parent, bool isRoot);
  SceneObject* BuildUse(Scope& scope, const pugi::xml_node& node, SceneObject* parent, bool isRoot);
  void BuildChildren(Scope& scope, const pugi::xml_node& node, SceneObject& object);
  void BuildRepeat(Scope& scope, const pugi::xml_node& node, SceneObject& object);
  void OverrideTemplatePart(Scope& scope, const pugi::xml_node& node, SceneObject& object);
  void FillListField(Scope& scope, const pugi::xml_node& node, SceneObject& object);
  void AddExtraComponent(Scope& scope, const pugi::xml_node& node, SceneObject& object);
  BuiltComponent& AddComponent(Scope& scope, const pugi::xml_node& node, SceneObject& object, std::string_view name);

  void ApplyAttributes(Scope& scope, const pugi::xml_node& node, SceneObject& object, SceneObject* actionSearchStart);
  bool ApplyAttributeToComponent(Scope& scope, const pugi::xml_node& node, SceneObject& object, BuiltComponent& target,
                                 const std::string& attribute, const std::string& value,
                                 SceneObject* actionSearchStart);
  BuiltComponent* Find(const Component& component);
  std::string Value(Scope& scope, const pugi::xml_node& node, const char* text);

  void ResolveReferences();
  void ResolveReferenceByName(BuiltComponent& target, const FieldInfo& field);
  void ResolveReferenceByPath(const PendingReference& reference);
  void BindActions();
  LayoutAction ParseAction(const PendingAction& action, std::string text);
  Ref<SceneObject> FindNearestByName(SceneObject* from, std::string_view name);
};

// Handles the attributes that every object has, such as `size`. Returns false for all others.
bool ApplyObjectAttribute(SceneObject& object, std::string_view name, const std::string& value);
