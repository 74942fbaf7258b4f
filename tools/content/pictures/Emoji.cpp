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
    const int left = (side - int(bitmap.width)) / 2;
    const int top = (side - int(bitmap.rows)) / 2;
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

// Returns the colour at a point between the bitmap's pixels.
Color32 ColourAt(const EmojiBitmap& bitmap, float x, float y) {
  const int left = int(std::floor(x));
  const int top = int(std::floor(y));
  const auto columnWeights = CurveWeights(x - float(left));
  const auto rowWeights = CurveWeights(y - float(top));
  EmojiPixel sum{};
  for (int row = 0; row < 4; row++) {
    for (int column = 0; column < 4; column++) {
      const EmojiPixel& pixel = bitmap.At(left + column - 1, top + row - 1);
      for (int channel = 0; channel < 4; channel++)
        sum[channel] += pixel[channel] * columnWeights[column] * rowWeights[row];
    }
  }

  const float opacity = std::clamp(sum[3], 0.f, 255.f);
  const auto colour = [&](int channel) {
    if (opacity < 1) return uint8_t(0);
    return uint8_t(std::clamp(sum[channel] * 255 / opacity, 0.f, 255.f));  // no longer premultiplied
  };
  return {colour(0), colour(1), colour(2), uint8_t(opacity)};
}

}  // namespace

struct EmojiFont::Opened {
  FT_Library library = nullptr;
  FT_Face face = nullptr;
  hb_font_t* shaper = nullptr;

  Opened() {
    const bool isOpen = FT_Init_FreeType(&library) == FT_Err_Ok &&
                        FT_New_Face(library, emojiFile, 0, &face) == FT_Err_Ok && FT_Select_Size(face, 0) == FT_Err_Ok;
    if (!isOpen) throw std::runtime_error(std::string("cannot open ") + emojiFile);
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

  // Returns 0 if the font has no single picture for the text. Several characters can make one emoji, such as a flag.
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
  const unsigned glyph = font->GlyphOf(emoji);
  const bool isLoaded = glyph != 0 && FT_Load_Glyph(font->face, glyph, FT_LOAD_COLOR) == FT_Err_Ok;
  if (!isLoaded || font->face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
    throw std::runtime_error("the emoji font has no single picture for " + emoji);

  const EmojiBitmap bitmap(font->face->glyph->bitmap);
  const float step = float(bitmap.side) / float(size);
  const auto inBitmap = [&](int position) { return (float(position) + 0.5f) * step - 0.5f; };
  std::vector<Color32> pixels;
  for (int y = 0; y < size; y++)
    for (int x = 0; x < size; x++) pixels.push_back(ColourAt(bitmap, inBitmap(x), inBitmap(y)));
  return pixels;
}
