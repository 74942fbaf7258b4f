#include "engine/values/Chars.h"

#include <algorithm>
#include <cstdint>

namespace {

// In UTF-8, the first byte of a longer character says how many bytes there are. All others begin with the bits 10.
bool IsContinuationByte(uint8_t byte) { return (byte & 0xC0) == 0x80; }

// Returns the size in bytes of the first character, or 0 if it isn't valid UTF-8.
size_t ValidCharSize(std::string_view text) {
  const uint8_t lead = text[0];
  if (lead < 0x80) return 1;

  size_t size = 2;
  if (lead >= 0xE0) size = 3;
  if (lead >= 0xF0) size = 4;
  const bool canBeginCharacter = lead >= 0xC2 && lead <= 0xF4;
  if (!canBeginCharacter || text.size() < size) return 0;
  for (size_t i = 1; i < size; ++i) {
    if (!IsContinuationByte(text[i])) return 0;
  }

  const uint8_t second = text[1];
  const bool couldBeShorter = (lead == 0xE0 && second < 0xA0) || (lead == 0xF0 && second < 0x90);
  const bool isSurrogate = lead == 0xED && second >= 0xA0;
  const bool isBeyondUnicode = lead == 0xF4 && second >= 0x90;
  return couldBeShorter || isSurrogate || isBeyondUnicode ? 0 : size;
}

// An invalid byte counts as one character.
size_t CharSize(std::string_view text) { return std::max<size_t>(1, ValidCharSize(text)); }

// Removes the first character from the text and returns it.
char32_t TakeChar(std::string_view& text) {
  const size_t size = ValidCharSize(text);
  const uint8_t lead = text[0];
  if (size <= 1) {
    text.remove_prefix(1);
    return size == 1 ? lead : U'\uFFFD';
  }

  char32_t code = lead & (0x7F >> size);  // the first bits only say how many bytes there are
  for (size_t i = 1; i < size; ++i) code = code << 6 | (text[i] & 0x3F);
  text.remove_prefix(size);
  return code;
}

struct ByteRange {
  size_t begin, end;
};

// If `from` is negative, the missing characters before the text still count towards `count`: two characters from -1 on
// are just the first character.
ByteRange BytesOfPart(std::string_view text, int from, int count) {
  const int64_t endIndex = int64_t(from) + std::max(0, count);
  const int64_t length = std::clamp<int64_t>(endIndex - std::max(0, from), 0, INT_MAX);
  const size_t begin = Chars::IndexToByteOffset(text, from);
  const size_t size = Chars::IndexToByteOffset(text.substr(begin), int(length));
  return {begin, begin + size};
}

}  // namespace

size_t Chars::IndexToByteOffset(std::string_view text, int index) {
  size_t byteOffset = 0;
  for (int i = 0; i < index && byteOffset < text.size(); ++i) byteOffset += CharSize(text.substr(byteOffset));
  return byteOffset;
}

int Chars::ByteOffsetToIndex(std::string_view text, size_t byteOffset) {
  const size_t end = std::min(byteOffset, text.size());
  int index = 0;
  for (size_t i = 0; i < end; ++index) i += CharSize(text.substr(i));
  return index;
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
  const size_t byteOffset = text.find(substring, IndexToByteOffset(text, from));
  if (byteOffset == text.npos) return {};
  return ByteOffsetToIndex(text, byteOffset);
}

std::optional<int> Chars::FindLast(std::string_view text, std::string_view substring) {
  const size_t byteOffset = text.rfind(substring);
  if (byteOffset == text.npos) return {};
  return ByteOffsetToIndex(text, byteOffset);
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

// In UTF-8, the first byte says how many bytes there are, and each of the others has six bits of the code.
std::string Chars::FromCodePoint(char32_t code) {
  auto tail = [&](int shift) { return char(0x80 | ((code >> shift) & 0x3F)); };
  if (code < 0x80) return {char(code)};
  if (code < 0x800) return {char(0xC0 | code >> 6), tail(0)};
  if (code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return "\uFFFD";
  if (code < 0x10000) return {char(0xE0 | code >> 12), tail(6), tail(0)};
  return {char(0xF0 | code >> 18), tail(12), tail(6), tail(0)};
}

// These are all the characters that Unicode calls white space.
bool Chars::IsBlank(char32_t code) {
  return (code >= 9 && code <= 13) || code == ' ' || code == 0x85 || code == 0xA0 || code == 0x1680 ||
         (code >= 0x2000 && code <= 0x200A) || code == 0x2028 || code == 0x2029 || code == 0x202F || code == 0x205F ||
         code == 0x3000;
}

bool Chars::IsBlank(std::string_view text) {
  while (!text.empty()) {
    const char32_t code = TakeChar(text);
    if (!IsBlank(code)) return false;
  }
  return true;
}

std::string Chars::Trim(std::string_view text) {
  while (!text.empty()) {
    std::string_view rest = text;
    const char32_t first = TakeChar(rest);
    if (!IsBlank(first)) break;
    text = rest;
  }

  size_t end = 0;  // of the last character that isn't blank
  for (std::string_view rest = text; !rest.empty();) {
    const char32_t code = TakeChar(rest);
    if (!IsBlank(code)) end = text.size() - rest.size();
  }
  return std::string(text.substr(0, end));
}

std::vector<std::string> Chars::Split(std::string_view text, std::string_view separator) {
  if (separator.empty()) return {std::string(text)};

  std::vector<std::string> parts;
  for (size_t end = text.find(separator); end != text.npos; end = text.find(separator)) {
    parts.emplace_back(text.substr(0, end));
    text.remove_prefix(end + separator.size());
  }
  parts.emplace_back(text);
  return parts;
}

std::string Chars::Join(const std::vector<std::string>& parts, std::string_view separator) {
  std::string text;
  for (size_t i = 0; i < parts.size(); ++i) {
    if (i > 0) text += separator;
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
