#include "engine/text/TextDrawing.h"

#include <array>
#include <cmath>
#include <unordered_map>

#include "engine/drawing/graphics/Shapes.h"
#include "engine/text/GlyphPictures.h"

namespace {

// A glyph in the atlas. Positions are in its own pixels, relative to the pen, y up.
struct AtlasGlyph {
  short left = 0, top = 0, width = 0, height = 0;
  bool colored = false;
  AtlasRegion region;
};

constexpr size_t maxKnownGlyphs = 50000;

// Packs everything that affects the glyph's picture into one number. Lengths are in sixteenths of a pixel.
uint64_t GlyphKey(const GlyphLook& look) {
  uint64_t key = uint64_t(look.font->id);
  key = key << 20 | (look.glyph & 0xFFFFF);
  key = key << 16 | (uint64_t(std::lround(look.size * 16)) & 0xFFFF);
  key = key << 10 | (uint64_t(std::lround(look.outline * 16)) & 0x3FF);
  return key << 2 | uint64_t(look.quarterPixelsRight);
}

// Finds a glyph in the atlas, or draws it if it's new or has been evicted. Its measurements stay cached.
AtlasGlyph FindGlyph(Painter& painter, const GlyphLook& look) {
  static std::unordered_map<uint64_t, AtlasGlyph> knownGlyphs;
  const uint64_t key = GlyphKey(look);
  const auto known = knownGlyphs.find(key);
  if (known != knownGlyphs.end()) {
    AtlasGlyph glyph = known->second;
    const bool isInvisible = glyph.width == 0;
    if (isInvisible) return glyph;
    glyph.region = painter.Find(key);
    if (glyph.region) return glyph;
  }

  const GlyphPicture picture = DrawGlyph(look);
  AtlasGlyph glyph = {.left = short(picture.left),
                      .top = short(picture.top),
                      .width = short(picture.width),
                      .height = short(picture.height),
                      .colored = picture.colored};
  if (knownGlyphs.size() >= maxKnownGlyphs) knownGlyphs.clear();
  knownGlyphs[key] = glyph;
  if (glyph.width > 0) glyph.region = painter.Store(key, picture.width, picture.height, picture.pixels.data());
  return glyph;
}

struct GlyphBatch {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;

  void AddQuad(const std::array<Vec2, 4>& corners, const Rect& uv, Color32 color) {
    const uint32_t first = uint32_t(vertices.size());
    vertices.push_back({corners[0], color, {uv.x, uv.y}});
    vertices.push_back({corners[1], color, {uv.Right(), uv.y}});
    vertices.push_back({corners[2], color, {uv.Right(), uv.Top()}});
    vertices.push_back({corners[3], color, {uv.x, uv.Top()}});
    triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  }
};

// Returns true if the transform only moves things, and makes them larger or smaller in both directions alike.
bool IsUpright(const Transform& transform) {
  const bool isRotated = transform.b != 0 || transform.c != 0;
  return !isRotated && transform.a > 0 && std::abs(transform.a - transform.d) < transform.a * 1e-4f;
}

// Draws the whole text once: either its outline or its letters.
class GlyphPass {
 public:
  // `scale` is the number of pixels per local unit for which the glyphs are drawn.
  GlyphPass(Painter& painter, float scale, float outline, std::optional<Color> outlineColor)
      : painter(painter),
        scale(scale),
        snapped(!painter.IsComponentInMotion() && IsUpright(painter.LocalToPixels())),
        outline(outline),
        outlineColor(outlineColor) {}

  void Draw(const PlacedText& text, const Color& textColor);

 private:
  Color ColorOf(const std::optional<Color>& mark, const Color& textColor) const;
  void DrawStroke(const TextStroke& stroke, Color color);
  Rect SnappedToPixels(Rect line) const;
  void AddSnapped(GlyphLook look, Vec2 pen, Color color);
  void AddGliding(const GlyphLook& look, Vec2 pen, Color color);
  void AddGlyph(const AtlasGlyph& glyph, const std::array<Vec2, 4>& corners, Color color);

