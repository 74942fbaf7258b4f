// Where a line of text may end.
#pragma once

#include <string_view>
#include <vector>

enum class LineBreak : unsigned char { No, Allowed, Forced };

// For each character: what may or must happen behind it.
std::vector<LineBreak> FindLineBreaks(std::u32string_view text);
