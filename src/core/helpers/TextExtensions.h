// Places of letters in a text on the screen, for carets and gaps, and links inside a text.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/text/Text.h"

inline namespace StringExtensions {

// The point beside a character, as a local position for something that stands beside the text. Index -1 is the left
// edge of the first character.
//
// anchorX             from 0, the character's left edge, to 1, its right edge
// anchorY             with 1 the first line is as high as the text's own position, with 0 the last one
// useSpaceCharacter   off: a space lies between the letters around it, clear of both
// useSpaceWidth       a space at the end doesn't count, and the last line is moved left by half a space
Vec2 GetCharacterPosition(Text& text, int index = -1, float anchorX = 0.5f, float anchorY = 0.5f,
                          bool useSpaceCharacter = true, bool useSpaceWidth = false);

// The character after which a caret stands that was tapped there; -1: before the first. The point is on the canvas.
int GetNearestCharacterIndex(Text& text, Vec2 touchPoint);

struct InlineLink {
  std::string term;  // a pattern, found as it stands as well
  std::function<void()> action;
};
// Lays an invisible button over the first occurrence of each term, and gives the text with all of them coloured, which
// the caller sets. Without a colour they are blue.
std::string CreateInlineLinks(Text& text, Living* owner, const std::vector<InlineLink>& links, Vec2 buttonPadding = {},
                              const Color& buttonColor = {0, 0, 0, 0}, bool underline = true);

}  // namespace StringExtensions
