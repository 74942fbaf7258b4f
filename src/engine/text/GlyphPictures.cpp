#include "engine/text/GlyphPictures.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>

#include "engine/text/Resample.h"

namespace {

constexpr FT_Matrix leaning = {0x10000, 0x3800, 0, 0x10000};  // 12 degrees

GlyphPicture FromCoverage(const FT_Bitmap& bitmap, int left, int top) {
  GlyphPicture picture{left, top, int(bitmap.width), int(bitmap.rows), false, {}};
  picture.pixels.reserve(size_t(picture.width) * picture.height);
  for (int y = 0; y < picture.height; y++) {
    const uint8_t* row = bitmap.buffer + y * bitmap.pitch;
    for (int x = 0; x < picture.width; x++) picture.pixels.emplace_back(row[x], row[x], row[x], row[x]);
  }
  return picture;
}

GlyphPicture DrawPlainGlyph(const GlyphLook& look) {
  FT_Face face = look.font->Face();
  FT_Set_Char_Size(face, 0, FT_F26Dot6(std::lround(look.size * 64)), 72, 72);
  if (FT_Load_Glyph(face, look.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return {};
  if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};
  if (look.font->slanted) FT_Outline_Transform(&face->glyph->outline, &leaning);
  FT_Outline_Translate(&face->glyph->outline, look.quarter * 16, 0);

  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(face->glyph, &glyph)) return {};
  if (look.outline > 0) {
    FT_Stroker stroker = nullptr;
    if (!FT_Stroker_New(face->glyph->library, &stroker)) {
      FT_Stroker_Set(stroker, FT_Fixed(std::lround(look.outline * 64)), FT_STROKER_LINECAP_ROUND,
                     FT_STROKER_LINEJOIN_ROUND, 0);
      FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
      FT_Stroker_Done(stroker);
    }
  }
  GlyphPicture picture;
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
    auto drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
    picture = FromCoverage(drawn->bitmap, drawn->left, drawn->top);
  }
  FT_Done_Glyph(glyph);
  return picture;
}

// Scales the emoji here, because they only come in one size, and look speckled if the graphics card scales them.
GlyphPicture DrawEmoji(const GlyphLook& look) {
  FT_Face face = look.font->Face();
  if (FT_Select_Size(face, 0) || FT_Load_Glyph(face, look.glyph, FT_LOAD_COLOR)) return {};
  const FT_GlyphSlot slot = face->glyph;
  const FT_Bitmap& bitmap = slot->bitmap;
  if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || bitmap.width == 0) return {};

  std::vector<Color32> pixels;
  pixels.reserve(size_t(bitmap.width) * bitmap.rows);
  for (unsigned y = 0; y < bitmap.rows; y++) {
    const uint8_t* p = bitmap.buffer + int(y) * bitmap.pitch;
    for (unsigned x = 0; x < bitmap.width; x++, p += 4) {
      pixels.emplace_back(p[2], p[1], p[0], p[3]);
    }
  }
  float scale = look.size / float(face->size->metrics.y_ppem);
  float left = slot->bitmap_left * scale + look.quarter * 0.25f, top = slot->bitmap_top * scale;
  Resampled small =
      Resample(pixels, int(bitmap.width), int(bitmap.rows), scale, left - std::floor(left), std::ceil(top) - top);
  return {int(std::floor(left)), int(std::ceil(top)), small.width, small.height, true, std::move(small.pixels)};
}

}  // namespace

GlyphPicture DrawGlyph(const GlyphLook& look) {
  if (!(look.size > 0)) return {};
  if (FT_IS_SCALABLE(look.font->Face())) return DrawPlainGlyph(look);
  return look.outline > 0 ? GlyphPicture() : DrawEmoji(look);
}
