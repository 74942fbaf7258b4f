#include "engine/text/TextFitting.h"

#include <algorithm>

float ExtraSpaceWidth(const TextStyle& style, float freeWidth, int spaces, bool endsParagraph) {
  const bool isSpread =
      style.spread == TextJustification::Flush || (style.spread == TextJustification::Justified && !endsParagraph);
  return isSpread && spaces > 0 ? std::max(freeWidth, 0.f) / float(spaces) : 0;
}

Rect InkBounds(std::span<const TextGlyph> glyphs) {
  Rect all;
  for (const TextGlyph& glyph : glyphs) {
    const Rect ink = glyph.font->GlyphBounds(glyph.glyph);
    if (ink.width == 0) continue;
    const Vec2 low = glyph.position + ink.Position() * glyph.size, high = low + ink.Size() * glyph.size;
    if (all.width == 0) all = Rect::FromEdges(low.x, low.y, high.x, high.y);
    all = Rect::FromEdges(std::min(all.Left(), low.x), std::min(all.Bottom(), low.y), std::max(all.Right(), high.x),
                          std::max(all.Top(), high.y));
  }
  return all;
}

Vec2 CentringCorrection(const TextStyle& style, const Rect& area, std::span<const TextGlyph> glyphs,
                        float firstBaseline) {
  const Vec2 share = AlignmentFraction(style.align);
  const TextCentring across = share.x == 0.5f ? style.across : TextCentring::Lines,
                     down = share.y == 0.5f ? style.down : TextCentring::Lines;
  if (glyphs.empty() || (across == TextCentring::Lines && down == TextCentring::Lines)) return {};
  const Vec2 ink = InkBounds(glyphs).Centre(), middle = area.Centre();
  return {across == TextCentring::Ink ? middle.x - ink.x : 0, down == TextCentring::Ink ? middle.y - ink.y
                                                              : down == TextCentring::Baseline
                                                                  ? middle.y - firstBaseline
                                                                  : 0};
}

TextStroke StrokeAt(const Font& font, float size, Vec2 baseline, float width, float heightFactor) {
  const float thickness = font.lineThickness * size;
  return {{baseline.x, baseline.y + heightFactor * size - thickness / 2, width, thickness}, 0, {}};
}

TextStroke HighlightBehind(const Rect& letters) {
  constexpr Color marker = Color::Hex(0xFFE94D);
  return {letters, 0, marker, true};
}
