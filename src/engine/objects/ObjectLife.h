// How objects come alive, hide and go. Inside the engine's object folder only.
#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"

struct ObjectLife {
  // The object and all below it, parents first, as Refs, since any call may destroy any of them.
  static std::vector<Ref<Component>> ComponentsBelow(const SceneObject& root);
  static std::vector<Living*> AllBelow(const SceneObject& root);

  static void Enter(SceneObject& root);    // a tree becomes part of the running screen
  static void Refresh(SceneObject& root);  // OnEnable and OnDisable after a switch above
  static void Refresh(Component& component);
  static void AttachRaw(SceneObject& child, SceneObject* parent);
  static void DetachRaw(SceneObject& child);
  // A new parent; the object then looks on screen as `likeOnScreen` did, or keeps its local values.
  static void MoveTo(SceneObject& object, SceneObject* parent, const SceneObject* likeOnScreen);
  static Component* Construct(SceneObject& object, const ClassInfo& info);
  static SceneObject* CopyTree(const SceneObject& original);
  static void DestroyObject(SceneObject& root);
  static void DestroyComponent(Component& component);
  static void FreeMemory(Component* component);

  static bool IsDying(const SceneObject& object) { return object.dying; }
  static void SetStaged(SceneObject& object) { object.staged = true; }
  static bool NeedsStart(const Component& c) { return c.running && !c.started; }
  static void MarkStarted(Component& c) { c.started = true; }
  static bool IsStarted(const Component& c) { return c.started; }
  static const std::vector<SceneObject*>& ChildrenOf(const SceneObject& object) { return object.children; }
};
