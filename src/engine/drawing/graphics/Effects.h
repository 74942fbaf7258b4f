// Effects that are drawn around or over the graphic on the same object.
#pragma once

#include <functional>
#include <optional>

#include "engine/drawing/graphics/Graphic.h"
#include "engine/drawing/graphics/SoftShadow.h"

struct ShadowStyle {
  Vec2 distance = {0, -16};
  float softness = 0;
  Color color = Color(0, 0, 0, 0.2f);
  bool operator==(const ShadowStyle&) const = default;
};
// Reads a shadow's name, such as "card", or its distance, softness and colour, such as "0 -16 48 ink 18%".
void ParseFieldValue(std::string_view text, ShadowStyle& style);
// Sets how shadow names such as "card" are looked up.
void SetNamedShadowLookup(std::function<std::optional<ShadowStyle>(std::string_view name)> lookUp);

// Filled shapes get a soft shadow, unless its softness is 0. Everything else, such as pictures, text and lines, gets a
// hard shadow, which is a copy in one colour.
class Shadow : public Effect {
 public:
  const ShadowStyle& Style() const { return shadow; }
  void SetStyle(const ShadowStyle& value) { Change(shadow, value); }
  void SetColor(const Color& value) { Change(shadow.color, value); }

  void DrawBelow(Renderer& renderer, Graphic& graphic) override;
  FIELDS(shadow)

 private:
  void DrawHard(Renderer& renderer, Graphic& graphic);
  void DrawSoft(Renderer& renderer, Graphic& graphic, const RoundedRect& box);
  void UpdateSoftShadow(const RoundedRect& box, std::optional<Vec2> coverOffset);

  ShadowStyle shadow;
  // The soft shadow that was drawn last, and what it was made for.
  struct CachedSoftShadow {
    RoundedRect box;
    float softness = -1;
    std::optional<Vec2> coverOffset;
    SoftShadow drawn;
  } cached;
};

struct OutlineStyle {
  float width = 4;
  Color color = Color(0, 0, 0, 1);
  bool operator==(const OutlineStyle&) const = default;
};
// Reads a width and a colour, such as "4 ink 22%".
void ParseFieldValue(std::string_view text, OutlineStyle& style);

// Draws a ring around the shape.
class Outline : public Effect {
 public:
  const OutlineStyle& Style() const { return outline; }
  void SetStyle(const OutlineStyle& value) { Change(outline, value); }
  void SetColor(const Color& value) { Change(outline.color, value); }
  void SetWidth(float value) { Change(outline.width, value); }

  void DrawBelow(Renderer& renderer, Graphic& graphic) override;
  FIELDS(outline)

 private:
  OutlineStyle outline;
};

// Reads the colours of a gradient: "#E5FAFF, #CCF5FF" spreads them evenly, and "0.25 ink, 1 white 60%" gives each a
// position.
void ParseFieldValue(std::string_view text, std::vector<GradientKey>& keys);

// Multiplies the graphic's colours by a gradient, which runs from top to bottom by default.
class Gradient : public Effect {
 public:
  void SetKeys(std::vector<GradientKey> value);
  void SetColors(const Color& first, const Color& last) { SetKeys({{0, first}, {1, last}}); }
  // Shifts the gradient. At -1, only its last colour is visible, and at 1, only the first.
  void SetOffset(float value);

  void ColorMesh(Mesh& mesh) const;
  void OnEnable() override { MarkGraphicsDirty(); }
  void OnDisable() override { MarkGraphicsDirty(); }
  FIELDS(gradient, direction, gradientOffset)

 private:
  void MarkGraphicsDirty();
  std::vector<GradientKey> gradient;
  float direction = -90, gradientOffset = 0;
};

// A bright band that sweeps over the graphic, from left to right.
class Shine : public Effect {
 public:
  // Starts one pass. It ends early if the object is hidden.
  void Play();
  // Returns the progress of the current pass, from 0 to 1, or 0 between passes.
  float Progress() const { return progress; }
  float Duration() const { return duration; }

  void OnEnable() override;
  void OnDisable() override;
  void Update() override;
  void DrawAbove(Renderer& renderer, Graphic& graphic) override;
  FIELDS(strength, bandWidth, duration, pause, repeats)
  ACTIONS(Play)

 private:
  float strength = 0.5f;          // how much light the middle of the band adds
  float bandWidth = 0.3f;         // as a fraction of the graphic's width
  float duration = 1, pause = 2;  // seconds
  bool repeats = true;
  float progress = 0;
  bool playing = false;
  double startedAt = 0;  // game time
};
