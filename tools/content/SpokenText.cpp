#include "SpokenText.h"

#include <regex>

#include "NumberWords.h"

namespace {

std::string SpokenFraction(int top, int bottom) {
  static const char* const parts[] = {"",       "",        "half",    "third",  "quarter", "fifth",   "sixth",
                                      "seventh", "eighth", "ninth",   "tenth",  "eleventh", "twelfth"};
  if (bottom == 100) return NumberInWords(top) + (top == 1 ? " hundredth" : " hundredths");
  if (bottom < 2 || bottom >= static_cast<int>(std::size(parts))) return NumberInWords(top) + " over " + NumberInWords(bottom);
  if (top == 1) return std::string("one ") + parts[bottom];
  return NumberInWords(top) + " " + (bottom == 2 ? "halves" : std::string(parts[bottom]) + "s");
}

std::string WithSpokenFractions(std::string text) {
  static const std::regex stacked("([0-9] )?\\{\\{([0-9]+)/([0-9]+)\\}\\}");
  for (std::smatch found; std::regex_search(text, found, stacked);) {
    std::string whole = found[1].matched ? found[1].str() + "and " : "";
    std::string spoken = whole + SpokenFraction(std::stoi(found[2]), std::stoi(found[3]));
    text = found.prefix().str() + spoken + found.suffix().str();
  }
  return text;
}

}  // namespace

std::string SpokenText(const std::string& text) {
  static const std::pair<std::regex, const char*> replacements[] = {
      {std::regex("^#[^ ]+ "), ""},                                    // the picture
      {std::regex("(^|[+−×÷=,] )\\?"), "$1what number"},               // a gap in a sum
      {std::regex("…"), "blank"},                                      // a gap in a sentence
      {std::regex("£1(?![0-9,]|\\.[0-9])"), "1 pound"},
      {std::regex("£([0-9,]+)\\.([0-9]{2})"), "$1 pounds $2"},
      {std::regex("£([0-9,]+)"), "$1 pounds"},
      {std::regex("cm²"), "square centimetres"},
      {std::regex("cm³"), "cubic centimetres"},
      {std::regex("\\b1 cm\\b"), "1 centimetre"},
      {std::regex("\\bcm\\b"), "centimetres"},
      {std::regex("\\bkm\\b"), "kilometres"},
      {std::regex("²"), " squared"},
      {std::regex("³"), " cubed"},
      {std::regex("([0-9]) : ([0-9])"), "$1 to $2"},
      {std::regex("\\((−[0-9]+)\\)"), "$1"},
      {std::regex("\\(([^()]*[+−][^()]*)\\)"), " open bracket $1 close bracket"}};
  std::string spoken = WithSpokenFractions(text);
  for (auto& [written, said] : replacements) spoken = std::regex_replace(spoken, written, said);
  return spoken;
}
