#include "engine/text/Shaping.h"

#include <hb.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include <algorithm>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>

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
  uint32_t first, end = 0;  // glyphs
  uint32_t character, characterEnd;
  bool needsOtherFont = false;  // the font lacks one of them, or another font suits them better
};

// Returns true for Arabic and Hebrew words.
bool IsRightToLeft(std::u32string_view text) {
  return std::ranges::all_of(text, [](char32_t c) {
    const UCharDirection direction = u_charDirection(UChar32(c));
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC || direction == U_DIR_NON_SPACING_MARK;
  });
}

// Numbers the letters of a right-to-left word from left to right, as they appear on the screen. For three letters, the
// clusters 2, 1, 0 become 0, 1, 2. From then on, a cluster isn't a position in the text. This is no problem as long as
// a font has either all letters of such a word or none, because then the word is never divided between fonts.
void ReorderVisually(hb_buffer_t* buffer, uint32_t length) {
  unsigned int count = 0;
  hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  // The glyphs are already in this order, so the word's last letters come first.
  uint32_t clusterEnd = length;
  for (unsigned int i = 0; i < count;) {
    const uint32_t clusterStart = infos[i].cluster;  // the cluster's letters go from here up to `clusterEnd`
    for (; i < count && infos[i].cluster == clusterStart; i++) infos[i].cluster = length - clusterEnd;
    clusterEnd = clusterStart;
  }
}

