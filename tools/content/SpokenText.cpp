#include "SpokenText.h"

#include <fmt/format.h>

#include "NumberWords.h"
#include "engine/values/Pattern.h"

namespace {

using Found = Pattern::Match;

std::string FractionInWords(int top, int bottom) {
  static const char* const parts[] = {"",        "",       "half",  "third", "quarter",  "fifth",  "sixth",
                                      "seventh", "eighth", "ninth", "tenth", "eleventh", "twelfth"};
  if (bottom == 100) return fmt::format("{} hundredth{}", top, top == 1 ? "" : "s");
  if (bottom < 2 || bottom > 12) return fmt::format("{} over {}", top, bottom);
  if (top == 1) return fmt::format("1 {}", parts[bottom]);
  return fmt::format("{} {}", top, bottom == 2 ? "halves" : std::string(parts[bottom]) + "s");
}

std::string NumberAsSpoken(const Found& found) {
  std::string whole = found[1], spoken;
  std::erase(whole, ',');
  if (whole.size() > 6) return found.text;  // a long one is read well as it stands
  spoken = NumberInWords(std::stoll(whole));
  if (!found[2].empty()) spoken += " point";
  for (char digit : found[2]) spoken += " " + NumberInWords(digit - '0');
  return spoken;
}

// In this order: what stands further up would be torn apart by what follows.
std::string WithoutSigns(std::string text) {
  static const std::pair<Pattern, const char*> signs[] = {
      {Pattern(R"(£(\d+)\.(\d\d))"), "$1 pounds $2"},
      {Pattern(R"(£([\d,]*\d))"), "$1 pounds"},
      {Pattern(R"((\d)p\b)"), "$1 pence"},
      {Pattern(R"(\b(\d{1,2}):00\b)"), "$1 o'clock"},
      {Pattern(R"(\b(\d{1,2}):0(\d)\b)"), "$1 oh $2"},
      {Pattern(R"(\b(\d{1,2}):(\d\d)\b)"), "$1 $2"},
      {Pattern(R"((\d) : (?=\d))"), "$1 to "},
      {Pattern(R"(\b(c?m)²)"), "square $1"},
      {Pattern(R"(\b(c?m)³)"), "cubic $1"},
      {Pattern(R"((?<=\d |\d|square |cubic )cm\b)"), " centimetres"},
      {Pattern(R"((?<=\d |\d)mm\b)"), " millimetres"},
      {Pattern(R"((?<=\d |\d)km\b)"), " kilometres"},
      {Pattern(R"((?<=\d |\d|square |cubic )m\b)"), " metres"},
      {Pattern(R"((?<=\d |\d)kg\b)"), " kilograms"},
      {Pattern(R"((?<=\d |\d)g\b)"), " grams"},
      {Pattern(R"((?<=\d |\d)ml\b)"), " millilitres"},
      {Pattern(R"((?<=\d |\d)l\b)"), " litres"},
      {Pattern(R"((?<![\d,.])1 +(pound|(?:centi|milli|kilo)?metre|(?:kilo)?gram|(?:milli)?litre)s\b)"), "1 $1"},
      {Pattern(R"((\d)(?=[a-z]\b))"), "$1 "},  // 3n
      {Pattern("²"), " squared"},
      {Pattern("³"), " cubed"},
      {Pattern("%"), " per cent"},
      {Pattern("°"), " degrees"},
      {Pattern("×"), " times "},
      {Pattern("÷"), " divided by "},
      {Pattern(R"(\+)"), " plus "},
      {Pattern("−"), " minus "},
      {Pattern("="), " equals "},
      {Pattern("<"), " is less than "},
      {Pattern(">"), " is more than "},
      {Pattern(R"((?<=\s|^)\?(?=[\s,.]|$))"), "what number"},  // a gap, not the end of a question
      {Pattern(R"((?<=\s|^)…(?=[\s,.?!]|$))"), "blank"},
      {Pattern(R"(\(( minus [\d.]+)\))"), "$1"},
      {Pattern(R"(\((?=[^()]* (?:plus|minus) ))"), " open bracket "},
      {Pattern(R"((open bracket [^()]*)\))"), "$1 close bracket "},
  };
  for (auto& [sign, words] : signs) text = sign.Replace(text, words);
  return text;
}

}  // namespace

std::string SpokenText(const std::string& text) {
  static const Pattern mixed(R"((\d) ?\{\{)"), fraction(R"(\{\{(\d+)/(\d+)\}\})"),
      number(R"((?<![\w.])(\d[\d,]*(?<!,))(?:\.(\d+))?(?!\w))"), blanks(R"(\s+)"), lostComma(R"((^|[,\s]) *,)"),
      ends(R"(^[\s,]+|[\s,]+$)");
  std::string spoken = mixed.Replace(text, "$1 and {{");
  spoken = fraction.Replace(
      spoken, [](const Found& found) { return FractionInWords(std::stoi(found[1]), std::stoi(found[2])); });
  spoken = number.Replace(WithoutSigns(spoken), NumberAsSpoken);
  spoken = blanks.Replace(spoken, " ");
  return ends.Replace(lostComma.Replace(spoken, ","), "");
}
