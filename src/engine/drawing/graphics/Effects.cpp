#include "engine/drawing/graphics/Effects.h"

#include "engine/drawing/Renderer.h"
#include "engine/drawing/graphics/SoftShadow.h"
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

// Removes the first number from the text, and returns it. The rest may be a colour of several words.
static float ConsumeNumber(std::string_view& text) {
  std::string_view first = SplitAtWhitespace(text).empty() ? text : SplitAtWhitespace(text)[0];
  float number;
  ParseFieldValue(first, number);
  text.remove_prefix(size_t(first.data() + first.size() - text.data()));
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  return number;
}

void ParseFieldValue(std::string_view text, ShadowStyle& style) {
  if (auto named = ShadowByName() ? ShadowByName()(text) : std::nullopt) {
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

void ParseFieldValue(std::string_view text, std::vector<GradientKey>& keys) {
  keys.clear();
  for (size_t start = 0; start <= text.size();) {
    size_t end = std::min(text.find(',', start), text.size());
    std::string_view part = text.substr(start, end - start);
    part.remove_prefix(std::min(part.find_first_not_of(' '), part.size()));
    GradientKey key{-1, {}};
    if (!part.empty() && (std::isdigit(part[0]) || part[0] == '-')) key.at = ConsumeNumber(part);
    ParseFieldValue(part, key.color);
    keys.push_back(key);
    start = end + 1;
  }
  for (size_t i = 0; i < keys.size(); i++)
    if (keys[i].at < 0) keys[i].at = keys.size() > 1 ? float(i) / float(keys.size() - 1) : 0;
}

void Shadow::DrawBelow(Renderer& renderer, Graphic& graphic) {
  auto box = graphic.FilledRoundedRect();
  if (!box || shadow.softness <= 0) {
    renderer.PushHardShadow(renderer.LocalToPixels().Direction(shadow.distance), shadow.color);
    graphic.Paint(renderer);
    renderer.PopHardShadow();
    return;
  }
  const auto isOpaque = [](const Vertex& vertex) { return vertex.color.a == 255; };
  const bool covers = !graphic.ShownPicture() && std::ranges::all_of(graphic.CurrentMesh().vertices, isOpaque);
  const auto covering = covers ? std::optional(shadow.distance * -1) : std::nullopt;
  if (!(box->rect == builtForBox.rect) || box->radii != builtForBox.radii || shadow.softness != builtForSoftness ||
      covering != builtCoverOffset) {
    MakeSoftShadow(*box, shadow.softness, covering, mesh, picture);
    builtCoverOffset = covering;
    builtForBox = *box;
    builtForSoftness = shadow.softness;
  }
  // Faint shapes cast faint shadows.
  Color faded = shadow.color.WithAlpha(shadow.color.a * graphic.Opacity());
  Transform place = renderer.LocalToPixels();
  renderer.SetTransform(place * Transform::Of(shadow.distance, 0, {1, 1}), renderer.IsComponentInMotion());
  renderer.Draw(mesh, faded, picture);
  renderer.SetTransform(place, renderer.IsComponentInMotion());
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
  Rect bounds = mesh.Boundary().bounds;
  Vec2 way = Transform::Of({}, direction, {1, 1}).Direction({1, 0});
  Vec2 reach = way * ((std::abs(way.x) * bounds.width + std::abs(way.y) * bounds.height) / 2);
  Vec2 from = bounds.Centre() - reach + reach * (2 * gradientOffset), to = from + reach * 2;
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
  float part = float((Clock::Now() - startedAt) / std::max(duration, 0.01f));
  playing = part < 1;
  Change(progress, playing ? part : 0);
  Stage::RequestRedraw();
  if (playing || !repeats) return;
  After(pause, this, [this] {
    if (IsActiveAndEnabled() && !playing) Play();
  });
}

void Shine::DrawAbove(Renderer& renderer, Graphic& graphic) {
  if (progress <= 0) return;
  Mesh lit = graphic.CurrentMesh();
  Rect bounds = lit.Boundary().bounds;
  for (auto& vertex : lit.vertices) vertex.color = Color32(255, 255, 255, vertex.color.a);
  Vec2 way = Vec2(1, 0.35f) * bounds.width;  // slanted
  float reach = (way.x * bounds.width + way.y * bounds.height) / Dot(way, way) / 2 + bandWidth / 2;
  float middle = 0.5f + Lerp(-reach, reach, progress);
  std::vector<GradientKey> band = {
      {middle - bandWidth / 2, {1, 1, 1, 0}}, {middle, {1, 1, 1, 1}}, {middle + bandWidth / 2, {1, 1, 1, 0}}};
  ApplyLinearGradient(lit, bounds.Centre() - way / 2, bounds.Centre() + way / 2, band);
  renderer.DrawAdditive(lit, {1, 1, 1, strength}, graphic.ShownPicture());
}
