// The physics simulation, as driven by the frame loop. Screens use RigidBody and Collider instead.
#pragma once

class Collider;
class RigidBody;

namespace Physics {

inline constexpr double stepLength = 0.02;  // seconds

// Adds a component to the simulation. It takes part for as long as it is running.
void Add(RigidBody& body);
void Add(Collider& shape);

// Applies changes made by code, moves the bodies and their objects, and then sends the contact events.
void Step();
// Shows objects between their last two positions, because steps and frames aren't in sync. `fraction` is from 0 to 1.
void InterpolateObjects(float fraction);
bool IsAnyBodyMoving();

}  // namespace Physics
