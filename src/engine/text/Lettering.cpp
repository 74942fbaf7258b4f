#include "engine/text/Lettering.h"

#include <unicode/uchar.h>

#include "engine/objects/fields/FieldValues.h"
#include "engine/text/Shaping.h"

void ParseFieldValue(std::string_view text, Lettering& value) {
  using enum Lettering::Case;
  using enum Lettering::Level;
  value = {};
  for (std::string_view word : SplitAtWhitespace(text)) {
    if (word == "underlined") value.underlined = true;
    else if (word == "struck") value.struck = true;
    else if (word == "highlighted") value.highlighted = true;
    else if (word == "lower") value.letterCase = Lower;
    else if (word == "upper") value.letterCase = Upper;
    else if (word == "smallCapitals") value.letterCase = SmallCapitals;
    else if (word == "raised") value.level = Raised;
    else if (word == "lowered") value.level = Lowered;
    else throw ValueError("'" + std::string(word) + "' is not a lettering, such as \"underlined\" or \"upper\"");
  }
}

std::vector<float> ApplyCaseAndGetSizes(std::u32string& letters, Lettering::Case letterCase) {
  using enum Lettering::Case;
  constexpr float smallCapital = 0.8f;
  if (letterCase == AsWritten) return {};
  std::vector<float> sizes;
  if (letterCase == SmallCapitals) sizes.assign(letters.size(), 1);
  for (size_t i = 0; i < letters.size(); i++) {
    const char32_t written = letters[i];
    // We use U+012B as a non-breaking space. In Unicode, it's the letter ī, and its capital would be visible.
    if (BlankWidthInSpaces(written) >= 0) continue;
    letters[i] = char32_t(letterCase == Lower ? u_tolower(UChar32(written)) : u_toupper(UChar32(written)));
    if (letterCase != SmallCapitals) continue;
    const bool isAccent = i > 0 && (U_MASK(u_charType(UChar32(written))) & U_GC_M_MASK);
    if (letters[i] != written) sizes[i] = smallCapital;
    else if (isAccent) sizes[i] = sizes[i - 1];
  }
  return sizes;
}
