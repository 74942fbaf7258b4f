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

enum class EaseForm { In, Out, InOut };

// Derives the In, Out and InOut forms of a curve from its In form.
template <class In>
float WithForm(EaseForm form, float t, In in) {
  if (form == EaseForm::In) return in(t);
  if (form == EaseForm::Out) return 1 - in(1 - t);
  return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}
}  // namespace

float ApplyEase(Ease ease, float t) {
  if (ease == Ease::Linear) return t;
  if (ease == Ease::OutBounce) return BounceOut(t);
  if (ease == Ease::OutElastic) return ElasticOut(t);

  // The remaining curves are listed in all three forms, in the order of EaseForm.
  const int formIndex = (int(ease) - int(Ease::InSine)) % 3;
  const EaseForm form = EaseForm(formIndex);
  const Ease inForm = Ease(int(ease) - formIndex);
  switch (inForm) {
    case Ease::InSine: return WithForm(form, t, [](float x) { return 1 - std::cos(x * pi / 2); });
    case Ease::InQuad: return WithForm(form, t, [](float x) { return x * x; });
    case Ease::InCubic: return WithForm(form, t, [](float x) { return x * x * x; });
    case Ease::InQuint: return WithForm(form, t, [](float x) { return x * x * x * x * x; });
    case Ease::InCirc: return WithForm(form, t, [](float x) { return 1 - std::sqrt(std::max(0.f, 1 - x * x)); });
    default: return WithForm(form, t, BackIn);
  }
}
