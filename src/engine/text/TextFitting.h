// Fits text into an area. Used for plain text and formulas.
#pragma once

#include <cmath>
#include <span>

#include "engine/text/TextLayout.h"

// How far text may reach beyond its area, so that rounding errors don't matter if a box was made to fit its text.
constexpr float textTolerance = 0.05f;

// Returns the style's text size. If the text doesn't fit, returns a smaller size that does, but at least `shrinkTo`.
template <class Test>
float FitFontSize(const TextStyle& style, Test fits) {
  const bool canShrink = style.shrinkTo > 0 && style.shrinkTo < style.size;
  if (!canShrink || fits(style.size)) return style.size;

  float largestFitting = style.shrinkTo;
  float tooLarge = std::ceil(style.size);
  while (tooLarge - largestFitting > 1) {
    const float middle = std::floor((largestFitting + tooLarge) / 2);
    if (middle <= largestFitting) break;  // above 16 million, a float can't hold every whole number
    if (fits(middle)) largestFitting = middle;
    else tooLarge = middle;
  }
  return largestFitting;
}

// Returns how much to widen each space, so that the line fills the area if the style asks for it.
float ExtraSpaceWidth(const TextStyle& style, float freeWidth, int spaces, bool endsParagraph);
Rect InkBounds(std::span<const TextGlyph> glyphs);
// Returns how far the text has to move if the style centres its first baseline or its ink, rather than its lines.
Vec2 CentringCorrection(const TextStyle& style, const Rect& area, std::span<const TextGlyph> glyphs,
                        float firstBaseline);

// Returns an underline or a line through letters. `middle` is the height of the line's middle above the baseline, as a
// fraction of the text size.
TextStroke StrokeAt(const Font& font, float size, Vec2 baseline, float width, float middle);
constexpr float StrikethroughHeight(const Font& font) { return font.capitalHeight * 0.4f; }
// Returns a highlight that fills this rectangle.
TextStroke HighlightBehind(const Rect& letters);
