// Makes an object fall, fly and bounce. Its shapes are the Colliders on the object and below it.
//
//   <image name="ball" picture="ball" body="dynamic" bounce="0.7" collider="circle" contactStart="Bounced"/>
//   ball->body = BodyKind::Kinematic;                          // in the child's hand
//   ball->body = BodyKind::Dynamic;  ball->SetVelocity(way);   // thrown
//   ball->onContactStart.Add(this, [this](const Contact& contact) { if (contact.other == table) Land(); });
//
// `body` must be the first of these attributes, because it adds the component. Code may change the fields, and move,
// rotate, scale or re-parent the object at any time: the next step continues from there. While a body is hidden or
// disabled (by SetEnabled, or simulated="no"), it and its shapes take no part, but it keeps its velocity. Lengths are
// in world units.
#pragma once

#include <optional>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

namespace Physics {
class Actor;
}

enum class BodyKind {
  Static,     // only moves when code moves it
  Kinematic,  // moves by its velocity or when code moves it, and pushes dynamic bodies aside
  Dynamic     // falls, and can be pushed
};
void ParseFieldValue(std::string_view text, BodyKind& kind);  // "static", "kinematic", "dynamic"

struct Contact {
  Ref<SceneObject> other;  // the object of the other body or fixed shape; null in onContactEnd if it was destroyed
};

class RigidBody : public Component {
 public:
  BodyKind body = BodyKind::Dynamic;
  float gravityScale = 1;  // times 9.81 world units per second squared; if negative, the body rises
  float damping = 0, spinDamping = 0.05f;
  float bounce = 0, friction = 0.4f;  // when two bodies collide, the higher `bounce` is used
  float mass = 1;
  bool massFromArea = false;         // 1 per square world unit, instead of `mass`
  std::optional<Vec2> centreOfMass;  // relative to the pivot; by default, the centre of its shapes
  bool continuous = false;           // can't pass through other bodies, however fast it is; fixed shapes always stop it
  bool keepsSize = false;            // its shapes ignore the scale of this object and of those below it

  // Sent once for each pair of objects, however many of their shapes touch, if at least one of the two is dynamic.
  // Handlers run after the step, so they may destroy or re-parent objects. onContactStay is sent in every step after
  // that, until both objects sleep.
  Event<const Contact&> onContactStart, onContactStay, onContactEnd;

  Vec2 Velocity() const { return velocity; }  // world units per second
  void SetVelocity(Vec2 value);
  float Spin() const { return spin; }  // degrees per second, anticlockwise
  void SetSpin(float degreesPerSecond);
  void Halt();  // sets velocity and spin to 0

  // These are applied in the next step in which the body takes part, if it is dynamic by then.
  void AddImpulse(Vec2 value) { impulse += value, asleep = false; }
  void AddAngularImpulse(float value) { angularImpulse += value, asleep = false; }

  // Returns true while the body is at rest, which costs no processing time. Anything that affects it wakes it up.
  bool IsAsleep() const { return asleep; }

  void Awake() override;
  void OnEnable() override;
  FIELDS(body, simulated, gravityScale, damping, spinDamping, bounce, friction, mass, massFromArea, continuous,
         keepsSize, velocity, spin, onContactStart, onContactStay, onContactEnd)

 private:
  friend class Physics::Actor;
  bool simulated = true;  // only set by layout files
  Vec2 velocity, impulse;
  float spin = 0, angularImpulse = 0;
  bool asleep = false;
};
