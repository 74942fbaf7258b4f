#include "engine/tweens/Ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr float pi = std::numbers::pi_v<float>;

float BackIn(float t) {
  constexpr float reach = 1.70158f;
  return t * t * ((reach + 1) * t - reach);
}

// Four parabolas: the fall, and three bounces that get smaller.
float BounceOut(float t) {
  constexpr float steepness = 7.5625f;
  constexpr float width = 2.75f;
  auto parabola = [t](float centre, float top) {
    const float x = t - centre;
    return steepness * x * x + top;
  };
  if (t < 1 / width) return steepness * t * t;
  if (t < 2 / width) return parabola(1.5f / width, 0.75f);
  if (t < 2.5f / width) return parabola(2.25f / width, 0.9375f);
  return parabola(2.625f / width, 0.984375f);
}

float ElasticOut(float t) {
  if (t <= 0 || t >= 1) return t;
  return std::pow(2.f, -10 * t) * std::sin((t * 10 - 0.75f) * 2 * pi / 3) + 1;
}

float SineIn(float t) { return 1 - std::cos(t * pi / 2); }
float QuadIn(float t) { return t * t; }
float CubicIn(float t) { return t * t * t; }
float QuintIn(float t) { return t * t * t * t * t; }
float CircIn(float t) { return 1 - std::sqrt(std::max(0.f, 1 - t * t)); }

// Derive the Out and InOut forms of a curve from its In form.
template <float in(float)>
float Out(float t) {
  return 1 - in(1 - t);
}
template <float in(float)>
float InOut(float t) {
  return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}
}  // namespace

float ApplyEase(Ease ease, float t) {
  switch (ease) {
    case Ease::Linear: return t;
    case Ease::InSine: return SineIn(t);
    case Ease::OutSine: return Out<SineIn>(t);
    case Ease::InOutSine: return InOut<SineIn>(t);
    case Ease::InQuad: return QuadIn(t);
    case Ease::OutQuad: return Out<QuadIn>(t);
    case Ease::InOutQuad: return InOut<QuadIn>(t);
    case Ease::InCubic: return CubicIn(t);
    case Ease::OutCubic: return Out<CubicIn>(t);
    case Ease::OutQuint: return Out<QuintIn>(t);
    case Ease::InCirc: return CircIn(t);
    case Ease::OutBack: return Out<BackIn>(t);
    case Ease::OutBounce: return BounceOut(t);
    case Ease::OutElastic: return ElasticOut(t);
  }
  return t;
}
