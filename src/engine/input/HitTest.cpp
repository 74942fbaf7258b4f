// Finds the object that a finger touches: the last one drawn at its position that catches touches there.
#include <algorithm>

#include "engine/drawing/graphics/VisualParts.h"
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
  Vec2 position;
  SceneObject* hit = nullptr;
  std::vector<Raised> raised;  // drawn on top of the rest of the layer, and not cut off by its masks

  bool CatchesTouch(const VisualParts& parts, const Transform& toCanvas) const {
    return std::ranges::any_of(parts.graphics, [&](const Graphic* graphic) {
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

    const VisualParts parts = VisualParts::Of(object);
    above.catches = above.catches && (!parts.group || parts.group->catchesTouches);
    const bool isDrawnOnTop = std::ranges::any_of(parts.graphics, &Graphic::drawOnTop);
    if (isDrawnOnTop && !isRaised) return raised.push_back({&object, parentToCanvas, above.catches});

    const Transform toCanvas = parts.TransformOf(object, parentToCanvas);
    if (toCanvas.Determinant() == 0) return;  // scaled to nothing

    if (above.catches && above.shows && CatchesTouch(parts, toCanvas)) hit = &object;
    above.shows = above.shows && (!parts.mask || parts.mask->Shows(position));
    for (size_t i = 0; i < object.ChildCount(); ++i) Visit(*object.Child(i), toCanvas, above);
  }
};
}  // namespace

Ref<SceneObject> Input::TopmostObjectAt(Vec2 position) { return HitTest(position).Run(); }
