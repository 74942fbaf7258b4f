// Reads text that contains formulas:
//
//   fractions   \frac{1}{2}   \(\cfrac {1}{2}\)   \[{1}\over{2}\]
//   powers      5^2   x^{10}   90^o   90^\circ
//   roots       \sqrt{16}
//   signs       \times   \div   \$   \%
//   a gap       \gap{112}   or with a height: \gap{112 100}
//
// Anything else stays text.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Geometry.h"

struct FormulaPart;
using Formula = std::vector<FormulaPart>;

struct FormulaPart {
  enum class Kind { Text, Fraction, Power, Root, Gap };
  Kind kind = Kind::Text;
  std::u32string text;
  Formula inner;         // the top of a fraction, the exponent of a power, or what is under a root
  Formula below;         // the bottom of a fraction
  Vec2 gap;              // its size; height 0: as high as the line
  float letterSize = 1;  // of its text, as a fraction of the text size
};

Formula ParseFormula(std::string_view text);
