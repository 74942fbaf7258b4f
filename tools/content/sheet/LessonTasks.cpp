// Lists the tasks in lessons. Above each is what the lesson has shown since the last one.
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <set>
#include <utility>

#include "Offers.h"
#include "engine/values/Pattern.h"
#include "tools/content/curriculum/QuestionRule.h"

namespace {

using Texts = std::vector<std::string>;

// A line of a lesson, with the indented lines below it.
struct LessonLine {
  SourceLine line;
  Texts below;
};

std::vector<LessonLine> WithLinesBelow(const SourceLines& lines) {
  std::vector<LessonLine> found;
  for (const SourceLine& line : lines) {
    if (line.indented && !found.empty()) found.back().below.push_back(line.text);
    else found.push_back({line, {}});
  }
  return found;
}

std::string Below(const LessonLine& line, const std::string& word) {
  for (const std::string& text : line.below)
    if (text.starts_with(word + ": ")) return text.substr(word.size() + 2);
  return "";
}

// Returns true if the option has the question mark of a right answer, and removes the mark.
bool TakeMark(std::string& option) {
  if (option.size() < 2 || !option.starts_with('?')) return false;
  option.erase(0, 1);
  return true;
}

// The first option is right or, if any options are marked, all of those.
void AskChoice(SheetTask& task, Texts options) {
  Texts right;
  for (std::string& option : options)
    if (TakeMark(option)) right.push_back(option);
  if (right.size() > 1) task.question += " (all that fit)";
  Offer(task, options, right.empty() ? Texts{options[0]} : right);
  task.anyOrder = true;
}

// Offers the pieces, mixed with others that don't belong.
void AskOrder(SheetTask& task, const Texts& pieces, const std::string& wrong) {
  Texts all = pieces;
  if (!wrong.empty()) std::ranges::copy(SplitFields(wrong), std::back_inserter(all));
  task.question += wrong.empty() ? " (all, in order)" : " (in order; some don't belong)";
  Offer(task, all, pieces);
}

// Pairs are written as "hot = cold".
void AskHalves(SheetTask& task, const Texts& pairs) {
  std::vector<std::pair<std::string, std::string>> halves;
  for (const std::string& pair : pairs) {
    constexpr std::string_view equals = " = ";
    const size_t firstEnd = std::min(pair.find(equals), pair.size());
    const size_t secondStart = std::min(firstEnd + equals.size(), pair.size());
    halves.emplace_back(pair.substr(0, firstEnd), pair.substr(secondStart));
  }
  OfferPartners(task, halves);
}

// Groups are written as "Nouns: cat, hat".
void AskGroups(SheetTask& task, const Texts& groups) {
  std::vector<SheetGroup> sheetGroups;
  for (const std::string& group : groups) {
    const size_t colon = group.find(':');
    sheetGroups.push_back({group.substr(0, colon), SplitOutsideBrackets(group.substr(colon + 1), ',')});
  }
  OfferGroups(task, sheetGroups);
}

// Returns rows such as "3 | ?4 | 7", but not lines such as "hint: …".
Texts RowsOf(const LessonLine& table) {
  static const Pattern property("^(say|yes|hint|sound|set .+?):");
  Texts rows = table.below;
  std::erase_if(rows, [](const std::string& line) { return property.IsFoundIn(line); });
  return rows;
}

// Asks which cells to tap, or what to write in them.
void AskTable(SheetTask& task, const std::string& word, const Texts& rows) {
  const bool isFilledIn = word == "table";
  Texts cells;
  Texts right;
  for (const std::string& row : rows) {
    Texts shown = SplitFields(row);
    for (std::string& cell : shown) {
      const bool isAsked = TakeMark(cell);
      if (isAsked) right.push_back(cell);
      cells.push_back(cell);
      if (isAsked && isFilledIn) cell = "__";
    }
    task.question += fmt::format(" [{}]", fmt::join(shown, " | "));
  }

  if (isFilledIn) {
    task.keys = {fmt::format("{}", fmt::join(right, " "))};
    return;
  }
  if (right.size() > 1) task.question += " (all that fit)";
  Offer(task, cells, right);
  task.anyOrder = true;
}

// Tiles are written as "1..12" or "cat, hat, dog".
void AskTiles(SheetTask& task, const std::string& tiles, const std::string& right) {
  task.question += fmt::format(" [{}] (all that fit)", tiles);
  task.keys = {right};
  task.anyOrder = true;
}

// Returns the field with the answer. In "Find 7. | 0..10 | 7", a number line comes before it.
std::string AnswerOf(const std::string& word, const Texts& fields) {
  const bool beginsWithNumberLine = word == "line" || word == "hops";
  return beginsWithNumberLine && fields.size() > 1 ? fields[1] : fields[0];
}

void AskTask(SheetTask& task, const std::string& word, const Texts& fields, const LessonLine& line) {
  if (word == "pick" || word == "table") return AskTable(task, word, RowsOf(line));
  if (fields.empty()) line.line.Refuse("this task has no answer");
  if (word == "choice" || word == "gap") AskChoice(task, fields);
  else if (word == "order") AskOrder(task, fields, Below(line, "wrong"));
  else if (word == "join") AskHalves(task, fields);
  else if (word == "sort") AskGroups(task, fields);
  else if (word == "numbers") AskTiles(task, fields[0], fields.back());
  else task.keys = {AnswerOf(word, fields)};
}

bool HasAskedCell(const LessonLine& table) {
  return std::ranges::any_of(RowsOf(table), [](const std::string& row) { return row.contains('?'); });
}

bool IsTask(const std::string& word, const LessonLine& line) {
  static const std::set<std::string> onlyShown = {"point", "boxes", "arrow", "bracket",
                                                  "tap",   "title", "story", "problem"};
  if (word.empty() || onlyShown.contains(word)) return false;
  return word != "table" || HasAskedCell(line);
}

// Returns what the lesson shows in this line, for the reader of the sheet.
std::string QuotedLine(const std::string& word, const LessonLine& entry) {
  const std::string& text = entry.line.text;
  std::string quoted = "> " + text + "\n";
  const bool isTable = word == "table" || text.starts_with("show table");
  if (isTable) {
    for (const std::string& row : RowsOf(entry)) quoted += ">   " + row + "\n";
  }
  return quoted;
}

}  // namespace

std::vector<SheetTask> TasksOfLessons(const SourceLines& lines) {
  static const Pattern head(R"(^(?:lesson|sample) ([\w-]+))");
  static const Pattern form(R"(^(?:beside )?([a-z]+)(?: down)?: (.+)$)");
  std::vector<SheetTask> tasks;
  std::string lesson;
  std::string shown;  // since the last task
  int number = 0;
  for (const LessonLine& entry : WithLinesBelow(lines)) {
    const auto heading = head.Find(entry.line.text);
    if (heading) {
      lesson = (*heading)[1];
      number = 0;
      shown.clear();
      continue;
    }

    const auto found = form.Find(entry.line.text);
    const std::string word = found ? (*found)[1] : "";
    if (!IsTask(word, entry)) {
      shown += QuotedLine(word, entry);
      continue;
    }

    ++number;
    const Texts fields = SplitFields((*found)[2]);
    SheetTask task{fmt::format("{} task {}", lesson, number), entry.line.Place(), fields[0]};
    task.above = std::exchange(shown, "");
    AddSpoken(task, Below(entry, "say"));
    AskTask(task, word, {fields.begin() + 1, fields.end()}, entry);
    tasks.push_back(task);
  }
  return tasks;
}
