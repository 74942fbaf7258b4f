#include "engine/text/TextFitting.h"

#include <algorithm>

float GrowthOfSpaces(const TextStyle& style, float freeWidth, int spaces, bool endsParagraph) {
  const bool isSpread = style.spread == TextSpread::Flush || (style.spread == TextSpread::Justified && !endsParagraph);
  return isSpread && spaces > 0 ? std::max(freeWidth, 0.f) / float(spaces) : 0;
}

Rect InkOf(std::span<const TextGlyph> glyphs) {
  Rect all;
  for (const TextGlyph& glyph : glyphs) {
    const Rect ink = glyph.font->InkOf(glyph.glyph);
    if (ink.width == 0) continue;
    const Vec2 low = glyph.position + ink.Position() * glyph.size, high = low + ink.Size() * glyph.size;
    if (all.width == 0) all = Rect::FromEdges(low.x, low.y, high.x, high.y);
    all = Rect::FromEdges(std::min(all.Left(), low.x), std::min(all.Bottom(), low.y), std::max(all.Right(), high.x),
                          std::max(all.Top(), high.y));
  }
  return all;
}

Vec2 WayToMiddle(const TextStyle& style, const Rect& area, std::span<const TextGlyph> glyphs, float firstBaseline) {
  const Vec2 share = FreeSpaceBefore(style.align);
  const TextCentre across = share.x == 0.5f ? style.across : TextCentre::Lines,
                   down = share.y == 0.5f ? style.down : TextCentre::Lines;
  if (glyphs.empty() || (across == TextCentre::Lines && down == TextCentre::Lines)) return {};
  const Vec2 ink = InkOf(glyphs).Centre(), middle = area.Centre();
  return {across == TextCentre::Ink ? middle.x - ink.x : 0, down == TextCentre::Ink        ? middle.y - ink.y
                                                            : down == TextCentre::Baseline ? middle.y - firstBaseline
                                                                                           : 0};
}

TextStroke StrokeAt(const Font& font, float size, Vec2 baseline, float width, float middle) {
  const float thickness = font.lineThickness * size;
  return {{baseline.x, baseline.y + middle * size - thickness / 2, width, thickness}, 0, {}};
}

TextStroke MarkerBehind(const Rect& letters) {
  constexpr Color marker = Color::Hex(0xFFE94D);
  return {letters, 0, marker, true};
}
