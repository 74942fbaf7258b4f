// The box around the picker's list. It's above its target, or if there isn't enough room, below it or to its left. It
// never sticks out of its parent sideways.
#pragma once

#include <vector>

#include "engine/ui/ScrollView.h"

class ACUITooltip : public Component {
 public:
  Ref<SceneObject> topArrow, bottomArrow, closeButton, content;
  Ref<ScrollView> scrollView;

  void ShowTooltip(const SceneObject& target);

  FIELDS(topArrow, bottomArrow, closeButton, content, scrollView)

 private:
  void PositionTooltip(const Rect& target, const Rect& screen);
  void PositionCloseButton(const Rect& screen);
};