// The result is only valid until the next call.
hb_buffer_t* ShapeWith(const Font& font, std::u32string_view text) {
  static std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(), hb_buffer_destroy);
  // No ligatures such as "fi", because each character needs its own box.
  static const hb_feature_t features[] = {
      {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
      {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
  };
  // Without a language, the shaper would choose the letter forms of the device's language.
  static const hb_language_t language = hb_language_from_string("en", -1);
  const int length = int(text.size());
  hb_buffer_clear_contents(buffer.get());
  hb_buffer_add_utf32(buffer.get(), reinterpret_cast<const uint32_t*>(text.data()), length, 0, length);
  hb_buffer_set_language(buffer.get(), language);
  hb_buffer_guess_segment_properties(buffer.get());

  const bool isRightToLeft = IsRightToLeft(text);
  hb_buffer_set_direction(buffer.get(), isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_shape(font.Shaper(), buffer.get(), features, std::size(features));
  if (isRightToLeft) ReorderVisually(buffer.get(), uint32_t(text.size()));
  return buffer.get();
}

std::vector<ShapingCluster> Clusters(hb_buffer_t* buffer, size_t length) {
  unsigned int count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  std::vector<ShapingCluster> clusters;
  for (uint32_t i = 0; i < count; i++) {
    const uint32_t character = infos[i].cluster;
    const bool beginsCluster = clusters.empty() || clusters.back().character != character;
    if (beginsCluster) {
      if (!clusters.empty()) clusters.back().characterEnd = character;
      clusters.push_back({.first = i, .character = character, .characterEnd = uint32_t(length)});
    }
    clusters.back().end = i + 1;
    clusters.back().needsOtherFont |= infos[i].codepoint == 0;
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
    return cluster.needsOtherFont && uscript_hasScript(UChar32(text[cluster.character]), USCRIPT_HAN);
  };
  if (std::ranges::none_of(clusters, lacksChinese)) return;
  for (ShapingCluster& cluster : clusters) cluster.needsOtherFont |= U"“”‘’…—·"sv.contains(text[cluster.character]);
}

// Opens a font. Called only when a letter needs it.
using FontSource = const Font* (*)();

// Returns the fallback fonts, in order. The body font is for titles, whose own font lacks some letters, such as
// Cyrillic ones. The emoji font comes last unless the word has emoji, because that font also has digits.
std::vector<FontSource> FallbackFonts(const Font& font, std::u32string_view word) {
  const FontSource body = [] { return &Fonts::Get("body", /*bold=*/true); };
  FontSource chinese = [] { return Fonts::Chinese(/*bold=*/false); };
  if (font.isBold) chinese = [] { return Fonts::Chinese(/*bold=*/true); };
  if (WantsEmoji(word)) return {Fonts::Emoji, body, chinese, Fonts::EastAsian, Fonts::Arabic};
  return {body, chinese, Fonts::EastAsian, Fonts::Arabic, Fonts::Emoji};
}

// Removes fonts from the list until one of them is installed, and returns that one. Returns null if none is.
const Font* TakeNextFont(std::span<const FontSource>& fonts) {
  while (!fonts.empty()) {
    const Font* font = fonts.front()();
    fonts = fonts.subspan(1);
    if (font) return font;
  }
  return nullptr;
}

// Returns the Arabic font for Greek words, because it also has all Greek letters. The body font lacks some, and the
// Asian font would put accents over the wrong letter. A single Greek letter, as in a formula, keeps its font.
const Font& FirstFont(const Font& font, std::u32string_view word) {
  auto isGreek = [](char32_t c) { return uscript_hasScript(UChar32(c), USCRIPT_GREEK); };
  const bool isGreekWord = std::ranges::count_if(word, isGreek) > 1;
  const Font* fontWithGreek = isGreekWord ? Fonts::Arabic() : nullptr;
  return fontWithGreek ? *fontWithGreek : font;
}

// `offset` is the position of the buffer's text in the word.
void AppendCluster(ShapedWord& word, hb_buffer_t* buffer, const ShapingCluster& cluster, const Font& font,
                   uint32_t offset) {
  const float unit = hb_face_get_upem(hb_font_get_face(font.Shaper()));
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, nullptr);
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
  const uint32_t character = offset + cluster.character;
  float x = 0;
  for (uint32_t i = cluster.first; i < cluster.end; i++) {
    const float glyphX = x + positions[i].x_offset / unit;
    const float glyphY = positions[i].y_offset / unit;
    word.glyphs.push_back({&font, infos[i].codepoint, character, glyphX, glyphY});
    x += positions[i].x_advance / unit;
  }
  word.characters[character].width = x;
  for (uint32_t i = cluster.character + 1; i < cluster.characterEnd; i++) word.characters[offset + i].joined = true;
}

struct CharacterRange {
  uint32_t first, end;
};

// Returns the characters that need another font. Neighbouring ones are shaped together.
std::vector<CharacterRange> CharactersForOtherFont(const std::vector<ShapingCluster>& clusters) {
  std::vector<CharacterRange> ranges;
  for (const ShapingCluster& cluster : clusters) {
    if (!cluster.needsOtherFont) continue;
    const bool continuesLast = !ranges.empty() && ranges.back().end == cluster.character;
    if (continuesLast) ranges.back().end = cluster.characterEnd;
    else ranges.push_back({cluster.character, cluster.characterEnd});
  }
  return ranges;
}

// Shapes the text with this font, and then calls itself for any characters it lacks, with the next font that is
// installed. `offset` is the position of the text in the word.
void ShapePart(ShapedWord& word, std::u32string_view text, uint32_t offset, const Font& font,
               std::span<const FontSource> fallbacks) {
  hb_buffer_t* buffer = ShapeWith(font, text);
  std::vector<ShapingCluster> clusters = Clusters(buffer, text.size());
  LeaveSignsToChineseFont(clusters, text);
  const std::vector<CharacterRange> leftOver = CharactersForOtherFont(clusters);
  const Font* nextFont = nullptr;
  if (!leftOver.empty()) nextFont = TakeNextFont(fallbacks);

  for (const ShapingCluster& cluster : clusters) {
    const bool isLeftToNextFont = cluster.needsOtherFont && nextFont;
    if (!isLeftToNextFont) AppendCluster(word, buffer, cluster, font, offset);
  }
  if (!nextFont) return;
  // Only shape the rest now, because that overwrites the buffer.
  for (auto [first, end] : leftOver) {
    ShapePart(word, text.substr(first, end - first), offset + first, *nextFont, fallbacks);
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
