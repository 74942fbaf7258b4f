// Emits particles: confetti, bubbles, snow, sparks. They start anywhere in the object's rectangle, are drawn as one
// mesh in child order, ignore touches, and stay behind when the object moves.
//
//   <emitter name="snow" anchor="top wide" size="0 0" picture="particles/flake" rate="20" life="6 8"
//            speed="100 160" direction="-100 -80" particleSize="24 48" spin="-60 60" opacityOverLife="1 1 1 0"/>
//   <emitter name="confetti" size="0" burst="120" repeats="no" colors="primary, play, #FDB912" life="3 4"
//            speed="400 900" direction="50 130" gravity="0 -700" damping="1.2"/>
//
// For life, speed, direction, particleSize, startAngle and spin, two numbers are a range, from which each particle gets
// a random value. A single number is the same for all particles. Lengths are in the object's units, and directions
// rotate with it, but gravity doesn't rotate. Later changes to the object don't affect existing particles. The emitter
// starts when it is shown, unless playsWhenShown="no". Hiding it removes all particles. The graphic's colour (`color`,
// SetColor) only affects new particles.
#pragma once

#include "engine/drawing/graphics/Effects.h"  // for reading lists of colours
#include "engine/drawing/graphics/Graphic.h"
#include "engine/values/Random.h"

struct NumberRange {
  float from = 0, to = 0;
};
void ParseFieldValue(std::string_view text, NumberRange& range);  // "2 3", "2"

class Emitter : public Graphic {
 public:
  Picture picture;  // if empty: plain squares

  // Each round lasts `duration` seconds, with `burst` particles at the start, and `rate` per second throughout.
  float rate = 0, duration = 1;
  int burst = 0;
  bool repeats = true, playsWhenShown = true;

  NumberRange life = {1, 1};  // seconds
  NumberRange speed = {100, 100};
  NumberRange direction = {0, 360};     // degrees: 0 is to the right, 90 up
  NumberRange particleSize = {32, 32};  // of the picture's longer side
  NumberRange startAngle, spin;         // degrees; degrees per second
  Vec2 gravity;
  float damping = 0;  // air resistance: at 1, particles keep about a third of their speed after a second

  std::vector<GradientKey> colors;                   // each particle gets one of them
  std::vector<GradientKey> colorOverLife;            // "#FFFF00, #FF0000"; multiplied by the other colours
  std::vector<float> sizeOverLife, opacityOverLife;  // factors, spread evenly over a particle's life: "0 1 1 0"

  void Play();                       // starts a new round; does nothing while hidden
  void Stop() { emitting = false; }  // existing particles live on
  bool IsEmitting() const { return emitting; }
  size_t ParticleCount() const { return particles.size(); }
  void SetParticleLifetime(float seconds) { life = {seconds, seconds}; }

  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;
  void PopulateMesh(Mesh& mesh) override;
  Picture ShownPicture() const override { return picture; }
  bool CatchesTouchAt(Vec2) const override { return false; }

  FIELDS(picture, rate, duration, burst, repeats, playsWhenShown, life, speed, direction, particleSize, startAngle,
         spin, gravity, damping, colors, colorOverLife, sizeOverLife, opacityOverLife)
  ACTIONS(Play, Stop)

 private:
  // In canvas units.
  struct Particle {
    Vec2 position, velocity, gravity;
    float age = 0, life, size, angle, spin;
    Color color;
  };

  void EmitDueParticles(float seconds);
  void EmitBurst();
  void EndRound();
  void AddParticle(float age);
  void Advance(Particle& particle, float seconds) const;
  float Pick(NumberRange range) { return Lerp(range.from, range.to, float(chance.Fraction())); }
  void AddLargestSize(Mesh& mesh) const;
  void AddQuad(Mesh& mesh, const Transform& transform, Color32 quadColor) const;

  std::vector<Particle> particles;
  RandomGenerator chance{0};
  bool emitting = false, burstIsDue = false;
  float secondsIntoRound = 0;  // seconds
  float owed = 0;              // how much of the next particle is due, from 0 to 1
};
