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

// Returns the text with each {{part}} replaced by `shown(part)`.
std::string WithParts(std::string text, const std::function<std::string(const std::string&)>& shown) {
  const Texts parts = BracedParts(text).value_or(Texts());
  size_t at = 0;
  for (const std::string& part : parts) {
    at = text.find("{{", at);
    const std::string instead = shown(part);
    text.replace(at, part.size() + 4, instead);
    at += instead.size();
  }
  return text;
}

std::string WithGaps(const std::string& text) {
  return WithParts(text, [](auto&) { return "___"; });
}

void AskTiles(SheetTask& task, const CurriculumQuestion& row) {
  const Texts right = BracedParts(row.a).value_or(Texts());
  Texts tiles = right;
  for (const std::string& extra : Pieces(row.b, '|')) tiles.push_back(extra);
  task.question += " " + WithGaps(row.a);
  Offer(task, tiles, right);
}

// The parts are written as {{goed|went}}.
void AskReplacements(SheetTask& task, const CurriculumQuestion& row) {
  Texts right;
  task.question += " " + WithParts(row.a, [&](const std::string& part) {
                     right.push_back(part.substr(part.find('|') + 1));
                     return "*" + part.substr(0, part.find('|')) + "*";
                   });
  Offer(task, right, right);
}

// The parts are written as {{were|was}}, with the right one first.
void AskAlternatives(SheetTask& task, const CurriculumQuestion& row) {
  Texts right;
  task.question += " " + WithParts(row.a, [&](const std::string& part) {
                     Texts words = Pieces(part, '|');
                     right.push_back(words[0]);
                     std::ranges::sort(words);
                     return fmt::format("<{}>", fmt::join(words, " / "));
                   });
  task.keys = {fmt::format("{}", fmt::join(right, " "))};
}

// The child doesn't see where the gaps are. The slash in {{/,}} shows on which side of the comma there's no space.
void AskFinishedText(SheetTask& task, const CurriculumQuestion& row) {
  static const Pattern blanks(" {2,}");
  Texts tiles;
  const std::string finished = WithParts(row.a, [&](std::string part) {
    if (part.size() > 1) std::erase(part, '/');
    return tiles.emplace_back(part);
  });
  std::ranges::sort(tiles);
  task.question += " " + blanks.Replace(WithParts(row.a, [](auto&) { return ""; }), " ");
  if (row.type == "cursor") task.question += fmt::format(" (put in: {})", fmt::join(tiles, "  "));
  task.question += " (write all of it)";
  task.keys = {finished};
  task.marksCount = true;
}

void AskLineBreaks(SheetTask& task, const CurriculumQuestion& row) {
  static const Pattern blanks(" {2,}");
  task.question += " " + blanks.Replace(WithParts(row.a, [](auto&) { return ""; }), " ");
  task.question += " (write all of it, with a / where a new line begins)";
  task.keys = {WithParts(row.a, [](auto&) { return "/"; })};
  task.marksCount = true;
}

void AskTypedGaps(SheetTask& task, const CurriculumQuestion& row) {
  task.question += " " + WithGaps(row.a);
  task.keys = {fmt::format("{}", fmt::join(BracedParts(row.a).value_or(Texts()), " "))};
}

// The child may also highlight what is in square brackets, but doesn't have to.
void AskPaintedWords(SheetTask& task, const CurriculumQuestion& row) {
  static const Pattern optional(R"(\[([^\]/]*)\])");
  task.question += " " + optional.Replace(WithParts(row.a, [](auto& part) { return part; }), "$1");
  task.keys = {fmt::format("{}", fmt::join(BracedParts(row.a).value_or(Texts()), " "))};
}

void AskLinks(SheetTask& task, const CurriculumQuestion& row) {
  std::vector<std::pair<std::string, std::string>> pairs;
  for (const std::string& field : FilledFields(row))
    pairs.emplace_back(field.substr(0, field.find('|')), field.substr(field.find('|') + 1));
  OfferPartners(task, pairs);
}

// Boxes are written as "Label{{green}}|value,value".
void AskBoxes(SheetTask& task, const CurriculumQuestion& row) {
  std::vector<SheetGroup> groups;
  for (const std::string& field : FilledFields(row)) {
    const size_t bar = field.find('|');
    groups.push_back({WithParts(field.substr(0, bar), [](auto&) { return ""; }), Pieces(field.substr(bar + 1), ',')});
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

void AskFreely(SheetTask& task, const CurriculumQuestion& row) {
  task.question = fmt::format("({}) {}", row.type, WithGaps(task.question));
  task.keys = {row.a};
}

}  // namespace

void AskStyle(SheetTask& task, const CurriculumQuestion& row) {
  static const std::map<std::string, void (*)(SheetTask&, const CurriculumQuestion&)> ways = {
      {"insert", AskTiles},        {"insertwe", AskTiles},       {"insertreplace", AskReplacements},
      {"pwsent", AskAlternatives}, {"cursor", AskFinishedText},  {"cursortype", AskFinishedText},
      {"insertnl", AskLineBreaks}, {"inserttype", AskTypedGaps}, {"highlight", AskPaintedWords},
      {"linking", AskLinks},       {"joining", AskLinks},        {"joiningsentence", AskLinks},
      {"sorting", AskBoxes},       {"wpop", AskFalling},         {"npop", AskFalling},
      {"timer", AskSeen}};
  if (row.type == "sectioning") return OfferInOrder(task, Pieces(row.a, '|'));
  auto way = ways.find(row.type);
  (way == ways.end() ? AskFreely : way->second)(task, row);
}
