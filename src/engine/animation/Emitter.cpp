#include "engine/animation/Emitter.h"

#include "engine/objects/Layouts.h"
#include "engine/ui/Layout.h"
#include "engine/values/Clock.h"

COMPONENT(Emitter)
ELEMENT(emitter, "Emitter")

namespace {

constexpr size_t maxParticles = 1000;  // per emitter

// Returns the factor at this fraction of a particle's life.
float FactorAt(const std::vector<float>& factors, float fraction) {
  if (factors.empty()) return 1;
  const size_t last = factors.size() - 1;
  const float position = fraction * float(last);
  const size_t index = std::min(size_t(position), last);
  const size_t next = std::min(index + 1, last);
  return Lerp(factors[index], factors[next], position - float(index));
}

Color ColorAt(const std::vector<GradientKey>& keys, float fraction) {
  if (keys.empty()) return {};
  const auto next = std::ranges::find_if(keys, [&](const GradientKey& key) { return key.at > fraction; });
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
  OnDisable();                 // if this is a copy of a running emitter, it has copies of its particles
  if (playsWhenShown) Play();
}

void Emitter::OnDisable() {
  Stop();
  particles.clear();
  MarkDirty();
}

void Emitter::Play() {
  if (!IsActiveAndEnabled()) return;
  emitting = true;
  burstIsDue = true;
  secondsIntoRound = 0;
  owed = 0;
}

// Runs late, so that particles start where code and tweens have put the object in this frame.
void Emitter::LateUpdate() {
  const float seconds = float(Clock::DeltaTime());
  const bool hadParticles = !particles.empty();
  for (Particle& particle : particles) Advance(particle, seconds);
  if (emitting) EmitDueParticles(seconds);
  std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
  if (hadParticles || !particles.empty()) MarkDirty();
}

void Emitter::EmitBurst() {
  burstIsDue = false;
  RunLayouts();  // objects that have just been shown aren't in place yet
  for (int i = 0; i < burst; i++) AddParticle(0);
}

// Starts the next round, or stops.
void Emitter::EndRound() {
  secondsIntoRound = 0;
  emitting = repeats;
  burstIsDue = repeats;
}

void Emitter::EmitDueParticles(float seconds) {
  if (burstIsDue) EmitBurst();

  const float emittingSeconds = repeats ? seconds : std::min(seconds, duration - secondsIntoRound);
  owed += rate * emittingSeconds;
  while (owed >= 1) {
    owed--;
    // Give each particle the age it would have by now. Otherwise, they would appear in clumps.
    AddParticle(owed / rate);
  }

  secondsIntoRound += seconds;
  const bool isRoundOver = secondsIntoRound >= duration;
  if (isRoundOver) EndRound();
}

void Emitter::AddParticle(float age) {
  if (particles.size() >= maxParticles) return;
  const Transform toCanvas = object->LocalToCanvas();
  const float scale = ScaleOf(toCanvas);
  const Rect area = LocalRect();
  const float x = Pick({area.Left(), area.Right()});
  const float y = Pick({area.Bottom(), area.Top()});
  const Transform rotation = Transform::Of({}, Pick(direction), {1, 1});
  const Vec2 velocity = rotation.Direction({Pick(speed), 0});

  Particle particle;
  particle.position = toCanvas.Point({x, y});
  particle.velocity = toCanvas.Direction(velocity);
  particle.gravity = gravity * scale;
  particle.life = Pick(life);
  particle.size = Pick(particleSize) * scale;
  particle.angle = Pick(startAngle);
  particle.spin = Pick(spin);
  particle.color = color;
  if (!colors.empty()) {
    const int colorIndex = chance.Whole(0, int(colors.size()));
    particle.color = color * colors[colorIndex].color;
  }
  Advance(particle, age);
  particles.push_back(particle);
}

void Emitter::Advance(Particle& particle, float seconds) const {
  const Vec2 oldVelocity = particle.velocity;
  particle.velocity = (oldVelocity + particle.gravity * seconds) * std::exp(-damping * seconds);
  particle.position += (oldVelocity + particle.velocity) * (seconds / 2);
  particle.angle += particle.spin * seconds;
  particle.age += seconds;
}

void Emitter::PopulateMesh(Mesh& mesh) {
  if (particles.empty()) return;
  mesh.smooth = !picture;
  if (picture) AddLargestSize(mesh);

  const Transform fromCanvas = object->LocalToCanvas().Inverse();
  for (const Particle& particle : particles) {
    const float lifeFraction = particle.age / particle.life;
    const float size = particle.size * FactorAt(sizeOverLife, lifeFraction);
    Color currentColor = particle.color * ColorAt(colorOverLife, lifeFraction);
    currentColor.a *= FactorAt(opacityOverLife, lifeFraction);
    AddQuad(mesh, fromCanvas * Transform::Of(particle.position, particle.angle, {size, size}), currentColor);
  }
}

// Adds an invisible particle of the largest size. The mesh's first triangle decides the size at which the picture is
// rendered, and that should stay constant.
void Emitter::AddLargestSize(Mesh& mesh) const {
  float largestSize = std::max(particleSize.from, particleSize.to);
  if (!sizeOverLife.empty()) largestSize *= std::ranges::max(sizeOverLife);
  AddQuad(mesh, Transform::Of({}, 0, {largestSize, largestSize}), {0, 0, 0, 0});
}

// `transform` maps a square with side 1 around (0, 0) to the particle.
void Emitter::AddQuad(Mesh& mesh, const Transform& transform, Color32 quadColor) const {
  const Vec2 proportions = picture ? picture.Size() : Vec2(1, 1);
  const Vec2 sides = proportions / std::max(proportions.x, proportions.y);
  const Vec2 middle(0.5f, 0.5f);
  const uint32_t first = uint32_t(mesh.vertices.size());
  for (Vec2 uv : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
    mesh.AddVertex(transform.Point((uv - middle) * sides), quadColor, uv);
  }
  mesh.AddTriangle(first, first + 1, first + 2);
  mesh.AddTriangle(first, first + 2, first + 3);
}
