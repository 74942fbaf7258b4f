// How a movement spreads over its time.
#pragma once

enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuint,
  OutQuint,
  InOutQuint,
  InCirc,
  OutCirc,
  InOutCirc,
  InBack,
  OutBack,
  InOutBack,
  OutBounce,
  OutElastic
};

// From 0 at 0 to 1 at 1; back and elastic leave this range on the way.
float Eased(Ease ease, float t);
