#include "engine/text/TextDrawing.h"

#include <array>
#include <cmath>
#include <unordered_map>

#include "engine/text/GlyphPictures.h"

namespace {

// A glyph in the atlas. Positions are in its own pixels, relative to the pen, y up.
struct AtlasGlyph {
  short left = 0, top = 0, width = 0, height = 0;
  bool colored = false;
  AtlasRegion region;
};

constexpr size_t maxKnownGlyphs = 50000;

uint64_t GlyphKey(const GlyphLook& look) {
  uint64_t key = uint64_t(look.font->id);
  key = key << 20 | (look.glyph & 0xFFFFF);
  key = key << 16 | (uint64_t(std::lround(look.size * 16)) & 0xFFFF);
  key = key << 10 | (uint64_t(std::lround(look.outline * 16)) & 0x3FF);
  return key << 2 | uint64_t(look.quarter);
}

// Finds a glyph in the atlas, or draws it if it's new or has been evicted. Its measurements stay cached.
AtlasGlyph FindGlyph(Painter& painter, const GlyphLook& look) {
  static std::unordered_map<uint64_t, AtlasGlyph> known;
  uint64_t key = GlyphKey(look);
  auto found = known.find(key);
  if (found != known.end()) {
    AtlasGlyph glyph = found->second;
    if (glyph.width == 0) return glyph;
    glyph.region = painter.Find(key);
    if (glyph.region) return glyph;
  }
  GlyphPicture picture = DrawGlyph(look);
  AtlasGlyph glyph = {short(picture.left),   short(picture.top), short(picture.width),
                      short(picture.height), picture.colored,    {}};
  if (known.size() >= maxKnownGlyphs) known.clear();
  known[key] = glyph;
  if (glyph.width > 0) glyph.region = painter.Store(key, picture.width, picture.height, picture.pixels.data());
  return glyph;
}

struct GlyphBatch {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;

  void AddQuad(const std::array<Vec2, 4>& corners, const Rect& uv, Color32 color) {
    uint32_t first = uint32_t(vertices.size());
    vertices.push_back({corners[0], color, {uv.x, uv.y}});
    vertices.push_back({corners[1], color, {uv.Right(), uv.y}});
    vertices.push_back({corners[2], color, {uv.Right(), uv.Top()}});
    vertices.push_back({corners[3], color, {uv.x, uv.Top()}});
    triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  }
};

bool IsUpright(const Transform& t) { return t.b == 0 && t.c == 0 && t.a > 0 && std::abs(t.a - t.d) < t.a * 1e-4f; }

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
  void AddSnapped(GlyphLook look, Vec2 pen, Color color);
  void AddGliding(const GlyphLook& look, Vec2 pen, Color color);
  GlyphBatch& BatchOf(int page);

  Painter& painter;
  float scale;
  bool snapped;
  float outline;
  std::optional<Color> outlineColor;
  std::vector<GlyphBatch> batches;  // by page of the atlas
};

void GlyphPass::Draw(const PlacedText& text, const Color& textColor) {
  for (const TextStroke& stroke : text.strokes) {
    if (!outlineColor || !stroke.isHighlight) DrawStroke(stroke, ColorOf(stroke.color, textColor));
  }
  for (const TextGlyph& glyph : text.glyphs) {
    Color own = ColorOf(glyph.color, textColor);
    if (own.a <= 0) continue;
    GlyphLook look = {glyph.font, glyph.glyph, glyph.size * scale, 0, outline * scale};
    if (snapped) AddSnapped(look, glyph.position, own);
    else AddGliding(look, glyph.position, own);
  }
  for (size_t page = 0; page < batches.size(); page++) {
    if (!batches[page].triangles.empty()) {
      painter.DrawAtlasTriangles(batches[page].vertices, batches[page].triangles, int(page));
    }
  }
}

