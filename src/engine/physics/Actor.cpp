#include "engine/physics/Actor.h"

#include "engine/objects/Stage.h"

namespace Physics {
namespace {

constexpr float radiansPerDegree = std::numbers::pi_v<float> / 180;

b2Vec2 InMetres(Vec2 canvas) { return {canvas.x / canvasUnitsPerMetre, canvas.y / canvasUnitsPerMetre}; }
Vec2 OnCanvas(b2Vec2 metres) { return Vec2(metres.x, metres.y) * canvasUnitsPerMetre; }
float MetresPerWorldUnit() { return Stage::CanvasUnitsPerWorldUnit() / canvasUnitsPerMetre; }

b2BodyType TypeOf(BodyKind kind) {
  return kind == BodyKind::Dynamic ? b2_dynamicBody : kind == BodyKind::Kinematic ? b2_kinematicBody : b2_staticBody;
}

// Returns nullopt for tiny or very thin pieces, because Box2D would abort the program.
std::optional<b2PolygonShape> PolygonOf(const ConvexPiece& piece, const Transform& toBody) {
  std::vector<b2Vec2> corners;
  for (Vec2 point : piece) {
    b2Vec2 corner = InMetres(toBody.Point(point));
    auto isNear = [&](b2Vec2 other) { return b2Distance(corner, other) < b2_linearSlop; };
    if (std::ranges::none_of(corners, isNear)) corners.push_back(corner);
  }
  float twiceArea = 0, around = 0;
  for (size_t i = 0; i < corners.size(); i++) {
    b2Vec2 next = corners[(i + 1) % corners.size()];
    twiceArea += b2Cross(corners[i] - corners[0], next - corners[0]);
    around += b2Distance(corners[i], next);
  }
  if (!(std::abs(twiceArea) > around * b2_linearSlop / 2)) return {};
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
  std::vector<Shape> wanted;
  for (const Ref<Collider>& collider : colliders)
    wanted.push_back({collider->CurrentGeometry(), ShapeToBody(*collider->object)});
  BodyProperties wantedProperties = PropertiesFromRigidBody();
  bool otherKind = !properties || properties->kind != wantedProperties.kind;
  bool changed = SyncPoseFromObject(otherKind) && !shapes.empty();
  if (wanted != shapes || properties != wantedProperties) {
    changed |= !wanted.empty() || !shapes.empty();
    shapes = std::move(wanted);
    properties = wantedProperties;
    Rebuild();
  }
  if (rigid) SyncMotionFromObject();
  before = BodyPose();
  return changed;
}

// --- Shapes and mass

Actor::BodyProperties Actor::PropertiesFromRigidBody() const {
  if (!rigid) return {};
  return {rigid->body, rigid->bounce, rigid->friction, rigid->mass, rigid->massFromArea, rigid->centreOfMass};
}

Transform Actor::ShapeToBody(const SceneObject& shapeObject) const {
  const SceneObject& top = *owner->object;
  bool keepsSize = rigid && rigid->keepsSize;
  Transform toTop;
  for (const SceneObject* object = &shapeObject; object != &top; object = object->Parent())
    toTop =
        Transform::Of(object->LocalPosition(), object->Rotation(), keepsSize ? Vec2(1, 1) : object->Scale()) * toTop;
  return Transform::Of({}, 0, (keepsSize && top.Parent() ? *top.Parent() : top).WorldScale()) * toTop;
}

void Actor::Rebuild() {
  while (b2Fixture* fixture = body->GetFixtureList()) body->DestroyFixture(fixture);
  body->SetType(TypeOf(properties->kind));
  for (const Shape& part : shapes) AddFixtures(part);
  if (properties->kind == BodyKind::Dynamic) UpdateMass();
  Wake();
}

void Actor::AddFixtures(const Shape& part) {
  const auto& [figure, toBody] = part;
  auto add = [&](const b2Shape& shape) {
    b2FixtureDef fixture;
    fixture.shape = &shape;
    fixture.density = 1 / (MetresPerWorldUnit() * MetresPerWorldUnit());
    fixture.friction = properties->friction;
    fixture.restitution = properties->bounce;
    body->CreateFixture(&fixture);
  };
  if (figure.form == ColliderShape::Circle) {
    b2CircleShape circle;
    circle.m_p = InMetres(toBody.Point(figure.box.Centre()));
    circle.m_radius = figure.box.width / 2 * std::sqrt(std::abs(toBody.Determinant())) / canvasUnitsPerMetre;
    if (circle.m_radius > b2_linearSlop) add(circle);
  } else if (figure.form == ColliderShape::Line) {
    for (size_t i = 1; i < figure.points.size(); i++) {
      b2EdgeShape edge;
      edge.SetTwoSided(InMetres(toBody.Point(figure.points[i - 1])), InMetres(toBody.Point(figure.points[i])));
      if (b2Distance(edge.m_vertex1, edge.m_vertex2) > b2_linearSlop) add(edge);
    }
  } else {
    for (const ConvexPiece& piece : figure.Pieces())
      if (auto polygon = PolygonOf(piece, toBody)) add(*polygon);
  }
}

// Applies the RigidBody's own mass and centre, if set, in place of what Box2D has computed from the area. Adjusts the
// inertia to match, which is relative to the body's origin.
void Actor::UpdateMass() {
  b2MassData data;
  body->GetMassData(&data);
  float spread = data.mass > 0 ? data.I / data.mass - data.center.LengthSquared() : 0;
  if (!properties->massFromArea || data.mass <= 0) data.mass = properties->mass > 0 ? properties->mass : 1;
  if (properties->centreOfMass) data.center = InMetres(*properties->centreOfMass * Stage::CanvasUnitsPerWorldUnit());
  data.I = spread > 1e-4f ? data.mass * (spread + data.center.LengthSquared()) : 0;
  body->SetMassData(&data);
}

// --- Position and motion

Actor::Pose Actor::BodyPose() const { return {OnCanvas(body->GetPosition()), body->GetAngle() / radiansPerDegree}; }
Actor::Pose Actor::ObjectPose() const { return {owner->object->Position(), owner->object->WorldRotation()}; }
Vec2 Actor::BodyVelocity() const { return OnCanvas(body->GetLinearVelocity()) / Stage::CanvasUnitsPerWorldUnit(); }
float Actor::BodySpin() const { return body->GetAngularVelocity() / radiansPerDegree; }

// Ignores tiny differences, because a change of parent can alter the last digits.
bool Actor::WasObjectMovedByCode(const Pose& objectPose) const {
  return Distance(objectPose.position, shown.position) > 0.01f;
}
bool Actor::WasObjectRotatedByCode(const Pose& objectPose) const {
  return std::abs(std::remainder(objectPose.degrees - shown.degrees, 360.f)) > 0.01f;
}

bool Actor::SyncPoseFromObject(bool evenIfUnchanged) {
  Pose now = ObjectPose();
  bool moved = evenIfUnchanged || WasObjectMovedByCode(now), turned = evenIfUnchanged || WasObjectRotatedByCode(now);
  if (!moved && !turned) return false;
  if (!InMetres(now.position).IsValid() || !std::isfinite(now.degrees)) return false;
  body->SetTransform(moved ? InMetres(now.position) : body->GetPosition(),
                     turned ? now.degrees * radiansPerDegree : body->GetAngle());
  shown = now;
  Wake();
  return true;
}

void Actor::SyncMotionFromObject() {
  float metres = MetresPerWorldUnit();
  if (body->GetGravityScale() != rigid->gravityScale) Wake();
  body->SetGravityScale(rigid->gravityScale);
  body->SetLinearDamping(rigid->damping);
  body->SetAngularDamping(rigid->spinDamping);
  body->SetBullet(rigid->continuous);
  // Only set a velocity that has changed, because setting it keeps the body awake.
  if (rigid->velocity != BodyVelocity())
    body->SetLinearVelocity(InMetres(rigid->velocity * Stage::CanvasUnitsPerWorldUnit()));
  if (rigid->spin != BodySpin()) body->SetAngularVelocity(rigid->spin * radiansPerDegree);
  if (Vec2 impulse = std::exchange(rigid->impulse, {}); impulse != Vec2())
    body->ApplyLinearImpulseToCenter(InMetres(impulse * Stage::CanvasUnitsPerWorldUnit()), true);
  if (float torque = std::exchange(rigid->angularImpulse, 0)) body->ApplyAngularImpulse(torque * metres * metres, true);
}

void Actor::OnStepFinished() {
  if (!rigid) return;
  rigid->velocity = BodyVelocity();
  rigid->spin = BodySpin();
  rigid->asleep = !IsMoving();
  moves = moves || IsMoving();  // a body that has just fallen asleep must still be shown at its final position
  Show(1);
  moves = IsMoving();
}

void Actor::Show(float fraction) {
  if (!moves || !rigid || !rigid->IsActiveAndEnabled() || rigid->body != properties->kind) return;
  Pose now = ObjectPose(), goal = BodyPose();
  SceneObject& object = *rigid->object;
  if (!WasObjectMovedByCode(now)) {
    object.SetPosition(Lerp(before.position, goal.position, fraction));
    shown.position = object.Position();
  }
  if (!WasObjectRotatedByCode(now)) {
    object.SetWorldRotation(Lerp(before.degrees, goal.degrees, fraction));
    shown.degrees = object.WorldRotation();
  }
}

void Actor::Wake() {
  if (body->GetType() != b2_staticBody) body->SetAwake(true);
}

bool Actor::IsMoving() const {
  if (body->GetType() == b2_dynamicBody) return body->IsAwake();
  return body->GetLinearVelocity().LengthSquared() > 0 || body->GetAngularVelocity() != 0;
}

}  // namespace Physics
