// Finds the places where a line of text may end.
#pragma once

#include <string_view>
#include <vector>

enum class LineBreak : unsigned char { No, Allowed, Forced };

// Returns for each character whether the line may or must end after it.
std::vector<LineBreak> FindLineBreaks(std::u32string_view text);
