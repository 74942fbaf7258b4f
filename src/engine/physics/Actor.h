// The Box2D body of a RigidBody with its shapes, or of a single fixed shape. Only for use inside the physics folder.
#pragma once

#include <box2d/box2d.h>

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace Physics {

// The length of Box2D's unit, the metre. It is the same in every scene, whatever its world unit is, because Box2D works
// best if objects are about a metre in size, and moves them by at most two metres per step.
inline constexpr float canvasUnitsPerMetre = 100;

class Actor {
 public:
  // `owner` is the RigidBody, or the fixed Collider.
  Actor(b2World& world, Component& owner);
  ~Actor() { body->GetWorld()->DestroyBody(body); }
  Actor(const Actor&) = delete;

  const Ref<Component> owner;
  const Ref<RigidBody> rigid;  // empty for a fixed shape

  // Called before a step, to apply changes made by code. Returns true if other bodies must wake up, because they may
  // have lost their support, or this body may now be in their way.
  bool SyncFromObjects(const std::vector<Ref<Collider>>& colliders);
  void OnStepFinished();  // called after a step
  // Shows the object between its positions before and after the last step. `fraction` is from 0 to 1.
  void Show(float fraction);

  void Wake();
  bool IsMoving() const;

  static Actor& Of(b2Fixture& fixture);

 private:
  struct Shape {
    Collider::Geometry geometry;
    Transform toBody;  // in canvas units
    bool operator==(const Shape&) const = default;
  };
  // The values that the fixtures and the mass depend on, apart from the shapes.
  struct BodyProperties {
    BodyKind kind = BodyKind::Static;
    float bounce = 0, friction = 0.4f, mass = 0;
    bool massFromArea = false;
    std::optional<Vec2> centreOfMass;
    bool operator==(const BodyProperties&) const = default;
  };
  struct Pose {
    Vec2 position;  // on the canvas
    float degrees = 0;
  };

  BodyProperties PropertiesFromRigidBody() const;
  std::vector<Shape> ShapesFrom(const std::vector<Ref<Collider>>& colliders) const;
  Transform ShapeToBody(const SceneObject& shapeObject) const;
  void Rebuild();
  void AddFixtures(const Shape& shape);
  void AddCircleFixture(const Shape& shape);
  void AddLineFixtures(const Shape& shape);
  void AddPolygonFixtures(const Shape& shape);
  void AddFixture(const b2Shape& shape);
  void UpdateMass();
  void MoveObject(float fraction);
  bool SyncPoseFromObject(bool evenIfUnchanged);
  void SyncMotionFromObject();
  void ApplyPushes();
  Pose BodyPose() const;
  Pose ObjectPose() const;
  Vec2 BodyVelocity() const;
  float BodySpin() const;
  bool WasObjectMovedByCode(const Pose& objectPose) const;
  bool WasObjectRotatedByCode(const Pose& objectPose) const;

  b2Body* body;
  std::vector<Shape> shapes;
  std::optional<BodyProperties> properties;
  Pose before, shown;  // the body's pose before the last step; the pose we last gave the object
  bool moves = false;  // in the last step
};

}  // namespace Physics
