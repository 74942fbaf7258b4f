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

float BounceOut(float t) {
  constexpr float height = 7.5625f, width = 2.75f;
  if (t < 1 / width) return height * t * t;
  if (t < 2 / width) return t -= 1.5f / width, height * t * t + 0.75f;
  if (t < 2.5f / width) return t -= 2.25f / width, height * t * t + 0.9375f;
  return t -= 2.625f / width, height * t * t + 0.984375f;
}

float ElasticOut(float t) {
  if (t <= 0 || t >= 1) return t;
  return std::pow(2.f, -10 * t) * std::sin((t * 10 - 0.75f) * 2 * pi / 3) + 1;
}

// Derives the In, Out and InOut forms of a curve from its In form.
template <class In>
float WithForm(int form, float t, In in) {
  if (form == 0) return in(t);
  if (form == 1) return 1 - in(1 - t);
  return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}
}  // namespace

float ApplyEase(Ease ease, float t) {
  if (ease == Ease::Linear) return t;
  if (ease == Ease::OutBounce) return BounceOut(t);
  if (ease == Ease::OutElastic) return ElasticOut(t);
  int place = int(ease) - int(Ease::InSine), form = place % 3;
  switch (Ease(place - form + int(Ease::InSine))) {
    case Ease::InSine: return WithForm(form, t, [](float x) { return 1 - std::cos(x * pi / 2); });
    case Ease::InQuad: return WithForm(form, t, [](float x) { return x * x; });
    case Ease::InCubic: return WithForm(form, t, [](float x) { return x * x * x; });
    case Ease::InQuint: return WithForm(form, t, [](float x) { return x * x * x * x * x; });
    case Ease::InCirc: return WithForm(form, t, [](float x) { return 1 - std::sqrt(std::max(0.f, 1 - x * x)); });
    default: return WithForm(form, t, BackIn);
  }
}
