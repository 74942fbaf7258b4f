// The base class of all components that affect how a scene object is drawn.
#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Stage.h"

class Graphic;
class Renderer;

class Visual : public Component {
 public:
  enum class Role { Graphic, Group, Mask, Effect, Turn };
  Role GetRole() const { return role; }

 protected:
  explicit Visual(Role role) : role(role) {}
  // Setters use this to change a member. Requests a redraw if the value is new.
  template <class T>
  bool Change(T& member, const T& value) {
    if (member == value) return false;
    member = value;
    Stage::RequestRedraw();
    return true;
  }

 private:
  Role role;
};

// Adds something below or above the graphic on the same object.
class Effect : public Visual {
 public:
  virtual void DrawBelow(Renderer& renderer, Graphic& graphic) {}
  // Returns true if the effect has drawn the graphic itself.
  virtual bool TryDrawInstead(Renderer& renderer, Graphic& graphic) { return false; }
  virtual void DrawAbove(Renderer& renderer, Graphic& graphic) {}

 protected:
  Effect() : Visual(Role::Effect) {}
};
