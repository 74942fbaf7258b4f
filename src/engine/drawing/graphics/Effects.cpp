#include "engine/drawing/graphics/Effects.h"

#include "engine/drawing/Renderer.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Clock.h"

COMPONENT(Shadow)
COMPONENT(Outline)
COMPONENT(Gradient)
COMPONENT(Shine)
ATTRIBUTE(shadow, "Shadow")
ATTRIBUTE(outline, "Outline")
ATTRIBUTE(gradient, "Gradient")

// Created on first use, because the app names its shadows before main begins.
static std::function<std::optional<ShadowStyle>(std::string_view)>& ShadowByName() {
  static std::function<std::optional<ShadowStyle>(std::string_view)> find;
  return find;
}
void SetNamedShadowLookup(std::function<std::optional<ShadowStyle>(std::string_view)> lookUp) {
  ShadowByName() = std::move(lookUp);
}

// Removes the first number from the text, and returns it. Of "4 ink 22%", leaves "ink 22%".
static float ConsumeNumber(std::string_view& text) {
  constexpr std::string_view whitespace = " \n\t";
  text.remove_prefix(std::min(text.find_first_not_of(whitespace), text.size()));
  const size_t numberLength = std::min(text.find_first_of(whitespace), text.size());
  float number;
  ParseFieldValue(text.substr(0, numberLength), number);

  text.remove_prefix(numberLength);
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  return number;
}

void ParseFieldValue(std::string_view text, ShadowStyle& style) {
  const auto& findShadow = ShadowByName();
  const std::optional<ShadowStyle> named = findShadow ? findShadow(text) : std::nullopt;
  if (named) {
    style = *named;
    return;
  }

  if (SplitAtWhitespace(text).size() < 4) throw ValueError("'" + std::string(text) + "' is not a shadow");
  style.distance.x = ConsumeNumber(text);
  style.distance.y = ConsumeNumber(text);
  style.softness = ConsumeNumber(text);
  ParseFieldValue(text, style.color);
}

void ParseFieldValue(std::string_view text, OutlineStyle& style) {
  style.width = ConsumeNumber(text);
  ParseFieldValue(text, style.color);
}

// Reads "0.25 ink", or just "ink", which gets the default position.
static GradientKey ParseGradientKey(std::string_view text, float defaultPosition) {
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  const bool hasPosition = !text.empty() && std::isdigit(text[0]);
  GradientKey key = {.at = defaultPosition, .color = {}};
  if (hasPosition) key.at = ConsumeNumber(text);
  ParseFieldValue(text, key.color);
  return key;
}

