#include <gtest/gtest.h>

#include "../support/ScopedProductSettings.h"
#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/objects/fields/FieldValues.h"

using namespace BrandColor;

TEST(BrandColor, TintsTheProductsColour) {
  using enum Constants::Product;
  constexpr int noProduct = 0;
  struct {
    int tint, product;
    Color expected;
  } cases[] = {
      {-5, MATHS, LightBlue},
      {100, TABLES, {1, 1, 1, 1}},
      {25, SPELL, SetSaturation(Orange, 0.8f)},  // rounds halves to the nearest even number
      {35, SPELL, SetSaturation(Orange, 0.6f)},
      {40, ENGLISH, KelvraEnglishPurpleTint20},
      {41, ENGLISH, KelvraEnglishPurpleTint40},
      {90, ENGLISH, KelvraEnglishPurpleTint90},
      {95, ENGLISH, KelvraEnglishPurple},
      {50, noProduct, {1, 1, 1, 1}},
  };
  for (auto& [tint, product, expected] : cases) {
    Color color = GetProductTint(tint, product);
    EXPECT_NEAR(color.r, expected.r, 1e-6) << tint << " of " << product;
    EXPECT_NEAR(color.g, expected.g, 1e-6) << tint << " of " << product;
    EXPECT_NEAR(color.b, expected.b, 1e-6) << tint << " of " << product;
  }
  ScopedProductSettings english("english");
  EXPECT_EQ(GetProductTint(95), KelvraEnglishPurple);
}

TEST(BrandColor, KnowsTheColourNamesUsedInContent) {
  EXPECT_EQ(explanationColors.size(), 94u);
  EXPECT_EQ(explanationColors.at("dark-red-0.1"), SetShade(Red, 0.1f));
  EXPECT_EQ(explanationColors.at("aqua-0.4"), SetSaturation(LightBlue, 0.4f));
  EXPECT_EQ(explanationColors.at(""), Black);
  EXPECT_EQ(numberlineColors[1].first, "blue");  // pages assign the colours in this order
  EXPECT_EQ(highlightColors[0].first, "blue");
  EXPECT_EQ(GetExerciseColors("sixtySecondChallenge").primary, Rgb(0xFFFFFF));
  EXPECT_EQ(SetAlpha(CTABlue, 0.999f).a, 254);
}

TEST(Palette, LayoutFilesCanNameTheProductsColours) {
  Color color;
  ShadowStyle shadow;
  {
    ScopedProductSettings spelling("spell");
    ParseFieldValue("ink 60%", color);
    ParseFieldValue("card", shadow);
  }
  EXPECT_EQ(color, Color::Hex(0x4C2500, 0.6f));
  EXPECT_EQ(shadow.color, Color::Hex(0x4C2500, 0.18f));
  ParseFieldValue("surface", color);
  EXPECT_EQ(color, Color::Hex(0xFFFFFF));
  EXPECT_THROW(ParseFieldValue("blurple", color), ValueError);
}
