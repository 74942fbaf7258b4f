// The life cycle of objects: waking, hiding, copying and destroying. Only for use within engine/objects.
#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"

struct ObjectLifecycle {
  // Both return everything in the tree, including `root`, with parents first. Components are returned as Refs, because
  // calling one may destroy others.
  static std::vector<Ref<Component>> ComponentsInSubtree(const SceneObject& root);
  static std::vector<EngineObject*> ObjectsAndComponentsInSubtree(SceneObject& root);

  static void Enter(SceneObject& root);    // puts a tree on the stage
  static void Refresh(SceneObject& root);  // calls OnEnable and OnDisable where needed
  static void Refresh(Component& component);
  static void LinkToParent(SceneObject& child, SceneObject* parent);
  static void UnlinkFromParent(SceneObject& child);
  // Changes the parent. The object takes on the position, size and rotation that `keepPlacementOf` had on the screen
  // before. If `keepPlacementOf` is null, the object keeps its local values.
  static void Reparent(SceneObject& object, SceneObject* parent, const SceneObject* keepPlacementOf);
  static Component* ConstructComponent(SceneObject& object, const ClassInfo& info);
  static SceneObject* CopyTree(const SceneObject& original);
  static void DestroyObject(SceneObject& root);
  static void DestroyComponent(Component& component);
  static void DestructAndFree(Component* component);

  static bool IsDying(const SceneObject& object) { return object.dying; }
  static void MarkOnStage(SceneObject& object) { object.staged = true; }
  static bool NeedsStart(const Component& c) { return c.running && !c.started; }
  static void MarkStarted(Component& c) { c.started = true; }
  static bool IsStarted(const Component& c) { return c.started; }
  static const std::vector<SceneObject*>& ChildrenOf(const SceneObject& object) { return object.children; }
  // Returns the children of all these objects, to search a tree level by level.
  static std::vector<SceneObject*> ChildrenOfAll(const std::vector<SceneObject*>& parents);

 private:
  static void CallOnDisableAndOnDestroy(const std::vector<Ref<Component>>& components);
  static SceneObject* CopyObjects(const SceneObject& root);
  static void CopyComponents(const SceneObject& root);
};
