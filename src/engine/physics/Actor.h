// The counterpart in Box2D of a RigidBody with its shapes, or of one fixed shape. Inside the physics folder only.
#pragma once

#include <box2d/box2d.h>

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace Physics {

// Box2D is tuned for things of about one of its units, and moves them at most two a step. So its unit is a fixed
// part of the screen, whatever a scene calls a world unit.
inline constexpr float canvasUnitsPerMetre = 100;

class Actor {
 public:
  // `owner` is the RigidBody, or the fixed Collider.
  Actor(b2World& world, Component& owner);
  ~Actor() { body->GetWorld()->DestroyBody(body); }
  Actor(const Actor&) = delete;

  const Ref<Component> owner;
  const Ref<RigidBody> rigid;  // empty for a fixed shape

  // Before a step: takes over what code has changed. True if others may have lost their hold or their room by it.
  bool Follow(const std::vector<Ref<Collider>>& colliders);
  void TakeStep();  // after a step
  void Show(float part);

  void Wake();
  bool IsMoving() const;

  static Actor& Of(b2Fixture& fixture);

 private:
  struct Shape {
    Collider::Figure figure;
    Transform toBody;  // in canvas units
    bool operator==(const Shape&) const = default;
  };
  // What the fixtures and the mass are made from, beside the shapes.
  struct Matter {
    BodyKind kind = BodyKind::Static;
    float bounce = 0, friction = 0.4f, mass = 0;
    bool massFromArea = false;
    std::optional<Vec2> centreOfMass;
    bool operator==(const Matter&) const = default;
  };
  struct Pose {
    Vec2 position;  // on the canvas
    float degrees = 0;
  };

  Matter WantedMatter() const;
  Transform ToBody(const SceneObject& shapeObject) const;
  void Rebuild();
  void AddFixtures(const Shape& part);
  void SetMass();
  bool FollowPose(bool always);
  void FollowMotion();
  Pose BodyPose() const;
  Pose ObjectPose() const;
  Vec2 BodyVelocity() const;
  float BodySpin() const;
  bool MovedByCode(const Pose& now) const;
  bool TurnedByCode(const Pose& now) const;

  b2Body* body;
  std::vector<Shape> shapes;
  std::optional<Matter> matter;
  Pose before, shown;  // before the last step; as the object was left
  bool moves = false;  // in the last step
};

}  // namespace Physics
