#include "engine/text/LineBreaks.h"

#include <unicode/ubrk.h>
#include <unicode/utf16.h>

#include <memory>
#include <stdexcept>
#include <string>

namespace {

UBreakIterator* LineBreakRules() {
  static std::unique_ptr<UBreakIterator, decltype(&ubrk_close)> rules = [] {
    UErrorCode error = U_ZERO_ERROR;
    UBreakIterator* made = ubrk_open(UBRK_LINE, "", nullptr, 0, &error);
    if (U_FAILURE(error)) throw std::runtime_error("The rules for line breaks are missing");
    return std::unique_ptr<UBreakIterator, decltype(&ubrk_close)>(made, ubrk_close);
  }();
  return rules.get();
}

}  // namespace

std::vector<LineBreak> FindLineBreaks(std::u32string_view text) {
  static std::u16string units;
  static std::vector<size_t> characterOf;  // for each unit
  units.clear();
  characterOf.clear();
  for (size_t i = 0; i < text.size(); i++) {
    char32_t c = text[i];
    if (U_IS_BMP(c)) {
      units.push_back(char16_t(c));
    } else {
      units.push_back(U16_LEAD(c));
      units.push_back(U16_TRAIL(c));
    }
    characterOf.resize(units.size(), i);
  }

  std::vector<LineBreak> breaks(text.size(), LineBreak::No);
  UErrorCode error = U_ZERO_ERROR;
  UBreakIterator* rules = LineBreakRules();
  ubrk_setText(rules, units.data(), int32_t(units.size()), &error);
  if (U_FAILURE(error)) return breaks;
  for (int32_t at = ubrk_next(rules); at != UBRK_DONE; at = ubrk_next(rules)) {
    bool forced = ubrk_getRuleStatus(rules) >= UBRK_LINE_HARD;
    breaks[characterOf[size_t(at) - 1]] = forced ? LineBreak::Forced : LineBreak::Allowed;
  }
  return breaks;
}
