#include "driver/ShownElements.h"

#include "engine/drawing/graphics/Group.h"
#include "engine/input/Pointer.h"
#include "engine/text/TextGraphic.h"
#include "engine/tweens/FiniteTweens.h"
#include "engine/ui/ScrollView.h"
#include "engine/widgets/TextField.h"

namespace ScreenCheck {
namespace {

// Returns the object's first component of this type that isn't disabled, or null. The type can be an interface such as
// HandlesDrag, so only the component itself can tell whether it's enabled.
template <class T>
Ref<T> Running(const SceneObject& object) {
  for (const Ref<Component>& component : object.GetAll<Component>()) {
    T* const candidate = dynamic_cast<T*>(component.Get());
    if (candidate && component->IsActiveAndEnabled()) return candidate;
  }
  return {};
}

bool AcceptsTaps(const SceneObject& object) {
  const Ref<PointerEvents> events = Running<PointerEvents>(object);
  const bool hasListener = events && (!events->onClick.Empty() || !events->onDown.Empty());
  return hasListener || Running<HandlesPointerClick>(object) || Running<HandlesPointerDown>(object);
}

// Ignores scroll views, or all the texts and pictures in them would count as parts of one large control.
bool AcceptsDrags(const SceneObject& object) {
  if (object.Get<ScrollView>()) return false;
  const Ref<PointerEvents> events = Running<PointerEvents>(object);
  const bool hasListener = events && !events->onDrag.Empty();
  return hasListener || Running<HandlesDrag>(object);
}

class Lister {
 public:
  ShownElements List() {
    for (const Ref<SceneObject>& layer : Stage::Layers()) {
      Visit(*layer, {});
      // By index, because a visit can raise more objects.
      for (size_t i = 0; i < raised.size(); ++i) {
        const auto [object, around] = raised[i];
        Visit(*object, around, /*isRaised=*/true);
      }
      raised.clear();
    }
    return std::move(shown);
  }

 private:
  ShownElements shown;
  std::vector<std::pair<SceneObject*, InheritedState>> raised;  // drawn above everything else, and outside every mask

  void Visit(SceneObject& object, InheritedState around, bool isRaised = false) {
    const bool hasNoSize = std::abs(object.LocalToCanvas().Determinant()) < 1e-6f;
    if (!object.ActiveSelf() || hasNoSize) return;
    if (const Ref<Group> group = Running<Group>(object)) {
      if (group->Opacity() <= 0) return;
      around.catchesTouches &= group->catchesTouches;
      around.isFaded |= group->Opacity() < 1;
    }

    const Ref<Graphic> graphic = Running<Graphic>(object);
    const bool mustBeRaised = graphic && graphic->drawOnTop && !isRaised;
    if (mustBeRaised) {
      around.mask.reset();
      raised.emplace_back(&object, around);
      return;
    }

    AddOwnState(object, around);
    AddControl(object, around);
    for (const Ref<Graphic>& each : object.GetAll<Graphic>())
      if (each->IsEnabled()) AddGraphic(each, around);

    AddStateForChildren(object, around);
    for (const Ref<SceneObject>& child : object.Children()) Visit(*child, around);
  }

  static void AddOwnState(const SceneObject& object, InheritedState& around) {
    around.moves |= Tweens::HasFiniteTween(object);
    const Ref<ScreenCheckExemption> exemption = object.Get<ScreenCheckExemption>();
    if (exemption) around.meant.insert(around.meant.end(), exemption->unchecked.begin(), exemption->unchecked.end());
  }

  static void AddStateForChildren(const SceneObject& object, InheritedState& around) {
    const Ref<Mask> mask = Running<Mask>(object);
    if (mask && mask->mask) {
      const Rect box = ToCanvasRect(object, object.LocalRect());
      around.mask = around.mask ? IntersectionOf(*around.mask, box) : box;
    }
    around.scrolls |= object.Get<ScrollView>() || object.Get<TextField>();
  }

  // Does nothing if the object takes no taps or drags.
  void AddControl(SceneObject& object, InheritedState& around) {
    const bool isDragged = AcceptsDrags(object);
    if (!isDragged && !AcceptsTaps(object)) return;
    around.control = int(shown.controls.size());
    shown.controls.push_back({&object, isDragged, around});
  }

  void AddGraphic(const Ref<Graphic>& graphic, const InheritedState& around) {
    Rect box = ToCanvasRect(*graphic->object, graphic->object->LocalRect());
    if (around.mask) box = IntersectionOf(box, *around.mask);
    const bool isOpaque = graphic->Opacity() >= 1 && !around.isFaded && graphic->FilledRoundedRect();
    const bool catchesTouches = graphic->catchesTouches && around.catchesTouches;
    const bool isSeen = graphic->Opacity() > 0;
    if (around.control >= 0) shown.controls[around.control].graphics.push_back(shown.graphics.size());
    shown.graphics.push_back({graphic, box, catchesTouches, isSeen, isOpaque, around});
  }
};

}  // namespace

ShownElements ListShownElements() { return Lister().List(); }

Rect ToCanvasRect(const SceneObject& object, const Rect& local) {
  // The object may be rotated, so the box has to hold all four corners.
  const Transform toCanvas = object.LocalToCanvas();
  const Vec2 a = toCanvas.Point({local.Left(), local.Bottom()});
  const Vec2 b = toCanvas.Point({local.Left(), local.Top()});
  const Vec2 c = toCanvas.Point({local.Right(), local.Top()});
  const Vec2 d = toCanvas.Point({local.Right(), local.Bottom()});
  const float left = std::min({a.x, b.x, c.x, d.x});
  const float bottom = std::min({a.y, b.y, c.y, d.y});
  const float right = std::max({a.x, b.x, c.x, d.x});
  const float top = std::max({a.y, b.y, c.y, d.y});
  return Rect::FromEdges(left, bottom, right, top);
}

}  // namespace ScreenCheck
