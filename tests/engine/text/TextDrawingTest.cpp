#include <gtest/gtest.h>

#include "CanvasPainter.h"
#include "engine/text/TextDrawing.h"

namespace {

constexpr Color textBlack = {0, 0, 0, 1};

PlacedText PlacedOf(const TextLayout& layout) { return {layout.Glyphs(), layout.Strokes()}; }

// The lowest and highest row with something dark in it, or -1 if there's none.
struct InkRows {
  int bottom = -1, top = -1;
  bool IsBlank() const { return bottom < 0; }
};
InkRows FindInk(const CanvasPainter& painter, int width, int height) {
  InkRows ink;
  for (int y = 0; y < height; y++) {
    for (int x = 0; x < width; x++) {
      if (painter.Pixel(x, y).r > 100) continue;
      if (ink.bottom < 0) ink.bottom = y;
      ink.top = y;
    }
  }
  return ink;
}

}  // namespace

TEST(TextDrawing, CapitalsAreCentredAndAlignedToPixels) {
  for (const char* font : {"body", "title"}) {
    CanvasPainter painter(200, 200);
    // With this scale and offset, a letter that isn't aligned would end in the middle of a pixel.
    painter.toPixels = {0.66f, 0, 0, 0.66f, 0.3f, 0.4f};
    TextLayout layout("H", {.font = font, .size = 150, .align = TextAlign::Centre}, {0, 0, 300, 300});
    TextDrawing().Draw(painter, PlacedOf(layout), textBlack);
    const InkRows ink = FindInk(painter, 200, 200);
    constexpr int centreOfRectangle = 99;  // in pixels
    EXPECT_NEAR(ink.bottom + ink.top, 2 * centreOfRectangle, 2) << font << " isn't centred";

    // The row below the letters must be blank, and their lowest row fully drawn.
    int darkest = 255;
    for (int x = 0; x < 200; x++) {
      EXPECT_EQ(painter.Pixel(x, ink.bottom - 1).r, 255) << font;
      darkest = std::min<int>(darkest, painter.Pixel(x, ink.bottom).r);
    }
    const bool hasFlatFeet = std::string(font) == "body";  // the title font's letters are rounded
    if (hasFlatFeet) EXPECT_LT(darkest, 10);
  }
}

TEST(TextDrawing, GrowingTextReusesTheGlyphsOfItsUsualSize) {
  CanvasPainter painter(400, 200);
  TextLayout layout("Well done! \U0001F389", {.size = 40}, {0, 0, 300, 100});
  TextDrawing drawing;
  drawing.usualScale = 1;
  auto drawAt = [&](const Transform& toPixels) {
    painter.toPixels = toPixels;
    drawing.Draw(painter, PlacedOf(layout), textBlack);
  };
  drawAt(Transform::Of({}, 0, {0.01f, 0.01f}));  // text that pops up is tiny at first

  painter.inMotion = true;
  drawAt(Transform::Of({}, 0, {0.1f, 0.1f}));  // as soon as it grows, it needs glyphs of its usual size
  const int glyphsOfUsualSize = painter.stored;
  for (float scale = 0.1f; scale < 1.2f; scale += 0.05f) drawAt(Transform::Of({scale * 10, 3}, scale, {scale, scale}));
  EXPECT_EQ(painter.stored, glyphsOfUsualSize) << "it has drawn new glyphs on the way";
}

TEST(TextDrawing, TransparentTextDrawsNothing) {
  CanvasPainter painter(100, 100);
  TextLayout layout("<color=#00000000>H</color>", {.size = 80}, {0, 0, 100, 100});
  TextDrawing().Draw(painter, PlacedOf(layout), textBlack);
  TextDrawing().DrawOutline(painter, PlacedOf(layout), textBlack, textBlack, 4);
  EXPECT_TRUE(FindInk(painter, 100, 100).IsBlank());
}

TEST(TextDrawing, EmojiKeepTheirColours) {
  CanvasPainter painter(100, 100);
  TextLayout redHeart("\u2764\uFE0F", {.size = 70}, {0, 0, 100, 100});
  TextDrawing().Draw(painter, PlacedOf(redHeart), textBlack);
  const Color32 middle = painter.Pixel(45, 50);
  EXPECT_GT(middle.r, 200);
  EXPECT_LT(middle.b, 100);
}
