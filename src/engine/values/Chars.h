// Texts by character. A character is a code point and texts are UTF-8, so nobody has to count bytes.
// Places outside a text are no fault: there is simply nothing there.
#pragma once

#include <climits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Chars {

int Length(std::string_view text);
std::optional<char32_t> At(std::string_view text, int place);

// Up to `count` characters from a place on.
std::string Part(std::string_view text, int from, int count = INT_MAX);
std::string Insert(std::string_view text, int place, std::string_view part);
std::string Remove(std::string_view text, int from, int count = INT_MAX);

// The place of the first or last occurrence.
std::optional<int> Find(std::string_view text, std::string_view part, int from = 0);
std::optional<int> FindLast(std::string_view text, std::string_view part);

// for (char32_t character : Chars::ToCodes(text)) …
std::u32string ToCodes(std::string_view text);
std::string FromCodes(std::u32string_view codes);
std::string FromCode(char32_t code);

// Between places and bytes, for those who must deal with both.
size_t PlaceToByte(std::string_view text, int place);
int ByteToPlace(std::string_view text, size_t byte);

bool IsBlank(char32_t code);
bool IsBlank(std::string_view text);  // also when it is empty
std::string Trim(std::string_view text);
std::vector<std::string> Split(std::string_view text, std::string_view separator);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string ReplaceAll(std::string_view text, std::string_view part, std::string_view replacement);

}  // namespace Chars

// The text with U+FFFD in place of each byte that is no UTF-8.
std::string ValidUtf8(std::string_view text);