void ParseFieldValue(std::string_view text, std::vector<GradientKey>& keys) {
  keys.clear();
  const size_t keyCount = 1 + size_t(std::ranges::count(text, ','));
  for (size_t i = 0; i < keyCount; i++) {
    const size_t end = std::min(text.find(','), text.size());
    const float evenPosition = keyCount > 1 ? float(i) / float(keyCount - 1) : 0;
    keys.push_back(ParseGradientKey(text.substr(0, end), evenPosition));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
}

void Shadow::DrawBelow(Renderer& renderer, Graphic& graphic) {
  const std::optional<RoundedRect> box = graphic.FilledRoundedRect();
  if (box && shadow.softness > 0) DrawSoft(renderer, graphic, *box);
  else DrawHard(renderer, graphic);
}

void Shadow::DrawHard(Renderer& renderer, Graphic& graphic) {
  renderer.PushHardShadow(renderer.LocalToPixels().Direction(shadow.distance), shadow.color);
  graphic.Paint(renderer);
  renderer.PopHardShadow();
}

// Returns true if the graphic is opaque, so that the part of the shadow behind it doesn't have to be drawn.
static bool CoversItsShadow(Graphic& graphic) {
  const auto isOpaque = [](const Vertex& vertex) { return vertex.color.a == 255; };
  return !graphic.ShownPicture() && std::ranges::all_of(graphic.CurrentMesh().vertices, isOpaque);
}

void Shadow::DrawSoft(Renderer& renderer, Graphic& graphic, const RoundedRect& box) {
  std::optional<Vec2> coverOffset;
  if (CoversItsShadow(graphic)) coverOffset = shadow.distance * -1;
  UpdateSoftShadow(box, coverOffset);

  // Faint shapes cast faint shadows.
  const Color fadedColor = shadow.color.WithAlpha(shadow.color.a * graphic.Opacity());
  const Transform localToPixels = renderer.LocalToPixels();
  const Transform shadowToPixels = localToPixels * Transform::Of(shadow.distance, 0, {1, 1});
  renderer.SetTransform(shadowToPixels, renderer.IsComponentInMotion());
  renderer.Draw(cached.drawn.mesh, fadedColor, cached.drawn.picture);
  renderer.SetTransform(localToPixels, renderer.IsComponentInMotion());
}

// Makes the shadow again if the shape, its softness or the covered part has changed.
void Shadow::UpdateSoftShadow(const RoundedRect& box, std::optional<Vec2> coverOffset) {
  const bool isSameBox = box.rect == cached.box.rect && box.radii == cached.box.radii;
  if (isSameBox && shadow.softness == cached.softness && coverOffset == cached.coverOffset) return;
  cached = {box, shadow.softness, coverOffset, MakeSoftShadow(box, shadow.softness, coverOffset)};
}

void Outline::DrawBelow(Renderer& renderer, Graphic& graphic) {
  if (outline.width > 0 && outline.color.a > 0) graphic.PaintOutline(renderer, outline.color, outline.width);
}

void Gradient::MarkGraphicsDirty() {
  for (auto& graphic : object->GetAll<Graphic>()) graphic->MarkDirty();
}

void Gradient::SetKeys(std::vector<GradientKey> value) {
  if (Change(gradient, value)) MarkGraphicsDirty();
}

void Gradient::SetOffset(float value) {
  if (Change(gradientOffset, value)) MarkGraphicsDirty();
}

void Gradient::ColorMesh(Mesh& mesh) const {
  const Rect bounds = mesh.Boundary().bounds;
  const Vec2 unit = Transform::Of({}, direction, {1, 1}).Direction({1, 0});
  // The gradient runs from one corner or side of the bounds to the opposite one. An offset of 1 shifts it by its whole
  // length.
  const Vec2 halfLength = unit * ((std::abs(unit.x) * bounds.width + std::abs(unit.y) * bounds.height) / 2);
  const Vec2 from = bounds.Centre() - halfLength + halfLength * (2 * gradientOffset);
  const Vec2 to = from + halfLength * 2;
  ApplyLinearGradient(mesh, from, to, gradient);
}

void Shine::Play() {
  startedAt = Clock::Now();
  playing = true;
}

void Shine::OnEnable() {
  playing = false;
  if (repeats) Play();
}

void Shine::OnDisable() {
  progress = 0;
  playing = false;
}

void Shine::Update() {
  if (!playing) return;
  const float fraction = float((Clock::Now() - startedAt) / std::max(duration, 0.01f));
  playing = fraction < 1;
  Change(progress, playing ? fraction : 0);
  Stage::RequestRedraw();

  const bool hasJustEnded = !playing;
  if (!hasJustEnded || !repeats) return;
  After(pause, this, [this, endedPass = startedAt] {
    // Another pass may have begun during the pause. It starts the next one itself.
    const bool isLatestPass = startedAt == endedPass;
    if (IsActiveAndEnabled() && isLatestPass) Play();
  });
}

// Returns a band that is bright in the middle and fades out to both sides.
static std::vector<GradientKey> BandAround(float middle, float width) {
  const Color bright(1, 1, 1, 1);
  const Color clear(1, 1, 1, 0);
  return {{middle - width / 2, clear}, {middle, bright}, {middle + width / 2, clear}};
}

void Shine::DrawAbove(Renderer& renderer, Graphic& graphic) {
  if (progress <= 0) return;
  Mesh light = graphic.CurrentMesh();
  const Rect bounds = light.Boundary().bounds;
  for (Vertex& vertex : light.vertices) vertex.color = Color32(255, 255, 255, vertex.color.a);

  // Positions are fractions of the way across. The band starts and ends just outside the graphic.
  constexpr float slant = 0.35f;  // how far the movement rises, as a fraction of how far it goes to the right
  const Vec2 across = Vec2(1, slant) * bounds.width;
  const float halfGraphic = (across.x * bounds.width + across.y * bounds.height) / Dot(across, across) / 2;
  const float reach = halfGraphic + bandWidth / 2;
  const float middle = 0.5f + Lerp(-reach, reach, progress);
  ApplyLinearGradient(light, bounds.Centre() - across / 2, bounds.Centre() + across / 2, BandAround(middle, bandWidth));
  renderer.DrawAdditive(light, {1, 1, 1, strength}, graphic.ShownPicture());
}
