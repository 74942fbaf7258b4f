// Lets small pictures fly: confetti, bubbles, snow, sparks. They are born anywhere in the object's rectangle, are
// drawn as one mesh in child order, take no touches, and stay behind when the object moves.
//
//   <emitter name="snow" anchor="top wide" size="0 0" picture="particles/flake" rate="20" life="6 8"
//            speed="100 160" direction="-100 -80" particleSize="24 48" spin="-60 60" opacityOverLife="1 1 1 0"/>
//   <emitter name="confetti" size="0" burst="120" repeats="no" colors="primary, play, #FDB912" life="3 4"
//            speed="400 900" direction="50 130" gravity="0 -700" damping="1.2"/>
//
// Two numbers are a range, from which each particle draws its own; one number is fixed. Lengths are the object's own
// units and directions turn with it, as it is when a particle is born; gravity does not turn. It begins when it is
// shown, unless playsWhenShown="no"; hidden, it loses its particles. The graphic's colour (`color`, SetColor) is the
// start colour of those born from then on.
#pragma once

#include "engine/drawing/graphics/Effects.h"  // reads lists of colours
#include "engine/drawing/graphics/Graphic.h"
#include "engine/values/Random.h"

struct NumberRange {
  float from = 0, to = 0;
};
void ReadFieldValue(std::string_view text, NumberRange& range);  // "2 3", "2"

class Emitter : public Graphic {
 public:
  Picture picture;  // none: plain squares

  // A round takes `duration` seconds: `burst` particles at its start, and `rate` a second all through it.
  float rate = 0, duration = 1;
  int burst = 0;
  bool repeats = true, playsWhenShown = true;

  NumberRange life = {1, 1};  // seconds
  NumberRange speed = {100, 100};
  NumberRange direction = {0, 360};     // degrees: 0 is to the right, 90 up
  NumberRange particleSize = {32, 32};  // of the picture's longer side
  NumberRange startAngle, spin;         // degrees; degrees a second
  Vec2 gravity;
  float damping = 0;  // the air's brake: at 1, about a third of the speed is left after a second

  std::vector<GradientKey> colors;                   // each particle takes one of them
  std::vector<GradientKey> colorOverLife;            // "#FFFF00, #FF0000"; all colours are multiplied
  std::vector<float> sizeOverLife, opacityOverLife;  // factors, spread evenly from birth to death: "0 1 1 0"

  void Play();                       // a new round, from its start; not while hidden
  void Stop() { emitting = false; }  // what flies lives on
  bool IsEmitting() const { return emitting; }
  size_t ParticleCount() const { return particles.size(); }
  void SetLife(float seconds) { life = {seconds, seconds}; }

  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;
  void PopulateMesh(Mesh& mesh) override;
  Picture ShownPicture() const override { return picture; }
  bool Catches(Vec2) const override { return false; }

  FIELDS(picture, rate, duration, burst, repeats, playsWhenShown, life, speed, direction, particleSize, startAngle,
         spin, gravity, damping, colors, colorOverLife, sizeOverLife, opacityOverLife)
  ACTIONS(Play, Stop)

 private:
  // On the canvas.
  struct Particle {
    Vec2 position, velocity, gravity;
    float age = 0, life, size, angle, spin;
    Color color;
  };

  void Emit(float seconds);
  void AddParticle(float age);
  void Advance(Particle& particle, float seconds) const;
  float Pick(NumberRange range) { return Lerp(range.from, range.to, float(chance.Fraction())); }
  void AddQuad(Mesh& mesh, const Transform& place, Color32 quadColor) const;

  std::vector<Particle> particles;
  RandomNumbers chance{0};
  bool emitting = false, burstIsDue = false;
  float inRound = 0;  // seconds
  float owed = 0;     // the part of a particle that the rate has gathered
};
