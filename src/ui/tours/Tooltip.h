// A bubble with an arrow that points at something. It changes to the other side where there is no room, and stays on
// the screen while the arrow stays on the target.
#pragma once

#include <array>
#include <string>

#include "engine/drawing/graphics/Group.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"

class Tooltip : public Component {
 public:
  // Where the arrow points: the bubble lies on the other side.
  enum class ArrowDirection { Left, Right, Up, Down };

  Ref<SceneObject> arrow;  // points up as laid out
  Optional<Text> title, text;
  Optional<Button> nextButton;
  float arrowPadding = 10;

  virtual void ShowTooltip(const Ref<SceneObject>& target, ArrowDirection preferred, const std::string& message,
                           const std::string& title, bool fadeIn, Callback<> onNext, bool showNextButton);
  bool IsShowing() const { return isShowing; }  // from the first show on
  ArrowDirection Direction() const { return arrowDirection; }

  FIELDS(arrow, title, text, nextButton, arrowPadding)

 protected:
  ArrowDirection arrowDirection = ArrowDirection::Left;
  Ref<SceneObject> target;

  // Where above or below its target the arrow stands, as a part of the bubble's width.
  virtual float ArrowAnchoring() const { return 0.5f; }
  void PointAtTarget();

 private:
  bool isShowing = false;

  Vec2 PlaceBeside(const Rect& target) const;
  bool LeavesScreen(Vec2 centre) const;
  void UpdateArrowPosition();
  void ShiftTooltipBody();
};
