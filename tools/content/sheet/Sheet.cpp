#include "Sheet.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>

#include "engine/values/Pattern.h"
#include "tools/content/checks/RowText.h"

namespace {

// Returns the text after each "=", by the name of the task above it.
std::map<std::string, std::string> AnswersOf(const std::string& sheet) {
  static const Pattern taskName(R"(^\[(.+?)\])");
  static const Pattern answer(R"(^\s*=(.*))");
  std::map<std::string, std::string> answers;
  std::string name;
  for (const std::string& line : Pieces(sheet, '\n')) {
    const auto foundName = taskName.Find(line);
    if (foundName) name = (*foundName)[1];
    const auto foundAnswer = answer.Find(taskName.Replace(line, ""));
    if (foundAnswer) answers[name] = Trimmed((*foundAnswer)[1]);
  }
  return answers;
}

// Sorts the words or numbers of a list such as "12, 4, 8".
std::string SortedList(std::string list) {
  std::ranges::replace(list, ',', ' ');
  std::vector<std::string> words = Pieces(list, ' ');
  std::erase(words, "");
  std::ranges::sort(words);
  return fmt::format("{}", fmt::join(words, " "));
}

// Removes what doesn't matter in an answer: spaces and, except in some tasks, commas, capitals and the order.
std::string Plain(std::string text, const SheetTask& task) {
  if (task.isExactText) {
    std::erase(text, ' ');
    return text;
  }

  for (char& letter : text) letter = char(std::tolower(static_cast<unsigned char>(letter)));
  const bool isAnsweredByLetters = !task.options.empty();  // such as "C A", where each character is an option
  if (task.anyOrder && !isAnsweredByLetters) return SortedList(text);

  std::erase_if(text, [](char letter) { return letter == ' ' || letter == ','; });
  if (task.anyOrder) std::ranges::sort(text);
  return text;
}

std::string Options(const SheetTask& task) {
  std::string options;
  for (size_t i = 0; i < task.options.size(); ++i) options += fmt::format("  {:c}) {}", 'A' + i, task.options[i]);
  return options;
}

}  // namespace

std::string PrintSheet(const std::vector<SheetTask>& tasks) {
  std::string sheet =
      "Answer after each \"=\": the letter, the letters in their order, or the word or number itself.\n"
      "Where two answers fit, give both. Where none does, or the question is unclear, say so.\n\n";
  for (const SheetTask& task : tasks) {
    sheet += fmt::format("{}[{}] {}\n", task.above, task.name, task.question);
    if (!task.options.empty()) sheet += Options(task) + "\n";
    sheet += "  =\n";
  }
  return sheet;
}

std::vector<std::string> CompareSheet(const std::vector<SheetTask>& tasks, const std::string& filled) {
  std::map<std::string, std::string> answers = AnswersOf(filled);
  std::vector<std::string> differences;
  for (const SheetTask& task : tasks) {
    const std::string& answer = answers[task.name];
    const auto isGiven = [&](const std::string& key) { return Plain(key, task) == Plain(answer, task); };
    const bool isRight = !answer.empty() && std::ranges::any_of(task.keys, isGiven);
    if (isRight) continue;
    differences.push_back(fmt::format("{}: [{}] {}{}  key: {}  reader: {}", task.place, task.name, task.question,
                                      Options(task), fmt::join(task.keys, " or "),
                                      answer.empty() ? "nothing" : answer));
  }
  return differences;
}
