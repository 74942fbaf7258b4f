// Finds the object that a finger touches: the last one drawn at its position that catches touches there.
#include <algorithm>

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
      Visit(*layer, /*parentToCanvas=*/{}, /*above=*/{});
      VisitRaised();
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
    Transform parentToCanvas;
    bool catches;
  };
  // The components of an object that matter here.
  struct Visuals {
    std::vector<const Graphic*> graphics;
    const Mask* mask = nullptr;
    const YAxisRotation* rotation = nullptr;
    bool catches = true;  // false if its Group lets touches through
  };
  Vec2 position;
  SceneObject* hit = nullptr;
  std::vector<Raised> raised;  // drawn on top of the rest of the layer, and not cut off by its masks

  static Visuals FindVisuals(const SceneObject& object) {
    Visuals found;
    for (const Component* component : object.Components()) {
      auto* visual = dynamic_cast<const Visual*>(component);
      if (!visual || !visual->IsEnabled()) continue;
      if (auto* graphic = dynamic_cast<const Graphic*>(visual)) found.graphics.push_back(graphic);
      else if (auto* group = dynamic_cast<const Group*>(visual)) found.catches &= group->catchesTouches;
      else if (auto* mask = dynamic_cast<const Mask*>(visual)) found.mask = mask;
      else if (auto* rotation = dynamic_cast<const YAxisRotation*>(visual)) found.rotation = rotation;
    }
    return found;
  }

  static Transform ToCanvas(const SceneObject& object, const Visuals& visuals, const Transform& parentToCanvas) {
    const Transform toCanvas =
        parentToCanvas * Transform::Of(object.LocalPosition(), object.Rotation(), object.Scale());
    return visuals.rotation ? toCanvas * visuals.rotation->ProjectionTransform() : toCanvas;
  }

  bool CatchesTouch(const Visuals& visuals, const Transform& toCanvas) const {
    return std::ranges::any_of(visuals.graphics, [&](const Graphic* graphic) {
      return graphic->CatchesTouchAt(toCanvas.Inverse().Point(position));
    });
  }

  // Raised objects can contain others, which Visit adds to the end of the list.
  void VisitRaised() {
    for (size_t i = 0; i < raised.size(); ++i) {
      const Raised next = raised[i];  // a copy, because the list may grow
      Visit(*next.object, next.parentToCanvas, {.catches = next.catches}, /*isRaised=*/true);
    }
    raised.clear();
  }

  // Visits objects in drawing order, so that the last hit is the topmost.
  void Visit(SceneObject& object, const Transform& parentToCanvas, Above above, bool isRaised = false) {
    if (!object.ActiveSelf()) return;

    const Visuals visuals = FindVisuals(object);
    above.catches = above.catches && visuals.catches;
    const bool isDrawnOnTop = std::ranges::any_of(visuals.graphics, &Graphic::drawOnTop);
    if (isDrawnOnTop && !isRaised) return raised.push_back({&object, parentToCanvas, above.catches});

    const Transform toCanvas = ToCanvas(object, visuals, parentToCanvas);
    if (toCanvas.Determinant() == 0) return;  // scaled to nothing

    if (above.catches && above.shows && CatchesTouch(visuals, toCanvas)) hit = &object;
    above.shows = above.shows && (!visuals.mask || visuals.mask->Shows(position));
    for (size_t i = 0; i < object.ChildCount(); ++i) Visit(*object.Child(i), toCanvas, above);
  }
};
}  // namespace

Ref<SceneObject> Input::TopmostObjectAt(Vec2 position) { return HitTest(position).Run(); }
