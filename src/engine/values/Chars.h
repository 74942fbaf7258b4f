// Text functions that count in characters (code points), so callers needn't deal with the bytes of UTF-8.
// Positions outside the text are allowed, but there are no characters there.
#pragma once

#include <climits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Chars {

int Length(std::string_view text);
std::optional<char32_t> At(std::string_view text, int index);

// Returns up to `count` characters, starting at `from`.
std::string Part(std::string_view text, int from, int count = INT_MAX);
std::string Insert(std::string_view text, int index, std::string_view substring);
std::string Remove(std::string_view text, int from, int count = INT_MAX);

// Return the position of the first or last occurrence.
std::optional<int> Find(std::string_view text, std::string_view substring, int from = 0);
std::optional<int> FindLast(std::string_view text, std::string_view substring);

// for (char32_t character : Chars::ToCodePoints(text)) …
std::u32string ToCodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view codes);
std::string FromCodePoint(char32_t code);

// Convert between character positions and byte offsets.
size_t IndexToByteOffset(std::string_view text, int index);
int ByteOffsetToIndex(std::string_view text, size_t byteOffset);

bool IsBlank(char32_t code);
bool IsBlank(std::string_view text);  // true if it is empty, too
std::string Trim(std::string_view text);
std::vector<std::string> Split(std::string_view text, std::string_view separator);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string ReplaceAll(std::string_view text, std::string_view substring, std::string_view replacement);

}  // namespace Chars

// Returns the text with each invalid byte replaced by U+FFFD.
std::string ReplaceInvalidUtf8(std::string_view text);
