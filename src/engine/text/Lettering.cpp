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

static char32_t WithCase(char32_t letter, Lettering::Case letterCase) {
  // We use U+012B as a non-breaking space. In Unicode, it's the letter ī, and its capital would be visible.
  if (BlankWidthInSpaces(letter)) return letter;
  return char32_t(letterCase == Lettering::Case::Lower ? u_tolower(UChar32(letter)) : u_toupper(UChar32(letter)));
}

// Returns the size of each letter in small capitals, as a fraction of the text size.
static std::vector<float> SmallCapitalSizes(const std::u32string& written, const std::u32string& capitals) {
  constexpr float smallCapital = 0.8f;
  std::vector<float> sizes(written.size(), 1);
  for (size_t i = 0; i < written.size(); i++) {
    const bool wasSmallLetter = capitals[i] != written[i];
    const bool isAccent = i > 0 && (U_MASK(u_charType(UChar32(written[i]))) & U_GC_M_MASK);
    if (wasSmallLetter) sizes[i] = smallCapital;
    else if (isAccent) sizes[i] = sizes[i - 1];
  }
  return sizes;
}

std::vector<float> ApplyCaseAndGetSizes(std::u32string& letters, Lettering::Case letterCase) {
  if (letterCase == Lettering::Case::AsWritten) return {};
  const std::u32string written = letters;
  for (char32_t& letter : letters) letter = WithCase(letter, letterCase);
  if (letterCase != Lettering::Case::SmallCapitals) return {};
  return SmallCapitalSizes(written, letters);
}
