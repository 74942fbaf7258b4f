#include "engine/values/Chars.h"

#include <algorithm>
#include <cstdint>

namespace {

// Returns the size in bytes of the first character, or 0 if it isn't valid UTF-8.
size_t ValidCharSize(std::string_view text) {
  uint8_t lead = text[0];
  if (lead < 0x80) return 1;
  size_t size = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
  if (lead < 0xC2 || lead > 0xF4 || text.size() < size) return 0;
  for (size_t i = 1; i < size; ++i) {
    if ((uint8_t(text[i]) & 0xC0) != 0x80) return 0;
  }
  uint8_t second = text[1];
  bool tooLong = (lead == 0xE0 && second < 0xA0) || (lead == 0xF0 && second < 0x90);
  bool outside = (lead == 0xED && second >= 0xA0) || (lead == 0xF4 && second >= 0x90);
  return tooLong || outside ? 0 : size;
}

// An invalid byte counts as one character.
size_t CharSize(std::string_view text) { return std::max<size_t>(1, ValidCharSize(text)); }

// Removes the first character from the text and returns it.
char32_t TakeChar(std::string_view& text) {
  size_t size = ValidCharSize(text);
  char32_t code = 0xFFFD;
  if (size == 1) code = text[0];
  if (size > 1) code = uint8_t(text[0]) & (0x7F >> size);
  for (size_t i = 1; i < size; ++i) code = code << 6 | (text[i] & 0x3F);
  text.remove_prefix(std::max<size_t>(1, size));
  return code;
}

struct ByteRange {
  size_t begin, end;
};

ByteRange BytesOfPart(std::string_view text, int from, int count) {
  int64_t end = int64_t(from) + std::max(0, count);
  size_t first = Chars::IndexToByteOffset(text, from);
  int64_t length = std::clamp<int64_t>(end - std::max(0, from), 0, INT_MAX);
  return {first, first + Chars::IndexToByteOffset(text.substr(first), int(length))};
}

}  // namespace

size_t Chars::IndexToByteOffset(std::string_view text, int index) {
  size_t byte = 0;
  while (index-- > 0 && byte < text.size()) byte += CharSize(text.substr(byte));
  return byte;
}

int Chars::ByteOffsetToIndex(std::string_view text, size_t byteOffset) {
  int place = 0;
  for (size_t i = 0; i < std::min(byteOffset, text.size()); ++place) i += CharSize(text.substr(i));
  return place;
}

int Chars::Length(std::string_view text) { return ByteOffsetToIndex(text, text.size()); }

std::optional<char32_t> Chars::At(std::string_view text, int index) {
  if (index < 0) return {};
  text.remove_prefix(IndexToByteOffset(text, index));
  if (text.empty()) return {};
  return TakeChar(text);
}

std::string Chars::Part(std::string_view text, int from, int count) {
  auto [begin, end] = BytesOfPart(text, from, count);
  return std::string(text.substr(begin, end - begin));
}

std::string Chars::Insert(std::string_view text, int index, std::string_view substring) {
  return std::string(text).insert(IndexToByteOffset(text, index), substring);
}

std::string Chars::Remove(std::string_view text, int from, int count) {
  auto [begin, end] = BytesOfPart(text, from, count);
  return std::string(text).erase(begin, end - begin);
}

std::optional<int> Chars::Find(std::string_view text, std::string_view substring, int from) {
  size_t byte = text.find(substring, IndexToByteOffset(text, from));
  if (byte == text.npos) return {};
  return ByteOffsetToIndex(text, byte);
}

std::optional<int> Chars::FindLast(std::string_view text, std::string_view substring) {
  size_t byte = text.rfind(substring);
  if (byte == text.npos) return {};
  return ByteOffsetToIndex(text, byte);
}

std::u32string Chars::ToCodePoints(std::string_view text) {
  std::u32string codes;
  codes.reserve(text.size());
  while (!text.empty()) codes += TakeChar(text);
  return codes;
}

std::string Chars::FromCodePoints(std::u32string_view codes) {
  std::string text;
  for (char32_t code : codes) text += FromCodePoint(code);
  return text;
}

std::string Chars::FromCodePoint(char32_t code) {
  auto tail = [&](int shift) { return char(0x80 | ((code >> shift) & 0x3F)); };
  if (code < 0x80) return {char(code)};
  if (code < 0x800) return {char(0xC0 | code >> 6), tail(0)};
  if (code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return "\uFFFD";
  if (code < 0x10000) return {char(0xE0 | code >> 12), tail(6), tail(0)};
  return {char(0xF0 | code >> 18), tail(12), tail(6), tail(0)};
}

bool Chars::IsBlank(char32_t code) {
  return (code >= 9 && code <= 13) || code == ' ' || code == 0x85 || code == 0xA0 || code == 0x1680 ||
         (code >= 0x2000 && code <= 0x200A) || code == 0x2028 || code == 0x2029 || code == 0x202F || code == 0x205F ||
         code == 0x3000;
}

bool Chars::IsBlank(std::string_view text) {
  while (!text.empty()) {
    if (!IsBlank(TakeChar(text))) return false;
  }
  return true;
}

std::string Chars::Trim(std::string_view text) {
  size_t begin = text.size(), end = 0;
  for (size_t i = 0; i < text.size();) {
    std::string_view rest = text.substr(i);
    bool blank = IsBlank(TakeChar(rest));
    size_t next = text.size() - rest.size();
    if (!blank) {
      begin = std::min(begin, i);
      end = next;
    }
    i = next;
  }
  return std::string(text.substr(begin, end > begin ? end - begin : 0));
}

std::vector<std::string> Chars::Split(std::string_view text, std::string_view separator) {
  std::vector<std::string> parts;
  size_t end;
  while (!separator.empty() && (end = text.find(separator)) != text.npos) {
    parts.emplace_back(text.substr(0, end));
    text.remove_prefix(end + separator.size());
  }
  parts.emplace_back(text);
  return parts;
}

std::string Chars::Join(const std::vector<std::string>& parts, std::string_view separator) {
  std::string text;
  for (size_t i = 0; i < parts.size(); ++i) {
    if (i) text += separator;
    text += parts[i];
  }
  return text;
}

std::string Chars::ReplaceAll(std::string_view text, std::string_view substring, std::string_view replacement) {
  return Join(Split(text, substring), replacement);
}

std::string ReplaceInvalidUtf8(std::string_view text) {
  std::string valid;
  valid.reserve(text.size());
  while (!text.empty()) {
    size_t size = ValidCharSize(text);
    valid += size ? text.substr(0, size) : "\uFFFD";
    text.remove_prefix(size ? size : 1);
  }
  return valid;
}
