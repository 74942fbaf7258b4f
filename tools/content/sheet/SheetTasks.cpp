// Turns questions into tasks for a sheet, with the accepted answers.
#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "Offers.h"
#include "Sheet.h"
#include "engine/values/Pattern.h"
#include "tools/content/checks/RowText.h"
#include "tools/content/curriculum/QuestionRule.h"
#include "tools/content/questions/ProductNames.h"

namespace {

using Texts = std::vector<std::string>;

void AskQuestion(SheetTask& task, const CurriculumQuestion& row) {
  const Texts fields = FilledFields(row);
  AddSpoken(task, row.say);
  if (row.showsStory) task.question += " (beside the story of its concept's lesson)";
  if (row.type == "multiplechoice") return Offer(task, fields, {row.a});
  if (row.type == "ordering") return OfferInOrder(task, fields);

  const bool isTyped = row.type == "eqn" || row.type == "fraction" || row.type == "typete";
  const bool isTrueOrFalse = row.type == "tf";
  if (isTrueOrFalse) task.question += " (true or false)";
  if (isTyped || isTrueOrFalse) task.keys = Pieces(row.a, '|');
  else AskByStyle(task, row);
}

// Leaves the task without a key if the word can only be heard.
void AskWord(SheetTask& task, const CurriculumQuestion& row) {
  Texts pieces = Pieces(row.a, '|');
  if (row.type == "add" && pieces.size() == 2) {
    task.question += " + " + pieces[0];
    task.keys = {pieces[1]};
  } else if (row.a.starts_with("mis|")) {
    task.question = "Which one is a word?";
    pieces[0] = row.question;
    Offer(task, pieces, {row.question});
  }
}

// Returns a task without keys if the question can't be answered on paper.
SheetTask TaskOf(const CurriculumQuestion& row, CurriculumProduct product, const std::string& name) {
  SheetTask task{name, row.place, row.question};
  if (product == CurriculumProduct::Spelling) AskWord(task, row);
  else AskQuestion(task, row);
  return task;
}

}  // namespace

std::vector<SheetTask> TasksOfQuestions(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts) {
  constexpr int maxTasksOfRule = 3;  // a rule makes many questions that only differ in their values
  std::vector<SheetTask> tasks;
  for (const CurriculumConcept& learned : concepts) {
    std::map<std::string, int> taskCounts;  // by the line with the question or rule
    for (size_t i = 0; i < learned.questions.size(); ++i) {
      const SheetTask task = TaskOf(learned.questions[i], product, fmt::format("{}.{}", learned.id, i + 1));
      const bool canBeAnswered = !task.keys.empty();
      if (!canBeAnswered) continue;

      int& taskCount = taskCounts[task.place];
      ++taskCount;
      if (taskCount <= maxTasksOfRule) tasks.push_back(task);
    }
  }
  return tasks;
}

std::vector<SheetTask> TasksOfFile(const std::string& file) {
  const std::filesystem::path path = std::filesystem::absolute(file);
  const bool isLesson = std::ranges::count(path, "lessons") > 0;
  if (isLesson) return TasksOfLessons(LinesOf({file}));

  // The times tables are in a single file, and the other products in folders of their own.
  const std::string productName = path.stem() == "tables" ? path.stem() : path.parent_path().filename();
  const CurriculumProduct product = ProductNamed(productName);
  return TasksOfQuestions(product, ReadConceptFile(file, product));
}
