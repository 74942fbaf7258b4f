#include "engine/drawing/graphics/Group.h"

// The current page's dot is larger, because the difference in opacity alone is hard to see.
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
