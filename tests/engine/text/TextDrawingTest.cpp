#include <gtest/gtest.h>

#include "CanvasPainter.h"
#include "engine/text/TextDrawing.h"

namespace {

constexpr Color textBlack = {0, 0, 0, 1};

PlacedText PlacedOf(const TextLayout& layout) { return {layout.Glyphs(), layout.Strokes()}; }

// The lowest and highest row with something dark in it, or -1 if there's none.
struct InkRows {
  int bottom = -1, top = -1;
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
    if (std::string(font) == "body") EXPECT_LT(darkest, 10);
  }
}

TEST(TextDrawing, MovingTextReusesItsGlyphs) {
  CanvasPainter painter(400, 200);
  TextLayout layout("Well done! \U0001F389", {.size = 40}, {0, 0, 300, 100});
  TextDrawing drawing;
  drawing.usualScale = 1;
  painter.toPixels = Transform::Of({}, 0, {0.01f, 0.01f});
  drawing.Draw(painter, PlacedOf(layout), textBlack);

  painter.inMotion = true;
  painter.toPixels = Transform::Of({}, 0, {0.1f, 0.1f});
  drawing.Draw(painter, PlacedOf(layout), textBlack);
  const int storedBefore = painter.stored;
  for (float scale = 0.1f; scale < 1.2f; scale += 0.05f) {
    painter.toPixels = Transform::Of({scale * 10, 3}, scale, {scale, scale});
    drawing.Draw(painter, PlacedOf(layout), textBlack);
  }
  EXPECT_EQ(painter.stored, storedBefore);
}

TEST(TextDrawing, TransparentTextDrawsNothingAndEmojiKeepTheirColours) {
  CanvasPainter painter(100, 100);
  TextLayout layout("<color=#00000000>H</color>", {.size = 80}, {0, 0, 100, 100});
  TextDrawing().Draw(painter, PlacedOf(layout), textBlack);
  TextDrawing().DrawOutline(painter, PlacedOf(layout), textBlack, textBlack, 4);
  EXPECT_EQ(FindInk(painter, 100, 100).bottom, -1);

  TextLayout heartText("\u2764\uFE0F", {.size = 70}, {0, 0, 100, 100});
  TextDrawing().Draw(painter, PlacedOf(heartText), textBlack);
  Color32 heart = painter.Pixel(45, 50);
  EXPECT_GT(heart.r, 200);
  EXPECT_LT(heart.b, 100);
}
