// The bubble that tells whether an answer was right. It pops up, stays a while and goes by itself.
#pragma once

#include "engine/drawing/graphics/Graphic.h"
#include "ui/tours/Tooltip.h"

class ConceptTooltip : public Tooltip {
 public:
  Ref<Graphic> arrowFill, boxFill;
  float fadeTime = 0.3f, displayTime = 2;

  using Tooltip::ShowTooltip;
  void ShowTooltip(const Ref<SceneObject>& target, const std::string& message);  // below it
  void ShowTooltip(Vec2 localPosition, const std::string& message);              // without an arrow

  FIELDS(arrowFill, boxFill, fadeTime, displayTime)

 protected:
  float ArrowAnchoring() const override { return 0.85f; }

 private:
  Tween briefDisplay;

  void Place(const Ref<SceneObject>& target, const std::string& message);
  void AnimateTooltip(Vec2 offset);
};
