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
    for (auto [side, other] : {std::pair(&first, &second), std::pair(&second, &first)}) {
      // An earlier handler may have destroyed one of the objects. The other one then only gets onContactEnd.
      bool isNews = other->object || event == &RigidBody::onContactEnd;
      if (isNews && side->rigid && side->rigid->IsActiveAndEnabled()) (*side->rigid.*event).Call({other->object});
    }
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
    world.Step(float(stepLength), 8, 3);
    for (auto& actor : actors) actor->OnStepFinished();
    for (b2Contact* contact = world.GetContactList(); contact; contact = contact->GetNext())
      if (contact->IsTouching()) Note(*contact);
    TellOfContacts();
  }

  bool IsEmpty() const { return bodies.empty() && colliders.empty() && touching.empty(); }

 private:
  b2World world{{0, 0}};
  std::vector<std::unique_ptr<Actor>> actors;  // declared after `world`, because they must be destroyed before it
  Touches touching, inThisStep;

  void FollowObjects() {
    auto hasLeft = [](const auto& component) { return !component || !component->IsActiveAndEnabled(); };
    std::erase_if(bodies, hasLeft);
    std::erase_if(colliders, hasLeft);

    std::vector<Component*> owners;
    std::map<Component*, std::vector<Ref<Collider>>> shapesOf;
    for (const Ref<RigidBody>& body : bodies) owners.push_back(body.Get());
    for (const Ref<Collider>& collider : colliders) {
      Ref<RigidBody> body = collider->object->GetInParents<RigidBody>();
      if (!body) owners.push_back(collider.Get());
      shapesOf[body ? body.Get() : static_cast<Component*>(collider.Get())].push_back(collider);
    }
    MatchActors(owners);

    bool changed = false;
    for (auto& actor : actors) changed |= actor->SyncFromObjects(shapesOf[actor->owner.Get()]);
    if (changed)
      for (auto& actor : actors) actor->Wake();
  }

  // Makes sure that there is exactly one actor for each owner.
  void MatchActors(const std::vector<Component*>& owners) {
    auto ownerOf = [](const std::unique_ptr<Actor>& actor) { return actor->owner.Get(); };
    if (std::ranges::equal(actors, owners, {}, ownerOf)) return;
    std::erase_if(actors, [&](const auto& actor) { return std::ranges::count(owners, ownerOf(actor)) == 0; });
    std::vector<std::unique_ptr<Actor>> matched;
    for (Component* owner : owners) {
      auto found = std::ranges::find_if(actors, [&](const auto& actor) { return actor && ownerOf(actor) == owner; });
      matched.push_back(found != actors.end() ? std::move(*found) : std::make_unique<Actor>(world, *owner));
    }
    actors = std::move(matched);
  }

  // Without this, we'd miss bodies that touch and bounce off within a single step.
  void BeginContact(b2Contact* contact) override { Note(*contact); }

  void Note(b2Contact& contact) {
    auto sideOf = [](b2Fixture* fixture) {
      Actor& actor = Actor::Of(*fixture);
      return Touch::Side{actor.rigid, actor.owner->object};
    };
    b2Fixture *a = contact.GetFixtureA(), *b = contact.GetFixtureB();
    Touch touch{sideOf(a), sideOf(b), Actor::Of(*a).IsMoving() || Actor::Of(*b).IsMoving()};
    if (touch.first.object->Id() > touch.second.object->Id()) std::swap(touch.first, touch.second);
    inThisStep.try_emplace({touch.first.object->Id(), touch.second.object->Id()}, touch);
  }

  void TellOfContacts() {
    Touches before = std::exchange(touching, std::exchange(inThisStep, {}));
    for (const auto& [pair, touch] : before)
      if (!touching.contains(pair)) touch.Tell(&RigidBody::onContactEnd);
    for (const auto& [pair, touch] : touching) {
      if (!before.contains(pair)) touch.Tell(&RigidBody::onContactStart);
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
  if (std::ranges::none_of(list, [&](const Ref<T>& known) { return known.Get() == &component; }))
    list.push_back(&component);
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
  return std::ranges::any_of(world->bodies, [](const Ref<RigidBody>& body) {
    if (!body || !body->IsActiveAndEnabled() || body->body == BodyKind::Static) return false;
    return !body->IsAsleep() || body->Velocity() != Vec2() || body->Spin() != 0;
  });
}

}  // namespace Physics
