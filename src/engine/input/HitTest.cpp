// Finds the object that a finger touches: the last one drawn at its position that catches touches there.
#include "engine/animation/YAxisRotation.h"
#include "engine/drawing/graphics/Graphic.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/input/Pointer.h"

namespace {
class HitTest {
 public:
  explicit HitTest(Vec2 position) : position(position) {}

  Ref<SceneObject> Run() {
    for (const Ref<SceneObject>& layer : Stage::Layers()) {
      Visit(*layer, {}, {});
      for (size_t i = 0; i < raised.size(); ++i) {
        Raised next = raised[i];  // a copy, because Visit may add to the list
        Visit(*next.object, next.parent, {.catches = next.catches}, true);
      }
      raised.clear();
    }
    return hit;
  }

 private:
  struct Above {
    bool catches = true;  // false if a Group above lets touches through
    bool shows = true;    // false if a Mask above hides this position
  };
  struct Raised {
    SceneObject* object;
    Transform parent;
    bool catches;
  };
  Vec2 position;
  SceneObject* hit = nullptr;
  std::vector<Raised> raised;  // drawn on top of all others, and not cut off by their masks

  // Visits objects in drawing order, so that the last hit is the topmost.
  void Visit(SceneObject& object, const Transform& parent, Above above, bool isRaised = false) {
    if (!object.ActiveSelf()) return;
    const Mask* mask = nullptr;
    const YAxisRotation* turn = nullptr;
    std::vector<const Graphic*> graphics;
    for (Component* component : object.Components()) {
      auto* visual = dynamic_cast<Visual*>(component);
      if (!visual || !visual->IsEnabled()) continue;
      if (auto* graphic = dynamic_cast<Graphic*>(visual)) graphics.push_back(graphic);
      else if (auto* group = dynamic_cast<Group*>(visual)) above.catches &= group->catchesTouches;
      else if (auto* own = dynamic_cast<Mask*>(visual)) mask = own;
      else if (auto* turned = dynamic_cast<YAxisRotation*>(visual)) turn = turned;
    }
    if (!isRaised)
      for (const Graphic* graphic : graphics)
        if (graphic->drawOnTop) return raised.push_back({&object, parent, above.catches});

    Transform place = parent * Transform::Of(object.LocalPosition(), object.Rotation(), object.Scale());
    if (turn) place = place * turn->ProjectionTransform();
    if (place.Determinant() == 0) return;  // scaled to nothing
    if (above.catches && above.shows)
      for (const Graphic* graphic : graphics)
        if (graphic->CatchesTouchAt(place.Inverse().Point(position))) hit = &object;
    above.shows = above.shows && (!mask || mask->Shows(position));
    for (size_t i = 0; i < object.ChildCount(); ++i) Visit(*object.Child(i), place, above);
  }
};
}  // namespace

Ref<SceneObject> Input::TopmostObjectAt(Vec2 position) { return HitTest(position).Run(); }
