// Small animations in the learning zone.
#pragma once

#include "engine/drawing/graphics/Effects.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"

// A light that runs along a dotted line and back, while the line has a gradient.
class LZDashedLine : public Component {
 public:
  OptionalRef<Gradient> gradient;
  float fadeSpeed = 2;

  void Start() override;
  FIELDS(gradient, fadeSpeed)

 private:
  Routine Shimmer();
};

// Grows and shrinks until EndAnimation is called.
class Pulse : public Component {
 public:
  float FadeTime = 0.7f, MaxScale = 1.1f, MinScale = 1;

  void Start() override { Begin(); }
  void EndAnimation();
  FIELDS(FadeTime, MaxScale, MinScale)
  ACTIONS(EndAnimation)

 private:
  Tween mySequence;
  Routine Begin();
};

// Grows and shrinks slowly, as if breathing. Can also rotate.
class Breath : public Component {
 public:
  bool doesRotate = false;
  int direction = 1;      // 1 or -1, chosen at random
  int rotationSpeed = 0;  // degrees a second, chosen at random

  void Start() override { Begin(); }
  void Update() override;
  FIELDS(doesRotate)

 private:
  Routine Begin();
};
