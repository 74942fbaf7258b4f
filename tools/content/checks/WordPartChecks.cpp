// Checks affixes, letter wheels, syllables and jigsaws.
#include <algorithm>
#include <regex>

#include "RowCheck.h"
#include "tools/content/LineReader.h"

namespace WordPartChecks {

static bool IsLetters(const std::string& text, size_t fewest, size_t most) {
  return text.size() >= fewest && text.size() <= most &&
         std::ranges::all_of(text, [](unsigned char letter) { return std::isalpha(letter); });
}

static std::string FieldProblem(const CheckedRow& row) {
  if (!row.b.empty()) return "leave b empty, because it would replace the prompt";
  return IsLetters(row.question, 2, 15) ? "" : "the word must have 2 to 15 letters";
}

static std::string AffixProblem(const CheckedRow& row) {
  auto affixes = Pieces(row.a, '|');
  if (affixes.size() < 2 || affixes.size() > 4) return "give two to four affixes, the right one first: un|dis|re";
  if (!AllDiffer(affixes)) return "two affixes are the same";
  for (const std::string& affix : affixes)
    if (!IsLetters(affix, 1, 6)) return "an affix can only have letters, up to six of them";
  return FieldProblem(row);
}
ROW_CHECK("prefix", "spelling", AffixProblem)
ROW_CHECK("suffix", "spelling", AffixProblem)

static std::string WheelsProblem(const CheckedRow& row) {
  static const std::regex word("[a-z]{3,12}");
  if (!row.a.empty()) return "leave a empty";
  if (!std::regex_match(row.question, word)) return "the word must have 3 to 12 lower-case letters";
  return FieldProblem(row);
}
ROW_CHECK("anapw", "spelling", WheelsProblem)
ROW_CHECK("anapwwe", "spelling", WheelsProblem)

static std::string SyllablesProblem(const CheckedRow& row) {
  if (row.a.empty()) return "give the syllables, as in but|ter,butt|er";
  for (std::string split : Pieces(row.a, ',')) {
    auto syllables = Pieces(split, '|');
    if (syllables.size() < 2 || std::ranges::count(syllables, "")) return "a split needs at least two syllables";
    std::erase(split, '|');
    if (Trimmed(split) != row.question) return "the syllables must join up to give the word, with the same capitals";
  }
  return FieldProblem(row);
}
ROW_CHECK("syl", "spelling", SyllablesProblem)

static std::string JigsawProblem(const CheckedRow& row) {
  static const std::regex picture("#[A-Za-z0-9_]+");
  if (!std::regex_match(row.a, picture)) return "a must be one picture, such as #farm";
  return row.b.empty() || row.b == "2" || row.b == "3" ? "" : "b must be 2 for four pieces or 3 for nine";
}
ROW_CHECK("jigsaw", "maths english", JigsawProblem)

}  // namespace WordPartChecks
