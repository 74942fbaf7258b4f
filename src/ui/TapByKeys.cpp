#include "ui/TapByKeys.h"

#include <algorithm>

#include "engine/input/Keys.h"
#include "engine/objects/Layouts.h"
#include "engine/widgets/Pressable.h"

COMPONENT(TapByKeys)

static Vec2 MiddleOnCanvas(const SceneObject& object) { return object.ToCanvas().Point(object.LocalRect().Centre()); }

template <class Handler>
static void AddTargets(const SceneObject& root, std::vector<Ref<SceneObject>>& targets) {
  for (const Ref<Handler>& handler : root.GetAllBelow<Handler>()) {
    auto* component = dynamic_cast<Component*>(handler.Get());
    Ref<SceneObject> object = component->object;
    Ref<SceneObject> hit = Input::HitAt(MiddleOnCanvas(*object));
    bool isOff = object->Get<Pressable>() && !object->Get<Pressable>()->TakesPresses();
    bool canBeTapped = component->IsRunning() && !isOff && hit && hit->IsBelow(*object);
    if (canBeTapped && !std::ranges::count(targets, object)) targets.push_back(object);
  }
}

std::vector<Ref<SceneObject>> TapByKeys::Targets() const {
  std::vector<Ref<SceneObject>> targets;
  AddTargets<HandlesPointerClick>(*object, targets);
  AddTargets<HandlesPointerUp>(*object, targets);
  std::ranges::sort(targets, {}, [](const Ref<SceneObject>& target) {
    Vec2 middle = MiddleOnCanvas(*target);
    return std::pair(-std::round(middle.y), middle.x);
  });
  return targets;
}

void TapByKeys::Update() {
  bool isBack = Input::IsKeyHeld(Key::LeftShift) || Input::IsKeyHeld(Key::RightShift);
  if (Input::IsKeyDown(Key::Tab)) ChooseNext(isBack ? -1 : 1);
  if (Input::IsKeyDown(Key::Left)) ChooseTowards({-1, 0});
  if (Input::IsKeyDown(Key::Right)) ChooseTowards({1, 0});
  if (Input::IsKeyDown(Key::Up)) ChooseTowards({0, 1});
  if (Input::IsKeyDown(Key::Down)) ChooseTowards({0, -1});
}

void TapByKeys::ChooseNext(int step) {
  std::vector<Ref<SceneObject>> targets = Targets();
  if (targets.empty()) return;
  const int count = int(targets.size());
  const int present = int(std::ranges::find(targets, chosen) - targets.begin());
  if (present == count) return Choose(step > 0 ? targets.front() : targets.back());
  Choose(targets[(present + step + count) % count]);
}

// The nearest one that way; what lies aside counts as further off.
void TapByKeys::ChooseTowards(Vec2 direction) {
  if (!chosen) return ChooseNext(1);
  Ref<SceneObject> nearest;
  float shortest = 0;
  for (const Ref<SceneObject>& target : Targets()) {
    Vec2 way = MiddleOnCanvas(*target) - MiddleOnCanvas(*chosen);
    float ahead = Dot(way, direction), distance = ahead + 2 * std::abs(Cross(way, direction));
    if (ahead < 1 || (nearest && distance >= shortest)) continue;
    nearest = target;
    shortest = distance;
  }
  if (nearest) Choose(nearest);
}

void TapByKeys::Choose(const Ref<SceneObject>& target) {
  chosen = target;
  if (!ring) ring = Instantiate({"ui/TapByKeys"}, object.Get());
  ring->SetAsLastSibling();
}

void TapByKeys::LateUpdate() {
  bool isShown = chosen && chosen->IsActive();
  if (ring) ring->SetActive(isShown);
  if (!isShown) return;
  if (Input::IsKeyDown(Key::Return) || Input::IsKeyDown(Key::KeypadEnter) || Input::IsKeyDown(Key::Space)) {
    Vec2 middle = MiddleOnCanvas(*chosen);
    Input::PointerPressed(0, middle);
    Input::PointerReleased(0, middle);
  }
  if (!chosen) return;
  ring->SetPosition(MiddleOnCanvas(*chosen));
  ring->SetSize(chosen->Size() + Vec2(24, 24));
}
