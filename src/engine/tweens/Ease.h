// How an animation speeds up and slows down.
#pragma once

// In curves start slowly, Out curves end slowly, and InOut curves do both.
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
  OutQuint,
  InCirc,
  OutBack,
  OutBounce,
  OutElastic
};

// Returns the progress of an animation, from 0 (at t = 0) to 1 (at t = 1). Back and elastic curves leave this range in
// between.
float ApplyEase(Ease ease, float t);
