// The world in which bodies fall. Screens use RigidBody and Collider; this is the frame loop's part.
#pragma once

class Collider;
class RigidBody;

namespace Physics {

inline constexpr double stepLength = 0.02;  // seconds

// They take part for as long as they run.
void Add(RigidBody& body);
void Add(Collider& shape);

// Takes over what code has changed, moves the bodies and their objects, and then tells of contacts.
void Step();
// Steps and frames do not keep time, so objects are shown between their last two places: `part` is from 0 to 1.
void ShowBetweenSteps(float part);
bool AnyMoving();

}  // namespace Physics
