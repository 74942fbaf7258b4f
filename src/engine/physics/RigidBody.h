// Makes an object fall, fly and bounce. Its shapes are the Colliders on the object and below it.
//
//   <image name="ball" picture="ball" body="dynamic" bounce="0.7" collider="circle" contactStart="Bounced"/>
//   ball->body = BodyKind::Kinematic;                          // in the child's hand
//   ball->body = BodyKind::Dynamic;  ball->SetVelocity(way);   // thrown
//   ball->onContactStart.Add(this, [this](const Contact& contact) { if (contact.other == table) Land(); });
//
// `body` comes first among the attributes: it brings the component along. Code may set the fields, and move, turn,
// scale and re-parent the object at any time; the next step takes it from there. Switched off (SetEnabled, or
// simulated="no") or hidden, a body and its shapes take no part, and it keeps its velocity. Lengths are world units.
#pragma once

#include <optional>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

namespace Physics {
class Actor;
}

enum class BodyKind {
  Static,     // stands where code puts it
  Kinematic,  // moves by its velocity alone, and pushes dynamic ones aside
  Dynamic     // falls and is pushed
};
void ReadFieldValue(std::string_view text, BodyKind& kind);  // "static", "kinematic", "dynamic"

struct Contact {
  Ref<SceneObject> other;  // the other body's object, or the fixed shape's; empty at the end if it was destroyed
};

class RigidBody : public Component {
 public:
  BodyKind body = BodyKind::Dynamic;
  float gravityScale = 1;  // times 9.81 world units a second squared; below 0 it rises
  float damping = 0, spinDamping = 0.05f;
  float bounce = 0, friction = 0.4f;  // of two that meet, the higher bounce counts
  float mass = 1;
  bool massFromArea = false;         // 1 for each square world unit, in place of `mass`
  std::optional<Vec2> centreOfMass;  // seen from the pivot; none: the middle of its shapes
  bool continuous = false;           // however fast, it passes through no other body; fixed shapes always stop it
  bool keepsSize = false;            // its shapes ignore the scale of this object and of those below it

  // Once for each pair of objects, however many of their shapes touch, and after the step: a handler may destroy or
  // re-parent. One of the two is dynamic. Stay comes in every further step until both sleep.
  Event<const Contact&> onContactStart, onContactStay, onContactEnd;

  Vec2 Velocity() const { return velocity; }  // world units a second
  void SetVelocity(Vec2 value);
  float Spin() const { return spin; }  // degrees a second, counter-clockwise
  void SetSpin(float value);
  void Halt();  // no velocity and no spin

  // These act in the next step in which the body takes part, if it is dynamic then.
  void AddImpulse(Vec2 value) { impulse += value, asleep = false; }
  void AddTorqueImpulse(float value) { torqueImpulse += value, asleep = false; }

  // It has come to rest and costs nothing. Whatever changes for it wakes it.
  bool IsAsleep() const { return asleep; }

  void Awake() override;
  void OnEnable() override;
  FIELDS(body, simulated, gravityScale, damping, spinDamping, bounce, friction, mass, massFromArea, continuous,
         keepsSize, velocity, spin, onContactStart, onContactStay, onContactEnd)

 private:
  friend class Physics::Actor;
  bool simulated = true;  // in the layout file
  Vec2 velocity, impulse;
  float spin = 0, torqueImpulse = 0;
  bool asleep = false;
};
