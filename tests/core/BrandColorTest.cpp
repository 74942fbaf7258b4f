#include <gtest/gtest.h>

#include "../support/ScopedProductSettings.h"
#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/objects/fields/FieldValues.h"

using namespace BrandColor;

// The tint says by how many percent the product's colour is lightened.
TEST(BrandColor, TintsTheProductsColour) {
  using enum Constants::Product;
  constexpr int noProduct = 0;
  const Color white = {1, 1, 1, 1};
  struct {
    int tint, product;
    Color expected;
  } cases[] = {
      {-5, MATHS, LightBlue},  // the same as 0
      {100, TABLES, white},
      // The tint is rounded to 20 and 40, because 2.5 and 3.5 are rounded to the nearest even number.
      {25, SPELL, SetSaturation(Orange, 0.8f)},
      {35, SPELL, SetSaturation(Orange, 0.6f)},
      // English has fixed colours for up to 40, 80 and 90 percent. The numbers in their names don't match.
      {40, ENGLISH, KelvraEnglishPurpleTint20},
      {41, ENGLISH, KelvraEnglishPurpleTint40},
      {90, ENGLISH, KelvraEnglishPurpleTint90},
      {95, ENGLISH, KelvraEnglishPurple},
      {50, noProduct, white},
  };
  for (auto& [tint, product, expected] : cases) {
    Color color = GetProductTint(tint, product);
    EXPECT_NEAR(color.r, expected.r, 1e-6) << tint << " of " << product;
    EXPECT_NEAR(color.g, expected.g, 1e-6) << tint << " of " << product;
    EXPECT_NEAR(color.b, expected.b, 1e-6) << tint << " of " << product;
  }
}

TEST(BrandColor, TintsTheColourOfThisBuildByDefault) {
  ScopedProductSettings english("english");
  EXPECT_EQ(GetProductTint(95), KelvraEnglishPurple);
}

TEST(BrandColor, KnowsTheColourNamesUsedInContent) {
  constexpr size_t singleNames = 6;                     // such as "white", or no name at all
  constexpr size_t baseColours = 8, lighterShades = 5;  // "red", "red-0.8" …
  constexpr size_t darkerShades = 5;                    // "dark-red-0.8" …
  EXPECT_EQ(explanationColors.size(), singleNames + baseColours * (1 + lighterShades + darkerShades));
  EXPECT_EQ(explanationColors.at("dark-red-0.1"), SetShade(Red, 0.1f));
  EXPECT_EQ(explanationColors.at("aqua-0.4"), SetSaturation(LightBlue, 0.4f));
  EXPECT_EQ(explanationColors.at(""), Black);
  EXPECT_EQ(numberlineColors[1].first, "blue");  // pages assign the colours in this order
  EXPECT_EQ(highlightColors[0].first, "blue");
}

TEST(BrandColor, ExercisesWithoutAColourAreWhite) {
  EXPECT_EQ(GetExerciseColors("sixtySecondChallenge").primary, Rgb(0xFFFFFF));
}

TEST(BrandColor, OpacityIsRoundedDown) { EXPECT_EQ(SetAlpha(CTABlue, 0.999f).a, 254); }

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
