// What plain text and formulas share when they are placed in an area.
#pragma once

#include <cmath>

#include "engine/text/TextLayout.h"

// Which part of the free space lies to the left of and above the text.
constexpr Vec2 FreeSpaceBefore(TextAlign align) { return {float(int(align) % 3) / 2, float(int(align) / 3) / 2}; }

// The largest whole size that passes the test, at least the smallest allowed one.
template <class Test>
float LargestSize(const TextStyle& style, Test fits) {
  if (style.minSize >= style.maxSize || fits(style.maxSize)) return style.maxSize;
  float good = style.minSize, tooLarge = std::ceil(style.maxSize);
  while (tooLarge - good > 1) {
    float middle = std::floor((good + tooLarge) / 2);
    if (middle <= good) break;
    (fits(middle) ? good : tooLarge) = middle;
  }
  return good;
}
