#include "driver/ShownElements.h"

#include "engine/drawing/graphics/Group.h"
#include "engine/input/Pointer.h"
#include "engine/text/TextGraphic.h"
#include "engine/tweens/FiniteTweens.h"
#include "engine/ui/ScrollView.h"
#include "engine/widgets/TextField.h"

namespace ScreenCheck {
namespace {

template <class T>
Ref<T> Running(const SceneObject& object) {
  for (const Ref<Component>& component : object.GetAll<Component>())
    if (component->IsActiveAndEnabled() && dynamic_cast<T*>(component.Get())) return object.Get<T>();
  return {};
}

bool AcceptsTaps(const SceneObject& object) {
  Ref<PointerEvents> events = Running<PointerEvents>(object);
  return Running<HandlesPointerClick>(object) || Running<HandlesPointerDown>(object) ||
         (events && !(events->onClick.Empty() && events->onDown.Empty()));
}

bool AcceptsDrags(const SceneObject& object) {
  if (object.Get<ScrollView>()) return false;
  Ref<PointerEvents> events = Running<PointerEvents>(object);
  return Running<HandlesDrag>(object) || (events && !events->onDrag.Empty());
}

class Lister {
 public:
  ShownElements List() {
    for (const Ref<SceneObject>& layer : Stage::Layers()) {
      Visit(*layer, {});
      for (size_t i = 0; i < raised.size(); ++i) Visit(*raised[i].first, raised[i].second, true);
      raised.clear();
    }
    return std::move(shown);
  }

 private:
  ShownElements shown;
  std::vector<std::pair<SceneObject*, InheritedState>> raised;  // drawn above everything else, and outside every mask

  void Visit(SceneObject& object, InheritedState around, bool isRaised = false) {
    if (!object.ActiveSelf() || std::abs(object.LocalToCanvas().Determinant()) < 1e-6f) return;
    if (Ref<Group> group = Running<Group>(object)) {
      if (group->Opacity() <= 0) return;
      around.catchesTouches &= group->catchesTouches;
      around.isFaded |= group->Opacity() < 1;
    }
    if (Ref<Graphic> graphic = Running<Graphic>(object); graphic && graphic->drawOnTop && !isRaised) {
      around.mask.reset();
      raised.emplace_back(&object, around);
      return;
    }
    around.moves |= Tweens::HasFiniteTween(object);
    if (Ref<ScreenCheckExemption> own = object.Get<ScreenCheckExemption>())
      around.meant.insert(around.meant.end(), own->unchecked.begin(), own->unchecked.end());
    if (AcceptsTaps(object) || AcceptsDrags(object)) {
      around.control = int(shown.controls.size());
      shown.controls.push_back({&object, AcceptsDrags(object), around});
    }
    for (const Ref<Graphic>& graphic : object.GetAll<Graphic>())
      if (graphic->IsEnabled()) Add(graphic, around);

    if (Ref<Mask> mask = Running<Mask>(object); mask && mask->mask) {
      const Rect box = ToCanvasRect(object, object.LocalRect());
      around.mask = around.mask ? Common(*around.mask, box) : box;
    }
    around.scrolls |= object.Get<ScrollView>() || object.Get<TextField>();
    for (const Ref<SceneObject>& child : object.Children()) Visit(*child, around);
  }

  void Add(const Ref<Graphic>& graphic, const InheritedState& around) {
    Rect box = ToCanvasRect(*graphic->object, graphic->object->LocalRect());
    if (around.mask) box = Common(box, *around.mask);
    const bool isOpaque = graphic->Opacity() >= 1 && !around.isFaded && graphic->FilledRoundedRect();
    if (around.control >= 0) shown.controls[around.control].graphics.push_back(shown.graphics.size());
    shown.graphics.push_back(
        {graphic, box, graphic->catchesTouches && around.catchesTouches, graphic->Opacity() > 0, isOpaque, around});
  }
};

}  // namespace

ShownElements ListShownElements() { return Lister().List(); }

Rect ToCanvasRect(const SceneObject& object, const Rect& local) {
  const Transform place = object.LocalToCanvas();
  const Vec2 a = place.Point(local.Position()), b = place.Point({local.Left(), local.Top()}),
             c = place.Point({local.Right(), local.Top()}), d = place.Point({local.Right(), local.Bottom()});
  return Rect::FromEdges(std::min({a.x, b.x, c.x, d.x}), std::min({a.y, b.y, c.y, d.y}), std::max({a.x, b.x, c.x, d.x}),
                         std::max({a.y, b.y, c.y, d.y}));
}

Rect Common(const Rect& a, const Rect& b) {
  const float left = std::max(a.Left(), b.Left()), bottom = std::max(a.Bottom(), b.Bottom());
  return Rect::FromEdges(left, bottom, std::max(left, std::min(a.Right(), b.Right())),
                         std::max(bottom, std::min(a.Top(), b.Top())));
}

}  // namespace ScreenCheck
