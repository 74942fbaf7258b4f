// The bubble that tells the child whether an answer was right. It disappears by itself after a while.
#pragma once

#include "engine/drawing/graphics/Graphic.h"
#include "ui/tours/Tooltip.h"

class ConceptTooltip : public Tooltip {
 public:
  Ref<Graphic> arrowFill, boxFill;
  float fadeTime = 0.3f, displayTime = 2;

  using Tooltip::ShowTooltip;
  void ShowTooltip(const Ref<SceneObject>& target, const std::string& message);  // below the target
  void ShowTooltip(Vec2 localPosition, const std::string& message);              // without an arrow

  FIELDS(arrowFill, boxFill, fadeTime, displayTime)

 protected:
  float ArrowAnchoring() const override { return 0.85f; }

 private:
  Tween briefDisplay;

  void Place(const Ref<SceneObject>& target, const std::string& message);
  void AnimateTooltip(Vec2 offset);
};
