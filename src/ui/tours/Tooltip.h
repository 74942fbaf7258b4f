// A bubble with an arrow that points at something. If there's no room, the bubble moves to the other side. It also
// shifts to stay on the screen, while the arrow stays on the target.
#pragma once

#include <string>

#include "engine/drawing/graphics/Group.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"

class Tooltip : public Component {
 public:
  // Where the arrow points. The bubble is on the opposite side of the target.
  enum class ArrowDirection { Left, Right, Up, Down };

  Ref<SceneObject> arrow;  // points up in the layout
  OptionalRef<Text> title, text;
  OptionalRef<Button> nextButton;
  float arrowPadding = 10;

  virtual void ShowTooltip(const Ref<SceneObject>& target, ArrowDirection preferred, const std::string& message,
                           const std::string& title, bool fadeIn, Callback<> onNext, bool showNextButton);
  bool IsShowing() const { return isShowing; }  // true once it has been shown
  ArrowDirection Direction() const { return arrowDirection; }

  FIELDS(arrow, title, text, nextButton, arrowPadding)

 protected:
  ArrowDirection arrowDirection = ArrowDirection::Left;
  Ref<SceneObject> target;

  // The arrow's horizontal position above or below the target, as a fraction of the bubble's width.
  virtual float ArrowAnchoring() const { return 0.5f; }
  void PointAtTarget();

 private:
  bool isShowing = false;

  void SetUpNextButton(bool isShown, Callback<> onNext);
  ArrowDirection FindFittingDirection(const Rect& target, ArrowDirection preferred) const;
  Vec2 PositionBeside(const Rect& target, ArrowDirection direction) const;
  bool LeavesScreen(Vec2 centre, ArrowDirection direction) const;
  void UpdateArrowPosition();
  float HorizontalShift(const Rect& body) const;
  void ShiftTooltipBody();
};
