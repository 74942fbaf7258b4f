#include "engine/text/Shaping.h"

#include <hb.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include <algorithm>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>

namespace {

using namespace std::string_view_literals;

struct ShapingKey {
  int font;
  std::u32string word;
};
struct ShapingKeyView {
  int font;
  std::u32string_view word;
  ShapingKeyView(int font, std::u32string_view word) : font(font), word(word) {}
  ShapingKeyView(const ShapingKey& key) : font(key.font), word(key.word) {}
};
struct ShapingHash {
  using is_transparent = void;
  size_t operator()(ShapingKeyView key) const {
    return std::hash<std::u32string_view>()(key.word) * 31 + size_t(key.font);
  }
};
struct ShapingEqual {
  using is_transparent = void;
  bool operator()(ShapingKeyView a, ShapingKeyView b) const { return a.font == b.font && a.word == b.word; }
};
using ShapedWords = std::unordered_map<ShapingKey, ShapedWord, ShapingHash, ShapingEqual>;

constexpr size_t maxShapedWords = 20000;

// The glyphs for characters that the shaper keeps together.
struct ShapingCluster {
  uint32_t first, end;  // glyphs
  uint32_t character, characterEnd;
  bool missing;
};

// Returns true for Arabic and Hebrew words.
bool IsRightToLeft(std::u32string_view text) {
  return std::ranges::all_of(text, [](char32_t c) {
    const UCharDirection direction = u_charDirection(UChar32(c));
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC || direction == U_DIR_NON_SPACING_MARK;
  });
}

// Numbers the letters of a right-to-left word from left to right, as they appear on the screen.
void ReorderVisually(hb_buffer_t* buffer, uint32_t length) {
  unsigned int count = 0;
  hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  uint32_t first = length, end = length;
  for (hb_glyph_info_t& info : std::span(infos, count)) {
    if (info.cluster != first) end = std::exchange(first, info.cluster);
    info.cluster = length - end;
  }
}

hb_buffer_t* ShapeWith(const Font& font, std::u32string_view text) {
  static std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(), hb_buffer_destroy);
  // No ligatures such as "fi", because each character needs its own box.
  static const hb_feature_t features[] = {
      {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
      {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
  };
  static const hb_language_t language = hb_language_from_string("en", -1);
  hb_buffer_clear_contents(buffer.get());
  hb_buffer_add_utf32(buffer.get(), reinterpret_cast<const uint32_t*>(text.data()), int(text.size()), 0,
                      int(text.size()));
  hb_buffer_set_language(buffer.get(), language);
  hb_buffer_guess_segment_properties(buffer.get());
  const bool leftwards = IsRightToLeft(text);
  hb_buffer_set_direction(buffer.get(), leftwards ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_shape(font.Shaper(), buffer.get(), features, std::size(features));
  if (leftwards) ReorderVisually(buffer.get(), uint32_t(text.size()));
  return buffer.get();
}

std::vector<ShapingCluster> Clusters(hb_buffer_t* buffer, size_t length) {
  unsigned int count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  std::vector<ShapingCluster> clusters;
  for (uint32_t i = 0; i < count; i++) {
    if (clusters.empty() || clusters.back().character != infos[i].cluster) {
      if (!clusters.empty()) clusters.back().characterEnd = infos[i].cluster;
      clusters.push_back({i, i, infos[i].cluster, uint32_t(length), false});
    }
    clusters.back().end = i + 1;
    clusters.back().missing |= infos[i].codepoint == 0;
  }
  return clusters;
}

// Returns true for characters that should be colour emoji, even if another font has them, too.
bool WantsEmoji(std::u32string_view text) {
  return std::ranges::any_of(
      text, [](char32_t c) { return c == 0xFE0F || u_hasBinaryProperty(UChar32(c), UCHAR_EMOJI_PRESENTATION); });
}

// Takes quotation marks, dashes and dots in Chinese text from the Chinese font. They're as wide as the characters
// there, and the Latin font only has narrow ones.
void LeaveSignsToChineseFont(std::vector<ShapingCluster>& clusters, std::u32string_view text) {
  auto lacksChinese = [&](const ShapingCluster& cluster) {
    return cluster.missing && uscript_hasScript(UChar32(text[cluster.character]), USCRIPT_HAN);
  };
  if (std::ranges::none_of(clusters, lacksChinese)) return;
  for (ShapingCluster& cluster : clusters) cluster.missing |= U"“”‘’…—·"sv.contains(text[cluster.character]);
}

// Opens a font. Called only when a letter needs it.
using FontSource = const Font* (*)();

// Returns the fallback fonts, in order. The body font is for titles, whose own font lacks some letters, such as
// Cyrillic ones. The emoji font comes last, because it also has digits.
std::vector<FontSource> FallbackFonts(const Font& font, std::u32string_view word) {
  std::vector<FontSource> fonts = {
      [] { return &Fonts::Get("body", true); },
      font.isBold ? [] { return Fonts::Chinese(true); } : [] { return Fonts::Chinese(false); }, Fonts::EastAsian,
      Fonts::Arabic, Fonts::Emoji};
  if (WantsEmoji(word)) std::rotate(fonts.begin(), fonts.end() - 1, fonts.end());
  return fonts;
}

// Returns another font for Greek words, because the body font lacks some letters, and the Asian font would put accents
// over the wrong letter. A single Greek letter, as in a formula, keeps its font.
const Font& FirstFont(const Font& font, std::u32string_view word) {
  auto isGreek = [](char32_t c) { return uscript_hasScript(UChar32(c), USCRIPT_GREEK); };
  const Font* greek = std::ranges::count_if(word, isGreek) > 1 ? Fonts::Arabic() : nullptr;
  return greek ? *greek : font;
}

void AppendCluster(ShapedWord& word, hb_buffer_t* buffer, const ShapingCluster& cluster, const Font& font,
                   uint32_t offset) {
  float unit = hb_face_get_upem(hb_font_get_face(font.Shaper()));
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, nullptr);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
  uint32_t character = offset + cluster.character;
  float x = 0;
  for (uint32_t i = cluster.first; i < cluster.end; i++) {
    word.glyphs.push_back(
        {&font, infos[i].codepoint, character, x + places[i].x_offset / unit, places[i].y_offset / unit});
    x += places[i].x_advance / unit;
  }
  word.characters[character].width = x;
  for (uint32_t i = cluster.character + 1; i < cluster.characterEnd; i++) word.characters[offset + i].joined = true;
}

// Shapes the text with this font, and any characters it lacks with the next font that is installed.
void ShapePart(ShapedWord& word, std::u32string_view text, uint32_t offset, const Font& font,
               std::span<const FontSource> others) {
  const Font* next = nullptr;
  auto hasNext = [&] {
    for (; !next && !others.empty(); others = others.subspan(1)) next = others.front()();
    return next != nullptr;
  };
  hb_buffer_t* buffer = ShapeWith(font, text);
  std::vector<ShapingCluster> clusters = Clusters(buffer, text.size());
  LeaveSignsToChineseFont(clusters, text);
  std::vector<std::pair<uint32_t, uint32_t>> missing;
  for (const ShapingCluster& cluster : clusters) {
    if (!cluster.missing || !hasNext()) {
      AppendCluster(word, buffer, cluster, font, offset);
    } else if (!missing.empty() && missing.back().second == cluster.character) {
      missing.back().second = cluster.characterEnd;
    } else {
      missing.push_back({cluster.character, cluster.characterEnd});
    }
  }
  for (auto [first, end] : missing) {
    ShapePart(word, text.substr(first, end - first), offset + first, *next, others);
  }
}

}  // namespace

const ShapedWord& ShapeWord(const Font& font, std::u32string_view text) {
  static ShapedWords words;
  auto known = words.find(ShapingKeyView(font.id, text));
  if (known != words.end()) return known->second;

  if (words.size() >= maxShapedWords) words.clear();
  ShapedWord& word = words[ShapingKey{font.id, std::u32string(text)}];
  word.characters.resize(text.size());
  if (!text.empty()) ShapePart(word, text, 0, FirstFont(font, text), FallbackFonts(font, text));
  return word;
}