  Painter& painter;
  float scale;
  bool snapped;
  float outline;
  std::optional<Color> outlineColor;
  std::vector<GlyphBatch> batches;  // by page of the atlas
};

void GlyphPass::Draw(const PlacedText& text, const Color& textColor) {
  for (const TextStroke& stroke : text.strokes) {
    const bool hasOutline = !stroke.isHighlight;
    if (!outlineColor || hasOutline) DrawStroke(stroke, ColorOf(stroke.color, textColor));
  }

  for (const TextGlyph& glyph : text.glyphs) {
    const Color color = ColorOf(glyph.color, textColor);
    if (color.a <= 0) continue;
    const GlyphLook look = {
        .font = glyph.font, .glyph = glyph.glyph, .size = glyph.size * scale, .outline = outline * scale};
    if (snapped) AddSnapped(look, glyph.position, color);
    else AddGliding(look, glyph.position, color);
  }

  for (size_t page = 0; page < batches.size(); page++) {
    const GlyphBatch& batch = batches[page];
    if (!batch.triangles.empty()) painter.DrawAtlasTriangles(batch.vertices, batch.triangles, int(page));
  }
}

// Returns the colour of a letter or line. A colour set by a mark fades with the text. Letters that a mark makes
// invisible have no outline, either.
Color GlyphPass::ColorOf(const std::optional<Color>& mark, const Color& textColor) const {
  const float markAlpha = mark ? mark->a : 1;
  if (outlineColor) return outlineColor->WithAlpha(outlineColor->a * markAlpha * textColor.a);
  return mark ? mark->WithAlpha(markAlpha * textColor.a) : textColor;
}

void GlyphPass::DrawStroke(const TextStroke& stroke, Color color) {
  if (color.a <= 0) return;
  Rect box = {stroke.box.x - outline, stroke.box.y - outline, stroke.box.width + 2 * outline,
              stroke.box.height + 2 * outline};
  if (snapped) box = SnappedToPixels(box);
  Mesh mesh;
  AddRect(mesh, box, {});
  painter.Draw(mesh, color);
}

// Makes a horizontal line a whole number of pixels thick, and moves it up or down to whole pixels.
Rect GlyphPass::SnappedToPixels(Rect line) const {
  const Transform& toPixels = painter.LocalToPixels();
  const float thicknessInPixels = std::max(1.f, std::round(line.height * toPixels.d));
  const float bottomPixel = std::round(line.Centre().y * toPixels.d + toPixels.y - thicknessInPixels / 2);
  line.y = (bottomPixel - toPixels.y) / toPixels.d;
  line.height = thicknessInPixels / toPixels.d;
  return line;
}

// Adds a glyph at a whole pixel vertically, and at a quarter pixel horizontally.
void GlyphPass::AddSnapped(GlyphLook look, Vec2 pen, Color color) {
  const Vec2 pixel = painter.LocalToPixels().Point(pen);
  const float quarterPixels = std::round(pixel.x * 4);
  const float x = std::floor(quarterPixels / 4);
  const float y = std::round(pixel.y);
  look.quarterPixelsRight = int(quarterPixels - x * 4);
  const AtlasGlyph glyph = FindGlyph(painter, look);
  if (!glyph.region) return;

  const float left = x + glyph.left;
  const float top = y + glyph.top;
  const float right = left + glyph.width;
  const float bottom = top - glyph.height;
  AddGlyph(glyph, {Vec2{left, bottom}, {right, bottom}, {right, top}, {left, top}}, color);
}

void GlyphPass::AddGliding(const GlyphLook& look, Vec2 pen, Color color) {
  const AtlasGlyph glyph = FindGlyph(painter, look);
  if (!glyph.region) return;

  const Transform& toPixels = painter.LocalToPixels();
  const float left = glyph.left / scale;
  const float top = glyph.top / scale;
  const float right = left + glyph.width / scale;
  const float bottom = top - glyph.height / scale;
  auto corner = [&](float x, float y) { return toPixels.Point(pen + Vec2(x, y)); };
  AddGlyph(glyph, {corner(left, bottom), corner(right, bottom), corner(right, top), corner(left, top)}, color);
}

// Takes the corners in pixels, counter-clockwise from the bottom left.
void GlyphPass::AddGlyph(const AtlasGlyph& glyph, const std::array<Vec2, 4>& corners, Color color) {
  const size_t page = size_t(glyph.region.page);
  if (page >= batches.size()) batches.resize(page + 1);
  const Color tint = glyph.colored ? Color(1, 1, 1, color.a) : color;
  batches[page].AddQuad(corners, glyph.region.uv, tint);
}

}  // namespace

// Text at rest uses glyphs of exactly its size. Moving text keeps its glyphs until they would look blurred.
void TextDrawing::ChooseScale(const Painter& painter) {
  const float currentScale = painter.PixelsPerUnit();
  const bool isBlurred = currentScale > scale * 1.5f;
  if (!painter.IsComponentInMotion()) scale = currentScale;
  else if (isBlurred) scale = std::max(currentScale, usualScale);
}

void TextDrawing::Draw(Painter& painter, const PlacedText& text, const Color& color) {
  ChooseScale(painter);
  if (scale > 0) GlyphPass(painter, scale, 0, {}).Draw(text, color);
}

void TextDrawing::DrawOutline(Painter& painter, const PlacedText& text, const Color& textColor,
                              const Color& outlineColor, float width) {
  ChooseScale(painter);
  if (scale > 0) GlyphPass(painter, scale, width, outlineColor).Draw(text, textColor);
}
