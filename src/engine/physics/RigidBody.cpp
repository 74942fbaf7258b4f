#include "engine/physics/RigidBody.h"

#include "engine/objects/Layouts.h"
#include "engine/physics/Physics.h"

COMPONENT(RigidBody)
ATTRIBUTE(body, "RigidBody")

void ParseFieldValue(std::string_view text, BodyKind& kind) {
  if (text == "static") kind = BodyKind::Static;
  else if (text == "kinematic") kind = BodyKind::Kinematic;
  else if (text == "dynamic") kind = BodyKind::Dynamic;
  else throw ValueError("'" + std::string(text) + "' is not static, kinematic or dynamic");
}

// Protects the simulation from a velocity that was computed by dividing by a time of 0.
static float FiniteOrZero(float value) { return std::isfinite(value) ? value : 0; }

void RigidBody::SetVelocity(Vec2 value) {
  velocity = {FiniteOrZero(value.x), FiniteOrZero(value.y)};
  impulse = {};
}

void RigidBody::SetSpin(float degreesPerSecond) {
  spin = FiniteOrZero(degreesPerSecond);
  angularImpulse = 0;
}

void RigidBody::Halt() {
  SetVelocity({});
  SetSpin(0);
}

void RigidBody::Awake() {
  const bool startsDisabled = !simulated;
  simulated = true;  // or a copy would start disabled even if code has enabled this one
  if (startsDisabled) SetEnabled(false);
}

void RigidBody::OnEnable() {
  asleep = false;
  Physics::Add(*this);
}
