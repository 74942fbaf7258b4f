// Texts by character. A character is a code point; texts are UTF-8.
#pragma once

#include <string>
#include <string_view>

// The text with U+FFFD in place of each byte that is no UTF-8.
std::string ValidUtf8(std::string_view text);
