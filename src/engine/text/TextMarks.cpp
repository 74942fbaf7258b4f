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
    MarkedStyle style{bold > 0, italic > 0, !underlines.empty(), struck > 0};
    if (!underlines.empty()) style.underlineColor = underlines.back();
    if (!colors.empty()) style.color = colors.back();
    if (!sizes.empty()) style.size = sizes.back();
    return style;
  }
};

std::optional<Color> ParseMarkColor(std::string_view value) {
  if ((value.size() != 7 && value.size() != 9) || value[0] != '#') return {};
  uint32_t number = 0;
  const char* end = value.data() + value.size();
  if (std::from_chars(value.data() + 1, end, number, 16).ptr != end) return {};
  return value.size() == 7 ? Color::Hex(number) : Color::Hex(number >> 8, float(number & 255) / 255);
}

std::optional<float> ParseMarkSize(std::string_view value) {
  float size = 0;
  const char* end = value.data() + value.size();
  if (value.empty() || std::from_chars(value.data(), end, size).ptr != end) return {};
  if (!(size < 10000)) return {};
  return std::max(size, 0.f);
}

void CountMark(int& open, bool closing) { open = std::max(0, open + (closing ? -1 : 1)); }

template <class T>
bool StackMark(std::vector<T>& open, bool closing, std::optional<T> value) {
  if (!closing && !value) return false;
  if (!closing) open.push_back(*value);
  else if (!open.empty()) open.pop_back();
  return true;
}

// Opens or closes a mark, given as the text between < and >. Returns false if that isn't a mark.
bool ApplyMark(OpenMarks& open, std::string_view mark) {
  bool closing = mark.starts_with('/');
  if (closing) mark.remove_prefix(1);
  size_t equals = closing ? std::string_view::npos : mark.find('=');
  std::string_view name = mark.substr(0, equals);
  std::string_view value = equals == std::string_view::npos ? "" : mark.substr(equals + 1);

  if (name == "color") return StackMark(open.colors, closing, ParseMarkColor(value));
  if (name == "u color" && ParseMarkColor(value)) return open.underlines.push_back(ParseMarkColor(value)), true;
  if (name == "size") return StackMark(open.sizes, closing, ParseMarkSize(value));
  if (equals != std::string_view::npos) return false;
  if (name == "b") return CountMark(open.bold, closing), true;
  if (name == "i") return CountMark(open.italic, closing), true;
  if (name == "u") return StackMark(open.underlines, closing, std::make_optional(std::optional<Color>()));
  if (name == "s") return CountMark(open.struck, closing), true;
  return false;
}

uint16_t StylePlace(std::vector<MarkedStyle>& styles, const MarkedStyle& style) {
  auto found = std::ranges::find(styles, style);
  if (found == styles.end() && styles.size() < UINT16_MAX) found = styles.insert(found, style);
  return found == styles.end() ? 0 : uint16_t(found - styles.begin());
}

constexpr size_t maxMarkLength = 20;  // "/color", "u color=#11223344", "size=-12.25"

}  // namespace

std::string EscapeMarks(std::string_view text) { return Chars::ReplaceAll(text, "<", "<\u200B"); }

MarkedText ParseMarks(std::string_view text, bool parseMarks) {
  MarkedText result;
  result.styles.emplace_back();
  result.characters.reserve(text.size());
  result.styleOf.reserve(text.size());
  OpenMarks open;
  uint16_t style = 0;
  for (int32_t at = 0, end = int32_t(text.size()); at < end;) {
    if (parseMarks && text[at] == '<') {
      size_t close = text.substr(at, maxMarkLength + 2).find('>');
      if (close != std::string_view::npos && ApplyMark(open, text.substr(at + 1, close - 1))) {
        style = StylePlace(result.styles, open.Style());
        at += int32_t(close) + 1;
        continue;
      }
    }
    UChar32 character = 0;
    U8_NEXT_OR_FFFD(text.data(), at, end, character);
    result.characters.push_back(char32_t(character));
    result.styleOf.push_back(style);
  }
  return result;
}