// Returns the colour of a letter or line. A colour set by a mark fades with the text. Letters that a mark makes
// invisible have no outline, either.
Color GlyphPass::ColorOf(const std::optional<Color>& mark, const Color& textColor) const {
  float markAlpha = mark ? mark->a : 1;
  if (outlineColor) return outlineColor->WithAlpha(outlineColor->a * markAlpha * textColor.a);
  return mark ? mark->WithAlpha(markAlpha * textColor.a) : textColor;
}

void GlyphPass::DrawStroke(const TextStroke& stroke, Color color) {
  if (color.a <= 0) return;
  Rect box = {stroke.box.x - outline, stroke.box.y - outline, stroke.box.width + 2 * outline,
              stroke.box.height + 2 * outline};
  if (snapped) {
    const Transform& toPixels = painter.LocalToPixels();
    float thickness = std::max(1.f, std::round(box.height * toPixels.d));
    float bottom = std::round(box.Centre().y * toPixels.d + toPixels.y - thickness / 2);
    box.y = (bottom - toPixels.y) / toPixels.d;
    box.height = thickness / toPixels.d;
  }
  Mesh mesh;
  for (Vec2 corner : {Vec2(box.x, box.y), {box.Right(), box.y}, {box.Right(), box.Top()}, {box.x, box.Top()}}) {
    mesh.AddVertex(corner, {});
  }
  mesh.AddTriangle(0, 1, 2);
  mesh.AddTriangle(0, 2, 3);
  painter.Draw(mesh, color);
}

void GlyphPass::AddSnapped(GlyphLook look, Vec2 pen, Color color) {
  Vec2 pixel = painter.LocalToPixels().Point(pen);
  float quarters = std::round(pixel.x * 4);
  float x = std::floor(quarters / 4), y = std::round(pixel.y);
  look.quarter = int(quarters - x * 4);
  AtlasGlyph glyph = FindGlyph(painter, look);
  if (!glyph.region) return;
  float left = x + glyph.left, top = y + glyph.top, right = left + glyph.width, bottom = top - glyph.height;
  BatchOf(glyph.region.page)
      .AddQuad({Vec2{left, bottom}, {right, bottom}, {right, top}, {left, top}}, glyph.region.uv,
               glyph.colored ? Color(1, 1, 1, color.a) : color);
}

void GlyphPass::AddGliding(const GlyphLook& look, Vec2 pen, Color color) {
  AtlasGlyph glyph = FindGlyph(painter, look);
  if (!glyph.region) return;
  const Transform& toPixels = painter.LocalToPixels();
  float left = glyph.left / scale, top = glyph.top / scale;
  float right = left + glyph.width / scale, bottom = top - glyph.height / scale;
  auto corner = [&](float x, float y) { return toPixels.Point(pen + Vec2(x, y)); };
  BatchOf(glyph.region.page)
      .AddQuad({corner(left, bottom), corner(right, bottom), corner(right, top), corner(left, top)}, glyph.region.uv,
               glyph.colored ? Color(1, 1, 1, color.a) : color);
}

GlyphBatch& GlyphPass::BatchOf(int page) {
  if (page >= int(batches.size())) batches.resize(size_t(page) + 1);
  return batches[size_t(page)];
}

}  // namespace

float TextDrawing::ChooseScale(const Painter& painter) {
  float now = painter.PixelsPerUnit();
  if (!painter.IsComponentInMotion()) scale = now;
  else if (now > scale * 1.5f) scale = std::max(now, usualScale);
  return scale;
}

void TextDrawing::Draw(Painter& painter, const PlacedText& text, const Color& color) {
  if (ChooseScale(painter) > 0) GlyphPass(painter, scale, 0, {}).Draw(text, color);
}

void TextDrawing::DrawOutline(Painter& painter, const PlacedText& text, const Color& textColor,
                              const Color& outlineColor, float width) {
  if (ChooseScale(painter) > 0) GlyphPass(painter, scale, width, outlineColor).Draw(text, textColor);
}
