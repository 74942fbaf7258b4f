// Turns the Image on the same object grey: 0 keeps its colours, 1 removes them. Does nothing if disabled (SetEnabled).
//
//   <image picture="medal" greyOut="1"/>      medal->Get<GreyOut>()->TweenFactorTo(0, 1);
#pragma once

#include "engine/drawing/graphics/Visual.h"
#include "engine/tweens/Tween.h"

class GreyOut : public Effect {
 public:
  void SetFactor(float value) { Change(greyOut, std::clamp(value, 0.f, 1.f)); }
  Tween TweenFactorTo(float goal, float seconds);

  bool TryDrawInstead(Renderer& renderer, Graphic& graphic) override;
  FIELDS(greyOut)

 private:
  float greyOut = 1;
};
