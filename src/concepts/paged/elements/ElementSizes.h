// Sizes of elements that don't have one in their record. The content builder uses them to lay out the pages.
#pragma once

#include <algorithm>
#include <cmath>

#include "engine/values/Geometry.h"

namespace paged {

inline constexpr float textLineHeight = 1.3f;  // times the font size, at a lineSpacing of 1

// The whole number in front of a fraction is as tall as the fraction.
inline float WholeNumberFontSize(float fontSize, float lineSpacing) {
  return std::trunc(fontSize * 3 + lineSpacing * 2);
}

inline Vec2 WheelSize(float widestOption, float fontSize) {
  return {std::ceil(std::max(widestOption + 2.5f * fontSize, 4 * fontSize)), std::ceil(fontSize * 1.9f)};
}

inline constexpr float pieceFontSize = 64;
inline Vec2 JigsawPieceSize(float labelWidth) { return {std::ceil(std::max(labelWidth + 72, 120.f)), 112}; }
inline constexpr float pieceTabWidth = 28;  // sticks out on the right

inline constexpr float tileSide = 104, tileGap = 16, tileFontSize = 56;

}  // namespace paged
