#include <gtest/gtest.h>

#include "engine/text/formulas/FormulaLayout.h"
#include "engine/text/formulas/FormulaParser.h"
#include "engine/values/Chars.h"

namespace {

// Writes a formula as text: [a/b] is a fraction, ^(a) a power, r(a) a root, and _ a gap.
std::string Described(const Formula& formula) {
  std::string result;
  for (const FormulaPart& part : formula) {
    switch (part.kind) {
      case FormulaPart::Kind::Text: result += Chars::FromCodePoints(part.text); break;
      case FormulaPart::Kind::Fraction:
        result += "[" + Described(part.inner) + "/" + Described(part.below) + "]";
        break;
      case FormulaPart::Kind::Power: result += "^(" + Described(part.inner) + ")"; break;
      case FormulaPart::Kind::Root: result += "r(" + Described(part.inner) + ")"; break;
      case FormulaPart::Kind::Gap: result += "_"; break;
    }
  }
  return result;
}

}  // namespace

TEST(Formula, ReadsKnownCommandsAndKeepsTheRestAsText) {
  struct Case {
    const char* text;
    const char* described;
  };
  for (const Case& example : std::initializer_list<Case>{
           {R"(\nunitosemibold Ben eats \(\cfrac {3}{4}\) of it.)", "Ben eats [3/4] of it."},
           {R"(\frac{1}{\frac{2}{x^2}})", "[1/[2/x^(2)]]"},
           {R"(\[{12}\over{5}\] more)", "[12/5] more"},
           {R"(5^2 + 2^10 = x^{a+1}, 90^o, 45^\circ)", "5^(2) + 2^(10) = x^(a+1), 90°, 45°"},
           {R"(3\times4 and 8 \div 2)", "3 × 4 and 8 ÷ 2"},
           {R"(\$5 is 20\% of \gap{112}, \sqrt{16} \sqrt 9 \sqrt)", "$5 is 20% of _, r(16) r(9) √"},
           {R"(a ^ b, { and }, \foo, C:\, \gap{x}, \)", R"(a ^ b, { and }, \foo, C:\, \gap{x}, \)"},
           {R"(\frac{1} {\frac)", R"(\frac{1} {\frac)"},
           {"", ""},
       }) {
    EXPECT_EQ(Described(ParseFormula(example.text)), example.described) << example.text;
  }
}

TEST(Formula, DamagedTextIsStillLaidOut) {
  const std::string pieces[] = {"{", "}", "\\frac", "\\sqrt",  "^",  "\\(",  "\\gap",
                                "1", " ", "\\over", "{5 1e9}", "\n", "\xF0", "\\"};
  uint32_t random = 1;
  auto randomPiece = [&] {
    random = random * 1664525 + 1013904223;
    return pieces[(random >> 16) % std::size(pieces)];
  };
  for (int round = 0; round < 300; round++) {
    std::string text;
    for (int i = 0; i < 25; i++) text += randomPiece();
    FormulaLayout layout(text, {.size = 40, .shrinkTo = 30, .wrap = true}, {0, 0, 200, 100});
    EXPECT_TRUE(std::isfinite(layout.Bounds().height)) << text;
  }
  FormulaLayout(std::string(5000, '{') + std::string(5000, '}'), {}, {});
}

TEST(Formula, SentenceWrapsAndLeavesRoomForItsGap) {
  Rect area = {-300, -200, 600, 400};
  TextStyle style = {.size = 48, .wrap = true};
  FormulaLayout layout(R"(Ben eats \(\cfrac {3}{4}\) of 5^2 cakes. That makes \gap{112} whole cakes.)", style, area);
  EXPECT_EQ(layout.LineCount(), 3);
  ASSERT_EQ(layout.Gaps().size(), 1u);
  Rect gap = layout.Gaps()[0];
  EXPECT_FLOAT_EQ(gap.width, 112);
  EXPECT_GE(gap.x, area.x);
  EXPECT_LE(gap.Right(), area.Right());
  for (const TextGlyph& glyph : layout.Glyphs()) EXPECT_FALSE(gap.Contains(glyph.position + Vec2(1, 1)));

  // Tall gaps push the lines further apart.
  FormulaLayout high(R"(Pick one of these \gap{200 100} and one of these \gap{200 100} now.)", style, area);
  ASSERT_EQ(high.Gaps().size(), 2u);
  EXPECT_FALSE(high.Gaps()[0].Overlaps(high.Gaps()[1]));
}

TEST(Formula, ShrinksToFitItsRectangle) {
  TextStyle style = {.size = 72, .shrinkTo = 20, .wrap = true};
  Rect area = {0, 0, 400, 120};
  FormulaLayout layout(R"(Which is more, \frac{1}{2} or \frac{3}{4} of a cake?)", style, area);
  EXPECT_LT(layout.Size(), 72);
  EXPECT_GT(layout.Size(), 20);
  EXPECT_LE(layout.Bounds().height, 120.1f);
}

TEST(Formula, JustifiedLineFillsItsAreaAndOnlyWordsAreUnderlined) {
  const Rect area(0, 0, 400, 300);
  auto layOut = [&](const Lettering& letters) {
    return FormulaLayout(R"(Half is \frac{1}{2} of \gap{50})", {.letters = letters, .spread = TextJustification::Flush},
                         area);
  };
  const FormulaLayout plain = layOut({});
  const Rect gap = plain.Gaps()[0];  // the last thing in the line
  EXPECT_NEAR(gap.Right(), area.Right(), 0.1f);

  auto lengthOfStrokes = [](const FormulaLayout& layout) {
    float length = 0;
    for (const TextStroke& stroke : layout.Strokes()) length += stroke.box.width;
    return length;
  };
  // Without underlines, the fraction's own line is the only stroke.
  const float underlineLength = lengthOfStrokes(layOut({.underlined = true})) - lengthOfStrokes(plain);
  const float fractionWidth = FormulaLayout(R"(\frac{1}{2})", {}, area).Bounds().width;
  EXPECT_NEAR(underlineLength, area.width - fractionWidth - gap.width, 0.1f);
}

TEST(Formula, SupportsTheSameLetteringAsText) {
  auto layOut = [](const Lettering& letters) {
    return FormulaLayout(R"(Half is \frac{1}{2} of \gap{50})", {.letters = letters}, {0, 0, 400, 300});
  };
  const FormulaLayout plain = layOut({});
  const FormulaLayout highlighted = layOut({.highlighted = true});
  EXPECT_EQ(highlighted.Strokes().front().box.width, plain.Bounds().width) << "the whole line is highlighted";
  EXPECT_GT(layOut({.letterCase = Lettering::Case::Upper}).Bounds().width, plain.Bounds().width);
  EXPECT_LT(layOut({.level = Lettering::Level::Raised}).Bounds().width, plain.Bounds().width)
      << "raised letters are smaller";
  EXPECT_EQ(layOut({.letterCase = Lettering::Case::SmallCapitals}).Glyphs().size(), plain.Glyphs().size())
      << "each letter becomes one small capital";
}
