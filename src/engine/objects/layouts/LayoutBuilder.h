// Builds the objects of a layout file and of the templates that it uses. Only for use within engine/objects.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/layouts/LayoutActions.h"
#include "engine/objects/layouts/LayoutFile.h"
#include "engine/objects/layouts/LayoutReferences.h"

class LayoutBuilder {
 public:
  // Throws a LayoutError if there is a mistake in one of the files.
  std::unique_ptr<SceneObject> Build(const std::string& name);

 private:
  std::unique_ptr<SceneObject> root;
  std::deque<LayoutScope> scopes;            // elements refer to them, so their addresses mustn't change
  std::vector<std::string> filesBeingBuilt;  // to detect templates that use themselves
  LayoutReferences references;
  LayoutActions actions;

  // The functions with a parent add the new object to it. It's only null for the root.
  SceneObject* BuildFile(const std::string& name, const ClassInfo* overridingComponent, SceneObject* parent);
  SceneObject* BuildElement(const LayoutElement& element, SceneObject* parent);
  SceneObject* CreateObject(const LayoutElement& element, SceneObject* parent);
  SceneObject* BuildUse(const LayoutElement& use, SceneObject* parent);

  void BuildChildren(const LayoutElement& element, SceneObject& object);
  void BuildRepeat(const LayoutElement& repeat, SceneObject& object);
  void OverrideTemplatePart(const LayoutElement& part, SceneObject& object);
  void AddExtraComponent(const LayoutElement& element, SceneObject& object);

  Component& AddComponent(const LayoutElement& element, SceneObject& object, std::string_view name);
  void AddOverridingComponent(const LayoutElement& element, SceneObject& object);

  void ApplyAttributes(const LayoutElement& element, SceneObject& object);
  bool ApplyAttribute(const LayoutElement& element, SceneObject& object, const std::string& name,
                      const std::string& value);
  bool SetField(const LayoutElement& element, Component& component, const std::string& attribute,
                const std::string& value);
};

// Handles the attributes that every object has, such as `size`. Returns false for all others.
bool ApplyObjectAttribute(SceneObject& object, std::string_view name, const std::string& value);
