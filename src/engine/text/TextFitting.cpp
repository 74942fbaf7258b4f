#include "engine/text/TextFitting.h"

#include <algorithm>

float ExtraSpaceWidth(const TextStyle& style, float freeWidth, int spaces, bool endsParagraph) {
  const bool isSpread =
      style.spread == TextJustification::Flush || (style.spread == TextJustification::Justified && !endsParagraph);
  return isSpread && spaces > 0 ? std::max(freeWidth, 0.f) / float(spaces) : 0;
}

Rect InkBounds(std::span<const TextGlyph> glyphs) {
  Rect bounds;
  for (const TextGlyph& glyph : glyphs) {
    const Rect ink = glyph.font->GlyphBounds(glyph.glyph);
    if (ink.width == 0) continue;
    const Vec2 low = glyph.position + ink.Position() * glyph.size;
    const Vec2 high = low + ink.Size() * glyph.size;
    const bool isFirst = bounds.width == 0;
    if (isFirst) bounds = Rect::FromEdges(low.x, low.y, high.x, high.y);
    bounds = Rect::FromEdges(std::min(bounds.Left(), low.x), std::min(bounds.Bottom(), low.y),
                             std::max(bounds.Right(), high.x), std::max(bounds.Top(), high.y));
  }
  return bounds;
}

Vec2 CentringCorrection(const TextStyle& style, const Rect& area, std::span<const TextGlyph> glyphs,
                        float firstBaseline) {
  // How to centre the text only matters in a direction in which it is centred.
  const Vec2 alignment = AlignmentFraction(style.align);
  const TextCentring across = alignment.x == 0.5f ? style.across : TextCentring::Lines;
  const TextCentring down = alignment.y == 0.5f ? style.down : TextCentring::Lines;
  if (glyphs.empty() || (across == TextCentring::Lines && down == TextCentring::Lines)) return {};

  const Vec2 middle = area.Centre();
  const Vec2 inkMiddle = InkBounds(glyphs).Centre();
  Vec2 correction;
  if (across == TextCentring::Ink) correction.x = middle.x - inkMiddle.x;
  if (down == TextCentring::Ink) correction.y = middle.y - inkMiddle.y;
  if (down == TextCentring::Baseline) correction.y = middle.y - firstBaseline;
  return correction;
}

TextStroke StrokeAt(const Font& font, float size, Vec2 baseline, float width, float middle) {
  const float thickness = font.lineThickness * size;
  const float bottom = baseline.y + middle * size - thickness / 2;
  return {.box = {baseline.x, bottom, width, thickness}};
}

TextStroke HighlightBehind(const Rect& letters) {
  constexpr Color marker = Color::Hex(0xFFE94D);
  return {.box = letters, .color = marker, .isHighlight = true};
}
