// A behaviour or an appearance attached to a scene object.
//
//   class OkPopup : public Component {
//    public:
//     Ref<Text> titleText;
//     Optional<SceneObject> closeButton;
//     void ClosePopup();
//     FIELDS(titleText, closeButton)
//     ACTIONS(ClosePopup)
//   };
//   COMPONENT(OkPopup)   // in the .cpp
//
// FIELDS are filled by layout files, ACTIONS can be called from them. A derived component has its
// base's too. Everything that a component points at is a Ref; it must be copyable, since copying an
// object copies its components with their present values.
#pragma once

#include "engine/objects/SceneObject.h"
// After the scene object, since fields look up components on one.
#include "engine/objects/fields/Fields.h"

struct ClassInfo;

class Component : public Living {
 public:
  Ref<SceneObject> object;

  // The component's own switch. Off: no Start, no Update, no pointer events; its operations go on.
  bool IsEnabled() const { return enabled; }
  void SetEnabled(bool on);
  // Switched on, and the object is active with all its parents.
  bool IsRunning() const { return running; }
  const ClassInfo& Class() const { return *info; }

  virtual void Awake() {}       // inside the creating call, hidden objects too; clears before it builds
  virtual void OnEnable() {}    // inside the activating call
  virtual void Start() {}       // once, before the first frame in which the object is active
  virtual void Update() {}      // every frame
  virtual void LateUpdate() {}  // after every Update, task and tween of the frame
  virtual void OnDisable() {}
  virtual void OnDestroy() {}

 protected:
  Component() = default;
  Component(const Component& original)
      : Living(original), object(original.object), info(original.info), enabled(original.enabled) {}

 private:
  friend class SceneObject;
  friend struct ObjectLife;
  const ClassInfo* info = nullptr;
  bool enabled = true, awake = false, started = false, running = false;
};

// Destroys one component; its object stays.
void Destroy(Component& component);

#include "engine/objects/SceneObjectLookups.h"
