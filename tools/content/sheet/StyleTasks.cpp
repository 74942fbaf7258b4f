// Each style has its own way to store the right answer: in braces, as the first part, or in a field of its own.
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <functional>
#include <map>

#include "Offers.h"
#include "engine/values/Pattern.h"
#include "tools/content/Package.h"
#include "tools/content/checks/RowText.h"

namespace {

using Texts = std::vector<std::string>;

Texts PartsOf(const std::string& text) { return BracedParts(text).value_or(Texts()); }

// Returns the text with each {{part}} replaced by `shown(part)`.
std::string WithParts(std::string text, const std::function<std::string(const std::string&)>& shown) {
  constexpr size_t bracesLength = 4;
  size_t index = 0;
  for (const std::string& part : PartsOf(text)) {
    index = text.find("{{", index);
    const std::string replacement = shown(part);
    text.replace(index, part.size() + bracesLength, replacement);
    index += replacement.size();
  }
  return text;
}

std::string WithGaps(const std::string& text) {
  return WithParts(text, [](auto&) { return "___"; });
}

// Leaves no trace of the parts, so that the reader can't see where they were.
std::string WithoutParts(const std::string& text) {
  static const Pattern blanks(" {2,}");
  const std::string rest = WithParts(text, [](auto&) { return ""; });
  return blanks.Replace(rest, " ");
}

std::string FirstHalf(const std::string& text) { return text.substr(0, text.find('|')); }
std::string SecondHalf(const std::string& text) { return text.substr(text.find('|') + 1); }

void AskTiles(SheetTask& task, const CurriculumQuestion& row) {
  const Texts right = PartsOf(row.a);
  Texts tiles = right;
  for (const std::string& extra : Pieces(row.b, '|')) tiles.push_back(extra);
  task.question += " " + WithGaps(row.a);
  Offer(task, tiles, right);
}

// The parts are written as {{goed|went}}.
void AskReplacements(SheetTask& task, const CurriculumQuestion& row) {
  Texts right;
  for (const std::string& part : PartsOf(row.a)) right.push_back(SecondHalf(part));
  task.question += " " + WithParts(row.a, [](const std::string& part) { return "*" + FirstHalf(part) + "*"; });
  Offer(task, right, right);
}

// The parts are written as {{were|was}}, with the right one first.
void AskAlternatives(SheetTask& task, const CurriculumQuestion& row) {
  Texts right;
  for (const std::string& part : PartsOf(row.a)) right.push_back(FirstHalf(part));
  const std::string shown = WithParts(row.a, [](const std::string& part) {
    Texts words = Pieces(part, '|');
    std::ranges::sort(words);
    return fmt::format("<{}>", fmt::join(words, " / "));
  });
  task.question += " " + shown;
  task.keys = {fmt::format("{}", fmt::join(right, " "))};
}

// The child doesn't see where the gaps are. The slash in {{/,}} shows on which side of the comma there's no space.
void AskFinishedText(SheetTask& task, const CurriculumQuestion& row) {
  const auto withoutSlash = [](std::string part) {
    std::erase(part, '/');
    return part;
  };
  Texts tiles;
  for (const std::string& part : PartsOf(row.a)) tiles.push_back(withoutSlash(part));
  std::ranges::sort(tiles);
  task.question += " " + WithoutParts(row.a);
  if (row.type == "cursor") task.question += fmt::format(" (put in: {})", fmt::join(tiles, "  "));
  task.question += " (write all of it)";
  task.keys = {WithParts(row.a, withoutSlash)};
  task.isExactText = true;
}

void AskLineBreaks(SheetTask& task, const CurriculumQuestion& row) {
  task.question += " " + WithoutParts(row.a);
  task.question += " (write all of it, with a / where a new line begins)";
  task.keys = {WithParts(row.a, [](auto&) { return "/"; })};
  task.isExactText = true;
}

void AskTypedGaps(SheetTask& task, const CurriculumQuestion& row) {
  task.question += " " + WithGaps(row.a);
  task.keys = {fmt::format("{}", fmt::join(PartsOf(row.a), " "))};
}

// The child may also highlight what is in square brackets, but doesn't have to.
void AskPaintedWords(SheetTask& task, const CurriculumQuestion& row) {
  static const Pattern optional(R"(\[([^\]/]*)\])");
  const std::string withoutBraces = WithParts(row.a, [](auto& part) { return part; });
  task.question += " " + optional.Replace(withoutBraces, "$1");
  task.keys = {fmt::format("{}", fmt::join(PartsOf(row.a), " "))};
}

void AskLinks(SheetTask& task, const CurriculumQuestion& row) {
  std::vector<std::pair<std::string, std::string>> pairs;
  for (const std::string& field : FilledFields(row)) pairs.emplace_back(FirstHalf(field), SecondHalf(field));
  OfferPartners(task, pairs);
}

// Boxes are written as "Label{{green}}|value,value".
void AskBoxes(SheetTask& task, const CurriculumQuestion& row) {
  std::vector<SheetGroup> groups;
  for (const std::string& field : FilledFields(row)) {
    const std::string label = WithParts(FirstHalf(field), [](auto&) { return ""; });
    groups.push_back({label, Pieces(SecondHalf(field), ',')});
  }
  OfferGroups(task, groups);
}

void AskFalling(SheetTask& task, const CurriculumQuestion& row) {
  const Texts right = Pieces(row.a, '|');
  Texts all = right;
  for (const std::string& wrong : Pieces(row.b, '|')) all.push_back(wrong);
  task.question += " (all that fit)";
  Offer(task, all, right);
  task.anyOrder = true;
}

void AskSeen(SheetTask& task, const CurriculumQuestion& row) {
  const Texts options = Pieces(row.b, '|');
  task.question += fmt::format(" (seen before: {})", row.a);
  Offer(task, options, {options.at(0)});
}

void AskSections(SheetTask& task, const CurriculumQuestion& row) { OfferInOrder(task, Pieces(row.a, '|')); }

// For styles that aren't in the list below.
void AskFreely(SheetTask& task, const CurriculumQuestion& row) {
  task.question = fmt::format("({}) {}", row.type, WithGaps(task.question));
  task.keys = {row.a};
}

}  // namespace

void AskByStyle(SheetTask& task, const CurriculumQuestion& row) {
  using Ask = void (*)(SheetTask&, const CurriculumQuestion&);
  static const std::map<std::string, Ask> styles = {
      {"insert", AskTiles},                // words to drag into gaps
      {"insertwe", AskTiles},              // the same, with extra words
      {"insertreplace", AskReplacements},  // mistakes to replace with the right words
      {"inserttype", AskTypedGaps},        // gaps to type into
      {"insertnl", AskLineBreaks},         // a text to break into lines
      {"pwsent", AskAlternatives},         // a sentence whose gaps have choices
      {"cursor", AskFinishedText},         // marks to drag into a text that doesn't show its gaps
      {"cursortype", AskFinishedText},     // the same, but the child types the marks
      {"highlight", AskPaintedWords},      // words to highlight
      {"linking", AskLinks},               // pairs to join with lines
      {"joining", AskLinks},               // tiles to move to their partners
      {"joiningsentence", AskLinks},       // beginnings and endings of sentences
      {"sorting", AskBoxes},               // tiles to sort into boxes
      {"sectioning", AskSections},         // parts of a text to put in order
      {"wpop", AskFalling},                // falling words to pop
      {"npop", AskFalling},                // falling numbers or pictures
      {"timer", AskSeen}};                 // a question about what a curtain hides again
  const auto found = styles.find(row.type);
  const Ask ask = found == styles.end() ? AskFreely : found->second;
  ask(task, row);
}
