// Finds the positions of characters on the screen, for carets and gaps, and adds links to text.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/text/Text.h"

inline namespace StringExtensions {

// Returns the position of a character, relative to the text's parent. Index -1 is the left edge of the first character.
//
// anchorX             0 for the character's left edge, 1 for its right edge
// anchorY             1 if the text's own position is at its first line, 0 if it is at its last line
// useSpaceCharacter   if false, the position of a space is a little further from the letters next to it
// useSpaceWidth       if true, ignores a space at the end, and moves the last line left by half a space
Vec2 GetCharacterPosition(Text& text, int index = -1, float anchorX = 0.5f, float anchorY = 0.5f,
                          bool useSpaceCharacter = true, bool useSpaceWidth = false);

// Returns the index of the character before the caret position that is nearest to a touch, or -1 if there is none.
// `touchPoint` is in canvas units.
int GetNearestCharacterIndex(Text& text, Vec2 touchPoint);

struct InlineLink {
  // The button is placed by using `term` as a regular expression, but the colour is applied to its literal text.
  std::string term;
  std::function<void()> action;
};
// Puts an invisible button over the first occurrence of each term. Returns the text with all occurrences coloured,
// which the caller must set. The default colour is blue.
std::string CreateInlineLinks(Text& text, EngineObject* owner, const std::vector<InlineLink>& links,
                              Vec2 buttonPadding = {}, const Color& linkColor = {0, 0, 0, 0}, bool underline = true);

}  // namespace StringExtensions
