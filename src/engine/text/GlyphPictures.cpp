#include "engine/text/GlyphPictures.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <cmath>

#include "engine/drawing/pictures/Resample.h"

namespace {

constexpr FT_Matrix leaning = {0x10000, 0x3800, 0, 0x10000};  // 12 degrees
constexpr int unitsPerPixel = 64;                             // in the font library

GlyphPicture FromCoverage(const FT_Bitmap& bitmap, int left, int top) {
  GlyphPicture picture = {.left = left, .top = top, .width = int(bitmap.width), .height = int(bitmap.rows)};
  picture.pixels.reserve(size_t(picture.width) * picture.height);
  for (int y = 0; y < picture.height; y++) {
    const uint8_t* row = bitmap.buffer + y * bitmap.pitch;
    for (int x = 0; x < picture.width; x++) picture.pixels.emplace_back(row[x], row[x], row[x], row[x]);
  }
  return picture;
}

// Makes the glyph this many pixels thicker on every side. If that fails, leaves it as it is.
void Thicken(FT_Glyph& glyph, float pixels) {
  FT_Stroker stroker = nullptr;
  const FT_Error error = FT_Stroker_New(glyph->library, &stroker);
  if (error) return;
  const auto radius = FT_Fixed(std::lround(pixels * unitsPerPixel));
  FT_Stroker_Set(stroker, radius, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
  FT_Glyph_StrokeBorder(&glyph, stroker, /*inside=*/false, /*destroy=*/true);
  FT_Stroker_Done(stroker);
}

// Loads the glyph's outline into the face, slanted and shifted as needed. Returns false if it doesn't have one.
bool LoadOutline(FT_Face face, const GlyphLook& look) {
  constexpr int dotsPerInch = 72;  // at which a point, the unit of font sizes, is one pixel
  FT_Set_Char_Size(face, 0, FT_F26Dot6(std::lround(look.size * unitsPerPixel)), dotsPerInch, dotsPerInch);
  const FT_Error error = FT_Load_Glyph(face, look.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
  if (error || face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return false;
  if (look.font->slanted) FT_Outline_Transform(&face->glyph->outline, &leaning);
  FT_Outline_Translate(&face->glyph->outline, look.quarterPixelsRight * unitsPerPixel / 4, 0);
  return true;
}

GlyphPicture DrawPlainGlyph(const GlyphLook& look) {
  FT_Face face = look.font->Face();
  const bool isLoaded = LoadOutline(face, look);
  if (!isLoaded) return {};

  FT_Glyph glyph = nullptr;
  const FT_Error copyError = FT_Get_Glyph(face->glyph, &glyph);
  if (copyError) return {};
  if (look.outline > 0) Thicken(glyph, look.outline);
  const FT_Error drawError = FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, /*destroy=*/true);
  GlyphPicture picture;
  if (!drawError) {
    const auto drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
    picture = FromCoverage(drawn->bitmap, drawn->left, drawn->top);
  }
  FT_Done_Glyph(glyph);
  return picture;
}

std::vector<Color32> PixelsOfEmoji(const FT_Bitmap& bitmap) {
  constexpr int bytesPerPixel = 4;
  std::vector<Color32> pixels;
  pixels.reserve(size_t(bitmap.width) * bitmap.rows);
  for (unsigned y = 0; y < bitmap.rows; y++) {
    const uint8_t* bgra = bitmap.buffer + int(y) * bitmap.pitch;
    for (unsigned x = 0; x < bitmap.width; x++) {
      pixels.emplace_back(bgra[2], bgra[1], bgra[0], bgra[3]);
      bgra += bytesPerPixel;
    }
  }
  return pixels;
}

// Scales the emoji here, because they only come in one size, and look speckled if the graphics card scales them.
GlyphPicture DrawEmoji(const GlyphLook& look) {
  FT_Face face = look.font->Face();
  const FT_Error sizeError = FT_Select_Size(face, 0);
  if (sizeError) return {};
  const FT_Error glyphError = FT_Load_Glyph(face, look.glyph, FT_LOAD_COLOR);
  if (glyphError) return {};
  const FT_GlyphSlot slot = face->glyph;
  const FT_Bitmap& bitmap = slot->bitmap;
  if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || bitmap.width == 0) return {};

  const float scale = look.size / float(face->size->metrics.y_ppem);
  const float left = slot->bitmap_left * scale + look.quarterPixelsRight * 0.25f;
  const float top = slot->bitmap_top * scale;
  // The picture begins at a whole pixel, and the emoji is shifted within it.
  const float pictureLeft = std::floor(left);
  const float pictureTop = std::ceil(top);
  const float shiftRight = left - pictureLeft;
  const float shiftDown = pictureTop - top;
  const std::vector<Color32> pixels = PixelsOfEmoji(bitmap);
  Resampled scaled = Resample(pixels, int(bitmap.width), int(bitmap.rows), scale, shiftRight, shiftDown);

  return {.left = int(pictureLeft),
          .top = int(pictureTop),
          .width = scaled.width,
          .height = scaled.height,
          .colored = true,
          .pixels = std::move(scaled.pixels)};
}

}  // namespace

GlyphPicture DrawGlyph(const GlyphLook& look) {
  if (!(look.size > 0)) return {};
  const bool isEmoji = !FT_IS_SCALABLE(look.font->Face());
  if (!isEmoji) return DrawPlainGlyph(look);
  if (look.outline > 0) return {};  // emoji have no outline
  return DrawEmoji(look);
}
