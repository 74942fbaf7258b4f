#include "engine/animation/Emitter.h"

#include "engine/objects/Layouts.h"
#include "engine/ui/Layout.h"
#include "engine/values/Clock.h"

COMPONENT(Emitter)
ELEMENT(emitter, "Emitter")

namespace {
constexpr size_t maxParticles = 1000;  // per emitter

float FactorAt(const std::vector<float>& factors, float fraction) {
  if (factors.empty()) return 1;
  float at = fraction * float(factors.size() - 1);
  size_t index = std::min(size_t(at), factors.size() - 1);
  return Lerp(factors[index], factors[std::min(index + 1, factors.size() - 1)], at - float(index));
}

Color ColorAt(const std::vector<GradientKey>& keys, float fraction) {
  if (keys.empty()) return {};
  auto next = std::ranges::find_if(keys, [&](const GradientKey& key) { return key.at > fraction; });
  if (next == keys.begin()) return next->color;
  if (next == keys.end()) return keys.back().color;
  const GradientKey& last = *(next - 1);
  return Lerp(last.color, next->color, (fraction - last.at) / (next->at - last.at));
}

float ScaleOf(const Transform& transform) { return std::sqrt(std::abs(transform.Determinant())); }
}  // namespace

void ParseFieldValue(std::string_view text, NumberRange& range) {
  Vec2 pair;
  ParseFieldValue(text, pair);
  range = {pair.x, pair.y};
}

void Emitter::OnEnable() {
  chance = RandomGenerator();  // its own seed, so that copies of a template don't all look the same
  OnDisable();
  if (playsWhenShown) Play();
}

void Emitter::OnDisable() {
  Stop();
  particles.clear();
  MarkDirty();
}

void Emitter::Play() {
  if (!IsActiveAndEnabled()) return;
  emitting = burstIsDue = true;
  secondsIntoRound = owed = 0;
}

// Runs late, so that particles start where code and tweens have put the object in this frame.
void Emitter::LateUpdate() {
  float seconds = float(Clock::DeltaTime());
  bool anyLived = !particles.empty();
  for (Particle& particle : particles) Advance(particle, seconds);
  if (emitting) EmitDueParticles(seconds);
  std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
  if (anyLived || !particles.empty()) MarkDirty();
}

void Emitter::EmitDueParticles(float seconds) {
  if (std::exchange(burstIsDue, false)) {
    RunLayouts();  // objects that have just been shown aren't in place yet
    for (int i = 0; i < burst; i++) AddParticle(0);
  }
  owed += rate * (repeats ? seconds : std::min(seconds, duration - secondsIntoRound));
  // Give each particle the age it would have by now. Otherwise, they would appear in clumps.
  for (; owed >= 1; owed--) AddParticle((owed - 1) / rate);

  secondsIntoRound += seconds;
  if (secondsIntoRound < duration) return;
  secondsIntoRound = 0;
  emitting = burstIsDue = repeats;
}

void Emitter::AddParticle(float age) {
  if (particles.size() >= maxParticles) return;
  Transform toCanvas = object->LocalToCanvas();
  Rect area = LocalRect();
  float scale = ScaleOf(toCanvas);
  Particle particle{
      .position = toCanvas.Point({Pick({area.Left(), area.Right()}), Pick({area.Bottom(), area.Top()})}),
      .velocity = toCanvas.Direction(Transform::Of({}, Pick(direction), {1, 1}).Direction({Pick(speed), 0})),
      .gravity = gravity * scale,
      .life = Pick(life),
      .size = Pick(particleSize) * scale,
      .angle = Pick(startAngle),
      .spin = Pick(spin),
      .color = colors.empty() ? color : color * colors[chance.Whole(0, int(colors.size()))].color};
  Advance(particle, age);
  particles.push_back(particle);
}

void Emitter::Advance(Particle& particle, float seconds) const {
  Vec2 before = particle.velocity;
  particle.velocity = (before + particle.gravity * seconds) * std::exp(-damping * seconds);
  particle.position += (before + particle.velocity) * (seconds / 2);
  particle.angle += particle.spin * seconds;
  particle.age += seconds;
}

void Emitter::PopulateMesh(Mesh& mesh) {
  if (particles.empty()) return;
  mesh.smooth = !picture;
  Transform fromCanvas = object->LocalToCanvas().Inverse();
  if (picture) {
    // Start with an invisible particle of the largest size. The first triangle decides the size at which the picture is
    // rendered, and that should stay constant.
    float largest = std::max(particleSize.from, particleSize.to);
    if (!sizeOverLife.empty()) largest *= std::ranges::max(sizeOverLife);
    AddQuad(mesh, Transform::Of({}, 0, {largest, largest}), {0, 0, 0, 0});
  }
  for (const Particle& particle : particles) {
    float part = particle.age / particle.life, size = particle.size * FactorAt(sizeOverLife, part);
    Color now = particle.color * ColorAt(colorOverLife, part);
    now.a *= FactorAt(opacityOverLife, part);
    AddQuad(mesh, fromCanvas * Transform::Of(particle.position, particle.angle, {size, size}), now);
  }
}

// `transform` maps a square with side 1 around (0, 0) to the particle.
void Emitter::AddQuad(Mesh& mesh, const Transform& transform, Color32 quadColor) const {
  Vec2 sides = picture ? picture.Size() : Vec2(1, 1);
  sides = sides / std::max(sides.x, sides.y);
  uint32_t first = uint32_t(mesh.vertices.size());
  for (Vec2 uv : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)})
    mesh.AddVertex(transform.Point((uv - Vec2(0.5f, 0.5f)) * sides), quadColor, uv);
  mesh.AddTriangle(first, first + 1, first + 2);
  mesh.AddTriangle(first, first + 2, first + 3);
}
