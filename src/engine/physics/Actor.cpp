#include "engine/physics/Actor.h"

#include "engine/objects/Stage.h"

namespace Physics {
namespace {

constexpr float radiansPerDegree = std::numbers::pi_v<float> / 180;

b2Vec2 InMetres(Vec2 canvas) { return {canvas.x / canvasUnitsPerMetre, canvas.y / canvasUnitsPerMetre}; }
Vec2 OnCanvas(b2Vec2 metres) { return Vec2(metres.x, metres.y) * canvasUnitsPerMetre; }
float MetresPerWorldUnit() { return Stage::CanvasUnitsPerWorldUnit() / canvasUnitsPerMetre; }

b2BodyType TypeOf(BodyKind kind) {
  switch (kind) {
    case BodyKind::Dynamic: return b2_dynamicBody;
    case BodyKind::Kinematic: return b2_kinematicBody;
    default: return b2_staticBody;
  }
}

// Box2D treats corners as one if they are nearer than this, so a thinner shape could collapse.
constexpr float minThickness = b2_linearSlop / 2;

// A thin shape has little area for its perimeter: twice the area divided by the perimeter is about its thickness.
bool IsThickEnough(const std::vector<b2Vec2>& corners) {
  float doubleArea = 0;
  float perimeter = 0;
  for (size_t i = 0; i < corners.size(); i++) {
    const b2Vec2 next = corners[(i + 1) % corners.size()];
    doubleArea += b2Cross(corners[i] - corners[0], next - corners[0]);
    perimeter += b2Distance(corners[i], next);
  }
  return std::abs(doubleArea) > perimeter * minThickness;
}

// Returns nullopt for tiny or very thin pieces, because Box2D would abort the program.
std::optional<b2PolygonShape> PolygonOf(const ConvexPiece& piece, const Transform& toBody) {
  std::vector<b2Vec2> corners;
  for (Vec2 point : piece) {
    const b2Vec2 corner = InMetres(toBody.Point(point));
    auto isNear = [&](b2Vec2 other) { return b2Distance(corner, other) < b2_linearSlop; };
    if (std::ranges::none_of(corners, isNear)) corners.push_back(corner);
  }

  if (!IsThickEnough(corners)) return {};
  b2PolygonShape polygon;
  polygon.Set(corners.data(), int(corners.size()));
  return polygon;
}

}  // namespace

Actor::Actor(b2World& world, Component& owner) : owner(&owner), rigid(dynamic_cast<RigidBody*>(&owner)) {
  b2BodyDef definition;
  definition.userData.pointer = reinterpret_cast<uintptr_t>(this);
  body = world.CreateBody(&definition);
}

Actor& Actor::Of(b2Fixture& fixture) { return *reinterpret_cast<Actor*>(fixture.GetBody()->GetUserData().pointer); }

bool Actor::SyncFromObjects(const std::vector<Ref<Collider>>& colliders) {
  std::vector<Shape> newShapes = ShapesFrom(colliders);
  const BodyProperties newProperties = PropertiesFromRigidBody();
  const bool isOtherKind = !properties || properties->kind != newProperties.kind;
  const bool mustRebuild = newShapes != shapes || properties != newProperties;
  const bool hadShapes = !shapes.empty();

  // Always move a new body to its object. If the kind has changed, the object has stayed where it was last shown, which
  // may be up to a step behind its body, so the body has to go back there.
  const bool hasNewPose = SyncPoseFromObject(/*evenIfUnchanged=*/isOtherKind);
  if (mustRebuild) {
    shapes = std::move(newShapes);
    properties = newProperties;
    Rebuild();
  }
  if (rigid) SyncMotionFromObject();  // after the rebuild, because a static body takes no velocity
  before = BodyPose();

  // A body without shapes neither supports others nor gets in their way.
  const bool hasShapes = !shapes.empty();
  return (hasNewPose && hadShapes) || (mustRebuild && (hadShapes || hasShapes));
}

// --- Shapes and mass

std::vector<Actor::Shape> Actor::ShapesFrom(const std::vector<Ref<Collider>>& colliders) const {
  std::vector<Shape> result;
  for (const Ref<Collider>& collider : colliders) {
    result.push_back({collider->CurrentGeometry(), ShapeToBody(*collider->object)});
  }
  return result;
}

Actor::BodyProperties Actor::PropertiesFromRigidBody() const {
  if (!rigid) return {};
  return {rigid->body, rigid->bounce, rigid->friction, rigid->mass, rigid->massFromArea, rigid->centreOfMass};
}

// Converts the shape's local units to canvas units, relative to the body's position and rotation. `keepsSize` ignores
// the scale of the body's object and of those below it, but not that of its parents.
Transform Actor::ShapeToBody(const SceneObject& shapeObject) const {
  const SceneObject& top = *owner->object;
  const bool keepsSize = rigid && rigid->keepsSize;
  Transform toTop;
  for (const SceneObject* object = &shapeObject; object != &top; object = object->Parent()) {
    const Vec2 scale = keepsSize ? Vec2(1, 1) : object->Scale();
    toTop = Transform::Of(object->LocalPosition(), object->Rotation(), scale) * toTop;
  }
  const bool ignoresOwnScale = keepsSize && top.Parent();
  const SceneObject& scaledObject = ignoresOwnScale ? *top.Parent() : top;
  return Transform::Of({}, 0, scaledObject.CanvasScale()) * toTop;
}

void Actor::Rebuild() {
  while (b2Fixture* fixture = body->GetFixtureList()) body->DestroyFixture(fixture);
  body->SetType(TypeOf(properties->kind));
  for (const Shape& shape : shapes) AddFixtures(shape);
  if (properties->kind == BodyKind::Dynamic) UpdateMass();
  Wake();
}

void Actor::AddFixtures(const Shape& shape) {
  switch (shape.geometry.form) {
    case ColliderShape::Circle: return AddCircleFixture(shape);
    case ColliderShape::Line: return AddLineFixtures(shape);
    case ColliderShape::Box:
    case ColliderShape::Outline: return AddPolygonFixtures(shape);
  }
}

void Actor::AddCircleFixture(const Shape& shape) {
  const Rect& box = shape.geometry.box;
  b2CircleShape circle;
  circle.m_p = InMetres(shape.toBody.Point(box.Centre()));
  circle.m_radius = box.width / 2 * std::sqrt(std::abs(shape.toBody.Determinant())) / canvasUnitsPerMetre;
  if (circle.m_radius > b2_linearSlop) AddFixture(circle);
}

void Actor::AddLineFixtures(const Shape& shape) {
  const std::vector<Vec2>& points = shape.geometry.points;
  for (size_t i = 1; i < points.size(); i++) {
    const b2Vec2 start = InMetres(shape.toBody.Point(points[i - 1]));
    const b2Vec2 end = InMetres(shape.toBody.Point(points[i]));
    b2EdgeShape edge;
    edge.SetTwoSided(start, end);
    if (b2Distance(start, end) > b2_linearSlop) AddFixture(edge);
  }
}

void Actor::AddPolygonFixtures(const Shape& shape) {
  for (const ConvexPiece& piece : shape.geometry.Pieces()) {
    const std::optional<b2PolygonShape> polygon = PolygonOf(piece, shape.toBody);
    if (polygon) AddFixture(*polygon);
  }
}

void Actor::AddFixture(const b2Shape& shape) {
  b2FixtureDef fixture;
  fixture.shape = &shape;
  fixture.density = 1 / (MetresPerWorldUnit() * MetresPerWorldUnit());  // 1 per square world unit
  fixture.friction = properties->friction;
  fixture.restitution = properties->bounce;
  body->CreateFixture(&fixture);
}

// Applies the RigidBody's own mass and centre, if set, in place of what Box2D has computed from the area. Adjusts the
// inertia to match. It is relative to the body's origin, so by the parallel axis theorem, it is that around the centre
// of mass, plus the mass times the squared distance between the two.
void Actor::UpdateMass() {
  b2MassData data;
  body->GetMassData(&data);
  const bool hasArea = data.mass > 0;
  // The inertia around the centre of mass, per unit of mass. It doesn't change with the mass or the centre.
  const float spread = hasArea ? data.I / data.mass - data.center.LengthSquared() : 0;

  const bool usesAreaAsMass = properties->massFromArea && hasArea;
  if (!usesAreaAsMass) data.mass = properties->mass > 0 ? properties->mass : 1;
  if (properties->centreOfMass) data.center = InMetres(*properties->centreOfMass * Stage::CanvasUnitsPerWorldUnit());

  // Without an inertia, nothing that hits the body turns it. That's better than a tiny one, because Box2D subtracts the
  // part for the distance again, and would abort the program if rounding errors left nothing.
  constexpr float minSpread = 1e-4f;
  data.I = spread > minSpread ? data.mass * (spread + data.center.LengthSquared()) : 0;
  body->SetMassData(&data);
}

// --- Position and motion

Actor::Pose Actor::BodyPose() const { return {OnCanvas(body->GetPosition()), body->GetAngle() / radiansPerDegree}; }
Actor::Pose Actor::ObjectPose() const { return {owner->object->Position(), owner->object->CanvasRotation()}; }
Vec2 Actor::BodyVelocity() const { return OnCanvas(body->GetLinearVelocity()) / Stage::CanvasUnitsPerWorldUnit(); }
float Actor::BodySpin() const { return body->GetAngularVelocity() / radiansPerDegree; }

// Ignores tiny differences, because a change of parent can alter the last digits.
bool Actor::WasObjectMovedByCode(const Pose& objectPose) const {
  return Distance(objectPose.position, shown.position) > 0.01f;
}
bool Actor::WasObjectRotatedByCode(const Pose& objectPose) const {
  return std::abs(std::remainder(objectPose.degrees - shown.degrees, 360.f)) > 0.01f;
}

// Returns true if the body has been moved or rotated.
bool Actor::SyncPoseFromObject(bool evenIfUnchanged) {
  const Pose pose = ObjectPose();
  const bool hasMoved = evenIfUnchanged || WasObjectMovedByCode(pose);
  const bool hasTurned = evenIfUnchanged || WasObjectRotatedByCode(pose);
  if (!hasMoved && !hasTurned) return false;
  const bool isValid = InMetres(pose.position).IsValid() && std::isfinite(pose.degrees);
  if (!isValid) return false;

  const b2Vec2 position = hasMoved ? InMetres(pose.position) : body->GetPosition();
  const float angle = hasTurned ? pose.degrees * radiansPerDegree : body->GetAngle();
  body->SetTransform(position, angle);
  shown = pose;
  Wake();
  return true;
}

void Actor::SyncMotionFromObject() {
  if (body->GetGravityScale() != rigid->gravityScale) Wake();
  body->SetGravityScale(rigid->gravityScale);
  body->SetLinearDamping(rigid->damping);
  body->SetAngularDamping(rigid->spinDamping);
  body->SetBullet(rigid->continuous);

  // Only set a velocity that has changed, because setting it keeps the body awake.
  const float worldUnit = Stage::CanvasUnitsPerWorldUnit();
  if (rigid->velocity != BodyVelocity()) body->SetLinearVelocity(InMetres(rigid->velocity * worldUnit));
  if (rigid->spin != BodySpin()) body->SetAngularVelocity(rigid->spin * radiansPerDegree);

  ApplyPushes();
}

void Actor::ApplyPushes() {
  const Vec2 impulse = std::exchange(rigid->impulse, {});
  const Vec2 canvasImpulse = impulse * Stage::CanvasUnitsPerWorldUnit();
  if (impulse != Vec2()) body->ApplyLinearImpulseToCenter(InMetres(canvasImpulse), /*wake=*/true);

  const float angularImpulse = std::exchange(rigid->angularImpulse, 0);
  const float metres = MetresPerWorldUnit();  // squared below, because an angular impulse contains a squared length
  if (angularImpulse != 0) body->ApplyAngularImpulse(angularImpulse * metres * metres, /*wake=*/true);
}

void Actor::OnStepFinished() {
  if (!rigid) return;
  rigid->velocity = BodyVelocity();
  rigid->spin = BodySpin();
  rigid->asleep = !IsMoving();
  const bool movedBefore = moves;
  moves = IsMoving();
  // A body that has just fallen asleep must still be shown at its final position.
  if (moves || movedBefore) MoveObject(1);
}

void Actor::Show(float fraction) {
  if (moves && rigid) MoveObject(fraction);
}

void Actor::MoveObject(float fraction) {
  const bool hasChangedKind = rigid->body != properties->kind;  // by code, since the last step
  if (!rigid->IsActiveAndEnabled() || hasChangedKind) return;

  // If code has moved or rotated the object since, that comes first. The next step applies it to the body.
  const Pose objectPose = ObjectPose();
  const Pose after = BodyPose();
  SceneObject& object = *rigid->object;
  if (!WasObjectMovedByCode(objectPose)) {
    object.SetPosition(Lerp(before.position, after.position, fraction));
    shown.position = object.Position();
  }
  if (!WasObjectRotatedByCode(objectPose)) {
    object.SetCanvasRotation(Lerp(before.degrees, after.degrees, fraction));
    shown.degrees = object.CanvasRotation();
  }
}

void Actor::Wake() {
  if (body->GetType() != b2_staticBody) body->SetAwake(true);
}

bool Actor::IsMoving() const {
  const bool isDynamic = body->GetType() == b2_dynamicBody;
  if (isDynamic) return body->IsAwake();
  return body->GetLinearVelocity().LengthSquared() > 0 || body->GetAngularVelocity() != 0;
}

}  // namespace Physics
