#include "Emoji.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

namespace {

constexpr const char* emojiFile = "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf";

using EmojiPixel = std::array<float, 4>;  // red, green, blue, opacity; premultiplied

// The font's bitmap, centred in a transparent square.
struct EmojiBitmap {
  int side;
  std::vector<EmojiPixel> pixels;

  explicit EmojiBitmap(const FT_Bitmap& bitmap)
      : side(int(std::max(bitmap.width, bitmap.rows))), pixels(size_t(side) * side) {
    int left = (side - int(bitmap.width)) / 2, top = (side - int(bitmap.rows)) / 2;
    for (int y = 0; y < int(bitmap.rows); y++) {
      for (int x = 0; x < int(bitmap.width); x++) {
        const unsigned char* from = bitmap.buffer + y * bitmap.pitch + x * 4;  // blue first
        pixels[size_t(y + top) * side + x + left] = {float(from[2]), float(from[1]), float(from[0]), float(from[3])};
      }
    }
  }
  const EmojiPixel& At(int x, int y) const {
    return pixels[size_t(std::clamp(y, 0, side - 1)) * side + std::clamp(x, 0, side - 1)];
  }
};

// Returns the weights of four neighbouring pixels, for a smooth curve through them.
std::array<float, 4> CurveWeights(float t) {
  return {((2 - t) * t - 1) * t / 2, ((3 * t - 5) * t * t + 2) / 2, ((4 - 3 * t) * t + 1) * t / 2, (t - 1) * t * t / 2};
}

Color32 Enlarged(const EmojiBitmap& bitmap, float x, float y) {
  int left = int(std::floor(x)), top = int(std::floor(y));
  auto across = CurveWeights(x - float(left)), down = CurveWeights(y - float(top));
  EmojiPixel sum{};
  for (int j = 0; j < 4; j++)
    for (int i = 0; i < 4; i++)
      for (int part = 0; part < 4; part++)
        sum[part] += bitmap.At(left + i - 1, top + j - 1)[part] * across[i] * down[j];
  float opacity = std::clamp(sum[3], 0.f, 255.f);
  auto colour = [&](int part) { return uint8_t(opacity < 1 ? 0 : std::clamp(sum[part] * 255 / opacity, 0.f, 255.f)); };
  return {colour(0), colour(1), colour(2), uint8_t(opacity)};
}

}  // namespace

struct EmojiFont::Opened {
  FT_Library library = nullptr;
  FT_Face face = nullptr;
  hb_font_t* shaper = nullptr;

  Opened() {
    if (FT_Init_FreeType(&library) || FT_New_Face(library, emojiFile, 0, &face) || FT_Select_Size(face, 0))
      throw std::runtime_error(std::string("cannot open ") + emojiFile);
    hb_blob_t* file = hb_blob_create_from_file(emojiFile);
    hb_face_t* shapes = hb_face_create(file, 0);
    shaper = hb_font_create(shapes);
    hb_face_destroy(shapes);
    hb_blob_destroy(file);
  }
  ~Opened() {
    hb_font_destroy(shaper);
    FT_Done_FreeType(library);
  }

  // Several characters can make one emoji, such as a flag.
  unsigned GlyphOf(const std::string& emoji) const {
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, emoji.data(), int(emoji.size()), 0, int(emoji.size()));
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
    hb_shape(shaper, buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    unsigned glyph = count == 1 ? glyphs[0].codepoint : 0;
    hb_buffer_destroy(buffer);
    return glyph;
  }
};

EmojiFont::EmojiFont() : font(std::make_shared<Opened>()) {}

std::vector<Color32> EmojiFont::Draw(const std::string& emoji, int size) const {
  unsigned glyph = font->GlyphOf(emoji);
  if (!glyph || FT_Load_Glyph(font->face, glyph, FT_LOAD_COLOR) ||
      font->face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
    throw std::runtime_error("the emoji font has no single picture for " + emoji);
  EmojiBitmap bitmap(font->face->glyph->bitmap);
  std::vector<Color32> rows;
  float step = float(bitmap.side) / float(size);
  for (int y = 0; y < size; y++)
    for (int x = 0; x < size; x++)
      rows.push_back(Enlarged(bitmap, (float(x) + 0.5f) * step - 0.5f, (float(y) + 0.5f) * step - 0.5f));
  return rows;
}
