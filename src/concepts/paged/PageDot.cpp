#include "engine/drawing/graphics/Group.h"

// The dot of the shown page is larger, since its opacity alone is hard to tell from the others'.
class PageDot : public Component {
 public:
  Ref<SceneObject> dot;
  float shownScale = 1.6f;

  void LateUpdate() override {
    const float scale = object->Get<Group>()->Opacity() == 1 ? shownScale : 1;
    if (dot->Scale().x != scale) dot->SetScale(scale);
  }
  FIELDS(dot, shownScale)
};
COMPONENT(PageDot)
