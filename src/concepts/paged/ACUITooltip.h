// The box of the picker. It stands above its target, else below, else to the left, and stays inside its parent.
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
