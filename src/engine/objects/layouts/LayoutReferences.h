// Fills the references of components, once all objects have been built.
//
//   <object component="OkPopup" titleText="card/title" stars="row/*"/>
//
// Without an attribute, a reference gets the nearest descendant that has the field's name. Only the objects of the
// component's own file count, so the inside of a template is private. But a template's root belongs to both files.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/layouts/LayoutFile.h"

class LayoutReferences {
 public:
  void AddObject(const SceneObject& object, const LayoutElement& element);
  void AddComponent(Component& component, const LayoutElement& element);
  void ShareTemplateRoot(const SceneObject& root, const LayoutElement& use);

  // Notes the path from an attribute. If a <use> gives a path for the same field, it replaces the one in the template.
  void SetPath(const Component& component, const FieldInfo& field, const LayoutElement& element, std::string path);

  void FillAll();

 private:
  struct GivenPath {
    const FieldInfo* field;
    LayoutElement element;
    std::string path;
  };
  struct Owner {
    Ref<Component> component;
    LayoutElement element;
    std::vector<const LayoutScope*> users;  // on a template's root: the files with the <use>
    std::vector<GivenPath> paths;
  };
  std::vector<Owner> owners;
  std::unordered_map<const SceneObject*, const LayoutScope*> scopeOfObject;

  Owner& Find(const Component& component);
  void FillByName(const Owner& owner, const FieldInfo& field);
  SceneObject* FindNamedObject(const std::vector<SceneObject*>& candidates, const Owner& owner,
                               const FieldInfo& field) const;
  bool CanReferTo(const Owner& owner, const SceneObject& candidate) const;
};
