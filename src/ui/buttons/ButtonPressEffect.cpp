#include "ui/buttons/ButtonPressEffect.h"

#include <cmath>

#include "engine/tweens/Tween.h"

int ButtonPressEffect::DepthOf(const SceneObject& face) {
  const Edges offsets = face.OffsetsFromAnchors();
  return int(std::floor(offsets.bottom - offsets.top));
}

// Moves the content down by the full depth. The face grows down over the base, which lowers its centre by half the
// depth, and the margin adds the other half.
static void SetPressedFraction(SceneObject& face, Row& content, int depth, float fraction) {
  Edges offsets = face.OffsetsFromAnchors();
  offsets.bottom = float(depth) * (1 - fraction) + offsets.top;
  face.SetOffsetsFromAnchors(offsets);
  Edges margin = content.Margin();
  margin.top = float(depth) * fraction;
  content.SetMargin(margin);
}

void ButtonPressEffect::Show(SceneObject& face, Row& content, int depth, bool pressed, bool atOnce) {
  Tweens::StopTweensOf(face);
  auto showFraction = [&face, &content, depth](float fraction) { SetPressedFraction(face, content, depth, fraction); };
  const float currentFraction = depth ? content.Margin().top / float(depth) : 0;
  const float targetFraction = pressed ? 1 : 0;
  if (atOnce || currentFraction == targetFraction) showFraction(targetFraction);
  else Tweens::Number(face, currentFraction, targetFraction, time, showFraction);
}
