// Takes the colours out of the Image on the same object: 0 leaves them, 1 is all grey. Switched off (SetEnabled), it
// does nothing.
//
//   <image picture="medal" greyOut="1"/>      medal->Get<GreyOut>()->FactorTo(0, 1);
#pragma once

#include "engine/drawing/graphics/Visual.h"
#include "engine/tweens/Tween.h"

class GreyOut : public Effect {
 public:
  void SetFactor(float value) { Change(greyOut, std::clamp(value, 0.f, 1.f)); }
  Tween FactorTo(float goal, float seconds);

  bool DrawInstead(Renderer& renderer, Graphic& graphic) override;
  FIELDS(greyOut)

 private:
  float greyOut = 1;
};
