#include "ui/buttons/ButtonPressEffect.h"

#include <cmath>

#include "engine/tweens/Tween.h"

int ButtonPressEffect::DepthOf(const SceneObject& face) {
  Edges offsets = face.OffsetsFromAnchors();
  return int(std::floor(offsets.bottom - offsets.top));
}

// Moves the content down by the full depth. The face grows down over the base, which lowers its centre by half the
// depth, and the margin adds the other half.
void ButtonPressEffect::Show(SceneObject& face, Row& content, int depth, bool pressed, bool atOnce) {
  Tweens::StopTweensOf(face);
  auto show = [&face, &content, depth](float part) {
    Edges offsets = face.OffsetsFromAnchors(), margin = content.Margin();
    offsets.bottom = float(depth) * (1 - part) + offsets.top;
    margin.top = float(std::abs(depth)) * part;
    face.SetOffsetsFromAnchors(offsets);
    content.SetMargin(margin);
  };
  float now = depth ? content.Margin().top / float(std::abs(depth)) : 0, goal = pressed ? 1 : 0;
  if (atOnce || now == goal) show(goal);
  else Tweens::Number(face, now, goal, time, show);
}
