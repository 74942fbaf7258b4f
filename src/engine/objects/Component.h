// A behaviour or an appearance attached to a scene object.
//
//   class OkPopup : public Component {
//    public:
//     Ref<Text> titleText;
//     OptionalRef<SceneObject> closeButton;
//     void ClosePopup();
//     FIELDS(titleText, closeButton)
//     ACTIONS(ClosePopup)
//   };
//   COMPONENT(OkPopup)   // in the .cpp
//
// Layout files fill the FIELDS and call the ACTIONS, including those of base classes. Refer to objects and other
// components only by Ref, never by pointer. Every component must be copyable, because copying an object copies its
// components with their current values.
#pragma once

#include "engine/objects/SceneObject.h"
// Must come after SceneObject.h, because fields look up components on scene objects.
#include "engine/objects/fields/Fields.h"

struct ClassInfo;

class Component : public EngineObject {
 public:
  Ref<SceneObject> object;

  // Disabled components get no Start, Update or pointer events, but their functions still work.
  bool IsEnabled() const { return enabled; }
  void SetEnabled(bool on);
  // Returns true if the component is enabled, and its object and all ancestors are active.
  bool IsActiveAndEnabled() const { return running; }
  const ClassInfo& Class() const { return *info; }

  // Called as soon as the component is put on the stage, even if the object is hidden. Anything that the caller sets
  // afterwards is still missing: use Start if you need it. An Awake that builds objects or lists must first clear the
  // old ones, because a copied component starts with those of the original.
  virtual void Awake() {}
  virtual void OnEnable() {}    // as soon as IsActiveAndEnabled is true
  virtual void Start() {}       // once, before the first Update and before it's first drawn
  virtual void Update() {}      // every frame
  virtual void LateUpdate() {}  // after all Updates, tasks and tweens of the frame
  virtual void OnDisable() {}
  virtual void OnDestroy() {}

 protected:
  Component() = default;
  Component(const Component& original)
      : EngineObject(original), object(original.object), info(original.info), enabled(original.enabled) {}

 private:
  friend class SceneObject;
  friend struct ObjectLifecycle;
  const ClassInfo* info = nullptr;
  bool enabled = true, awake = false, started = false, running = false;
};

// Destroys only the component, not its object.
void Destroy(Component& component);

#include "engine/objects/SceneObjectLookups.h"
