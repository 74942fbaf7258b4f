#include "engine/text/TextMarks.h"

#include <unicode/utf8.h>

#include <algorithm>
#include <charconv>

#include "engine/values/Chars.h"

namespace {

// A closing mark ends the last open one of its kind, whatever else is open: <b><i>…</b>…</i> is fine.
struct OpenMarks {
  int bold = 0, italic = 0, struck = 0;
  std::vector<std::optional<Color>> underlines;
  std::vector<Color> colors;
  std::vector<float> sizes;

  MarkedStyle Style() const {
    MarkedStyle style = {
        .bold = bold > 0, .italic = italic > 0, .underlined = !underlines.empty(), .struck = struck > 0};
    if (!underlines.empty()) style.underlineColor = underlines.back();
    if (!colors.empty()) style.color = colors.back();
    if (!sizes.empty()) style.size = sizes.back();
    return style;
  }
};

// Reads "#RRGGBB" or "#RRGGBBAA".
std::optional<Color> ParseMarkColor(std::string_view value) {
  const bool hasAlpha = value.size() == 9;
  if ((value.size() != 7 && !hasAlpha) || value[0] != '#') return {};
  uint32_t number = 0;
  const char* end = value.data() + value.size();
  const auto parsed = std::from_chars(value.data() + 1, end, number, 16);
  if (parsed.ptr != end) return {};
  return hasAlpha ? Color::Hex(number >> 8, float(number & 255) / 255) : Color::Hex(number);
}

std::optional<float> ParseMarkSize(std::string_view value) {
  constexpr float maxSize = 10000;
  if (value.empty()) return {};
  float size = 0;
  const char* end = value.data() + value.size();
  const auto parsed = std::from_chars(value.data(), end, size);
  if (parsed.ptr != end) return {};
  if (!(size < maxSize)) return {};  // also refuses "nan"
  return std::max(size, 0.f);
}

void CountMark(int& open, bool isClosing) { open = std::max(0, open + (isClosing ? -1 : 1)); }

template <class T>
void CloseLastMark(std::vector<T>& open) {
  if (!open.empty()) open.pop_back();
}

// Returns false if an opening mark has no valid value.
template <class T>
bool StackMark(std::vector<T>& open, bool isClosing, std::optional<T> value) {
  if (isClosing) {
    CloseLastMark(open);
    return true;
  }
  if (value) open.push_back(*value);
  return value.has_value();
}

// Opens or closes a mark, given as the text between < and >. Returns false if that isn't a mark.
bool ApplyMark(OpenMarks& open, std::string_view mark) {
  const bool isClosing = mark.starts_with('/');
  if (isClosing) mark.remove_prefix(1);
  const size_t equals = isClosing ? std::string_view::npos : mark.find('=');
  const bool hasValue = equals != std::string_view::npos;
  const std::string_view name = mark.substr(0, equals);
  const std::string_view value = hasValue ? mark.substr(equals + 1) : "";

  if (name == "color") return StackMark(open.colors, isClosing, ParseMarkColor(value));
  if (name == "size") return StackMark(open.sizes, isClosing, ParseMarkSize(value));
  if (name == "u color") {  // as in <u color=#FF0000>
    const std::optional<Color> underlineColor = ParseMarkColor(value);
    if (underlineColor) open.underlines.push_back(underlineColor);
    return underlineColor.has_value();
  }

  if (hasValue) return false;
  if (name == "b") CountMark(open.bold, isClosing);
  else if (name == "i") CountMark(open.italic, isClosing);
  else if (name == "s") CountMark(open.struck, isClosing);
  else if (name == "u" && isClosing) CloseLastMark(open.underlines);
  else if (name == "u") open.underlines.push_back(std::nullopt);  // in the colour of the text
  else return false;
  return true;
}

constexpr size_t maxMarkLength = 20;  // "/color", "u color=#11223344", "size=-12.25"

// If the text begins with a mark, applies it and returns its length. Otherwise, returns 0.
size_t ReadMark(OpenMarks& open, std::string_view text) {
  if (!text.starts_with('<')) return 0;
  const size_t close = text.substr(0, maxMarkLength + 2).find('>');
  if (close == std::string_view::npos) return 0;
  const bool isMark = ApplyMark(open, text.substr(1, close - 1));
  return isMark ? close + 1 : 0;
}

// Returns the index of this style, after adding it if it's new. If there are too many, returns the plain one.
uint16_t GetOrAddStyle(std::vector<MarkedStyle>& styles, const MarkedStyle& style) {
  const auto found = std::ranges::find(styles, style);
  if (found != styles.end()) return uint16_t(found - styles.begin());
  if (styles.size() >= UINT16_MAX) return 0;
  styles.push_back(style);
  return uint16_t(styles.size() - 1);
}

}  // namespace

std::string EscapeMarks(std::string_view text) { return Chars::ReplaceAll(text, "<", "<\u200B"); }

MarkedText ParseMarks(std::string_view text, bool parseMarks) {
  MarkedText result;
  result.styles.emplace_back();
  result.characters.reserve(text.size());
  result.styleOf.reserve(text.size());

  OpenMarks open;
  uint16_t style = 0;
  const int32_t end = int32_t(text.size());
  for (int32_t position = 0; position < end;) {
    size_t markLength = 0;
    if (parseMarks) markLength = ReadMark(open, text.substr(position));
    if (markLength > 0) {
      style = GetOrAddStyle(result.styles, open.Style());
      position += int32_t(markLength);
      continue;
    }

    UChar32 character = 0;
    U8_NEXT_OR_FFFD(text.data(), position, end, character);
    result.characters.push_back(char32_t(character));
    result.styleOf.push_back(style);
  }
  return result;
}
