// What lies around or over the graphic on the same object.
#pragma once

#include "engine/drawing/Graphic.h"

// Soft below shapes, a hard copy below pictures, text and lines.
class Shadow : public Effect {
 public:
  const Color& GetColor() const { return color; }
  void SetColor(const Color& value) { Change(color, value); }
  void SetDistance(Vec2 value) { Change(distance, value); }
  void SetSoftness(float value) { Change(softness, value); }

  void DrawBelow(Renderer& renderer, Graphic& graphic) override;
  FIELDS(color, distance, softness)

 private:
  Color color = Color(0, 0, 0, 0.2f);
  Vec2 distance = {0, -16};
  float softness = 0;
  // The soft shadow that was drawn last.
  Mesh mesh;
  Picture picture;
  RoundBox madeFor;
  float madeSoftness = -1;
};

// A ring outside the shape.
class Outline : public Effect {
 public:
  const Color& GetColor() const { return color; }
  void SetColor(const Color& value) { Change(color, value); }
  float Distance() const { return distance; }
  void SetDistance(float value) { Change(distance, value); }

  void DrawBelow(Renderer& renderer, Graphic& graphic) override;
  FIELDS(color, distance)

 private:
  Color color = Color(0, 0, 0, 1);
  float distance = 4;
};

// Multiplies the graphic's colours by a run of colours, from the top down unless turned.
class Gradient : public Effect {
 public:
  const std::vector<GradientKey>& Keys() const { return keys; }
  void SetKeys(std::vector<GradientKey> value);
  void SetColors(const Color& first, const Color& last) { SetKeys({{0, first}, {1, last}}); }
  void SetAngle(float degrees);
  // Moves the colours along: at -1 only the last one is left, at 1 only the first.
  float Offset() const { return offset; }
  void SetOffset(float value);

  void ColorMesh(Mesh& mesh) const;
  void OnEnable() override { Redraw(); }
  void OnDisable() override { Redraw(); }
  FIELDS(firstColor, lastColor, keys, angle, offset)

 private:
  void Redraw();
  Color firstColor, lastColor;
  std::vector<GradientKey> keys;    // in their place, when there are any
  float angle = -90, offset = 0;
};

// A bright band that sweeps over the graphic, from left to right.
class Shine : public Effect {
 public:
  // One pass now. Ends early when the object is hidden.
  void Play();
  // How far the present pass is, from 0 to 1; 0 between passes.
  float Progress() const { return progress; }
  float Duration() const { return duration; }
  void SetDuration(float seconds) { duration = seconds; }

  void OnEnable() override;
  void OnDisable() override { progress = 0; }
  void Update() override;
  void DrawAbove(Renderer& renderer, Graphic& graphic) override;
  FIELDS(strength, width, duration, pause, repeats)
  ACTIONS(Play)

 private:
  float strength = 0.5f;  // light that the middle of the band adds
  float width = 0.3f;     // of the band, as a part of the graphic's
  float duration = 1, pause = 2;  // seconds
  bool repeats = true;
  float progress = 0;
  double nextPass = 0;  // game time at which it begins or has begun
};
