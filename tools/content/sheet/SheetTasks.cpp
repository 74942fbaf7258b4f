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
  Texts fields = FilledFields(row);
  AddSpoken(task, row.say);
  if (row.showsStory) task.question += " (beside the story of its concept's lesson)";
  if (row.type == "multiplechoice" && !row.a.contains('|')) return Offer(task, fields, {row.a});
  if (row.type == "ordering") return OfferInOrder(task, fields);
  if (row.type == "tf") task.question += " (true or false)";
  if (row.type == "tf" || row.type == "eqn" || row.type == "fraction" || row.type == "typete")
    task.keys = Pieces(row.a, '|');
  else AskStyle(task, row);
}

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

}  // namespace

std::vector<SheetTask> TasksOfQuestions(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts) {
  std::vector<SheetTask> tasks;
  for (const CurriculumConcept& learned : concepts) {
    std::map<std::string, int> askedOfLine;
    for (size_t i = 0; i < learned.questions.size(); ++i) {
      const CurriculumQuestion& row = learned.questions[i];
      SheetTask task{fmt::format("{}.{}", learned.id, i + 1), row.place, row.question};
      if (product == CurriculumProduct::Spelling) AskWord(task, row);
      else AskQuestion(task, row);
      if (!task.keys.empty() && ++askedOfLine[row.place] <= 3) tasks.push_back(task);
    }
  }
  return tasks;
}

std::vector<SheetTask> TasksOfFile(const std::string& file) {
  std::filesystem::path path = std::filesystem::absolute(file);
  if (std::ranges::count(path, "lessons")) return TasksOfLessons(LinesOf({file}));
  CurriculumProduct product =
      ProductsNamed(path.stem() == "tables" ? path.stem() : path.parent_path().filename()).at(0);
  return TasksOfQuestions(product, ReadConceptFile(file, product));
}
