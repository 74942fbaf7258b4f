#include "engine/physics/Physics.h"

#include <map>
#include <memory>

#include "engine/objects/Stage.h"
#include "engine/physics/Actor.h"

namespace Physics {
namespace {

constexpr float gravity = 9.81f;  // world units per second squared

struct Touch {
  struct Side {
    Ref<RigidBody> rigid;
    Ref<SceneObject> object;
  };
  Side first, second;
  bool moving = false;

  void Tell(Event<const Contact&> RigidBody::* event) const {
    TellSide(first, second, event);
    TellSide(second, first, event);
  }

 private:
  static void TellSide(const Side& side, const Side& other, Event<const Contact&> RigidBody::* event) {
    // An earlier handler may have destroyed one of the objects. The other one then only gets onContactEnd.
    const bool isNews = other.object || event == &RigidBody::onContactEnd;
    const bool takesPart = side.rigid && side.rigid->IsActiveAndEnabled();
    if (isNews && takesPart) (*side.rigid.*event).Call({other.object});
  }
};
using Touches = std::map<std::pair<int64_t, int64_t>, Touch>;  // by the objects' IDs, the lower one first

class World : b2ContactListener {
 public:
  World() { world.SetContactListener(this); }

  std::vector<Ref<RigidBody>> bodies;
  std::vector<Ref<Collider>> colliders;
  std::vector<std::unique_ptr<Actor>>& Actors() { return actors; }

  void Step() {
    FollowObjects();
    world.SetGravity({0, -gravity * Stage::CanvasUnitsPerWorldUnit() / canvasUnitsPerMetre});
    constexpr int velocityIterations = 8, positionIterations = 3;
    world.Step(float(stepLength), velocityIterations, positionIterations);
    for (auto& actor : actors) actor->OnStepFinished();
    // BeginContact has only noted the new contacts, so add those that continue.
    for (b2Contact* contact = world.GetContactList(); contact; contact = contact->GetNext()) {
      if (contact->IsTouching()) Note(*contact);
    }
    TellOfContacts();
  }

  bool IsEmpty() const { return bodies.empty() && colliders.empty() && touching.empty(); }

 private:
  b2World world{{0, 0}};
  std::vector<std::unique_ptr<Actor>> actors;  // declared after `world`, because they must be destroyed before it
  Touches touching, inThisStep;

  // The components that get an actor, and the shapes of each.
  struct Owners {
    std::vector<Component*> components;
    std::map<Component*, std::vector<Ref<Collider>>> shapesOf;
  };

  // Applies changes made by code to the bodies.
  void FollowObjects() {
    auto hasLeft = [](const auto& component) { return !component || !component->IsActiveAndEnabled(); };
    std::erase_if(bodies, hasLeft);
    std::erase_if(colliders, hasLeft);
    Owners owners = FindOwners();
    MatchActors(owners.components);

    bool mustWakeAll = false;  // because bodies may have lost their support, or may now be in the way of others
    for (auto& actor : actors) mustWakeAll |= actor->SyncFromObjects(owners.shapesOf[actor->owner.Get()]);
    if (!mustWakeAll) return;
    for (auto& actor : actors) actor->Wake();
  }

  Owners FindOwners() const {
    Owners owners;
    for (const Ref<RigidBody>& body : bodies) owners.components.push_back(body.Get());
    for (const Ref<Collider>& collider : colliders) {
      const Ref<RigidBody> body = collider->object->GetInParents<RigidBody>();
      if (body) {
        owners.shapesOf[body.Get()].push_back(collider);  // ignored if the body isn't in `bodies`
      } else {
        // A shape without a body is fixed, and has its own actor.
        owners.components.push_back(collider.Get());
        owners.shapesOf[collider.Get()].push_back(collider);
      }
    }
    return owners;
  }

  // Makes sure that there is exactly one actor for each owner, in the same order.
  void MatchActors(const std::vector<Component*>& owners) {
    auto ownerOf = [](const std::unique_ptr<Actor>& actor) { return actor->owner.Get(); };
    if (std::ranges::equal(actors, owners, {}, ownerOf)) return;

    std::erase_if(actors, [&](const auto& actor) { return std::ranges::count(owners, ownerOf(actor)) == 0; });
    std::vector<std::unique_ptr<Actor>> matched;
    for (Component* owner : owners) {
      auto isForOwner = [&](const auto& actor) { return actor && ownerOf(actor) == owner; };
      const auto found = std::ranges::find_if(actors, isForOwner);
      if (found != actors.end()) matched.push_back(std::move(*found));
      else matched.push_back(std::make_unique<Actor>(world, *owner));
    }
    actors = std::move(matched);
  }

  // Without this, we'd miss bodies that touch and bounce off within a single step.
  void BeginContact(b2Contact* contact) override { Note(*contact); }

  // Adds the two objects to `inThisStep`, unless others of their shapes have already touched.
  void Note(b2Contact& contact) {
    const Actor& a = Actor::Of(*contact.GetFixtureA());
    const Actor& b = Actor::Of(*contact.GetFixtureB());
    Touch touch{{a.rigid, a.owner->object}, {b.rigid, b.owner->object}, a.IsMoving() || b.IsMoving()};
    // The same two objects always get the same key, so that a contact can be found again in the next step.
    if (touch.first.object->Id() > touch.second.object->Id()) std::swap(touch.first, touch.second);
    inThisStep.try_emplace({touch.first.object->Id(), touch.second.object->Id()}, touch);
  }

  void TellOfContacts() {
    const Touches before = std::move(touching);
    touching = std::exchange(inThisStep, {});
    for (const auto& [pair, touch] : before) {
      if (!touching.contains(pair)) touch.Tell(&RigidBody::onContactEnd);
    }
    for (const auto& [pair, touch] : touching) {
      const bool isNew = !before.contains(pair);
      if (isNew) touch.Tell(&RigidBody::onContactStart);
      else if (touch.moving) touch.Tell(&RigidBody::onContactStay);
    }
  }
};

std::unique_ptr<World> world;  // exists only while something takes part

World& GetOrCreateWorld() {
  if (!world) world = std::make_unique<World>();
  return *world;
}

template <class T>
void AddOnce(std::vector<Ref<T>>& list, T& component) {
  const bool isKnown = std::ranges::any_of(list, [&](const Ref<T>& known) { return known.Get() == &component; });
  if (!isKnown) list.push_back(&component);
}

}  // namespace

void Add(RigidBody& body) { AddOnce(GetOrCreateWorld().bodies, body); }
void Add(Collider& shape) { AddOnce(GetOrCreateWorld().colliders, shape); }

void Step() {
  if (!world) return;
  world->Step();
  if (world->IsEmpty()) world.reset();
}

void InterpolateObjects(float fraction) {
  if (!world) return;
  for (auto& actor : world->Actors()) actor->Show(std::clamp(fraction, 0.f, 1.f));
}

bool IsAnyBodyMoving() {
  if (!world) return false;
  auto isMoving = [](const Ref<RigidBody>& body) {
    const bool canMove = body && body->IsActiveAndEnabled() && body->body != BodyKind::Static;
    return canMove && (!body->IsAsleep() || body->Velocity() != Vec2() || body->Spin() != 0);
  };
  return std::ranges::any_of(world->bodies, isMoving);
}

}  // namespace Physics
