// What plain text and formulas share when they are placed in an area.
#pragma once

#include <cmath>
#include <span>

#include "engine/text/TextLayout.h"

// Which part of the free space lies to the left of and above the text.
constexpr Vec2 FreeSpaceBefore(TextAlign align) { return {float(int(align) % 3) / 2, float(int(align) / 3) / 2}; }

// The size of the text, or as much less as it needs to pass the test.
template <class Test>
float ChooseSize(const TextStyle& style, Test fits) {
  if (style.shrinkTo <= 0 || style.shrinkTo >= style.size || fits(style.size)) return style.size;
  float good = style.shrinkTo, tooLarge = std::ceil(style.size);
  while (tooLarge - good > 1) {
    float middle = std::floor((good + tooLarge) / 2);
    if (middle <= good) break;
    (fits(middle) ? good : tooLarge) = middle;
  }
  return good;
}

// By how much each of the spaces in a line grows.
float GrowthOfSpaces(const TextStyle& style, float freeWidth, int spaces, bool endsParagraph);
Rect InkOf(std::span<const TextGlyph> glyphs);
// From where the lines as a whole would stand to where the style wants the text.
Vec2 WayToMiddle(const TextStyle& style, const Rect& area, std::span<const TextGlyph> glyphs, float firstBaseline);

// `middle` is its height above the baseline, a part of the size.
TextStroke StrokeAt(const Font& font, float size, Vec2 baseline, float width, float middle);
constexpr float StrikeHeight(const Font& font) { return font.capitalHeight * 0.4f; }
// As high as the letters, from the descender to the ascender line.
TextStroke MarkerBehind(const Rect& letters);
