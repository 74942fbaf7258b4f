// What a sheet asks, and its key.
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

// The right one is the first, or all that are marked with a question mark.
void AskChoice(SheetTask& task, Texts options) {
  Texts right;
  for (std::string& option : options)
    if (option.size() > 1 && option.starts_with('?')) right.push_back(option.erase(0, 1));
  if (right.size() > 1) task.question += " (all that fit)";
  Offer(task, options, right.empty() ? Texts{options[0]} : right);
  task.anyOrder = true;
}

// "hot = cold"
void AskHalves(SheetTask& task, const Texts& pairs) {
  std::vector<std::pair<std::string, std::string>> halves;
  for (const std::string& pair : pairs) {
    size_t equals = std::min(pair.find(" = "), pair.size());
    halves.emplace_back(pair.substr(0, equals), pair.substr(std::min(equals + 3, pair.size())));
  }
  OfferPartners(task, halves);
}

// "Nouns: cat, hat"
void AskGroups(SheetTask& task, const Texts& groups) {
  std::vector<SheetGroup> read;
  for (const std::string& group : groups) {
    size_t colon = group.find(':');
    read.push_back({group.substr(0, colon), SplitOutside(group.substr(colon + 1), ',')});
  }
  OfferGroups(task, read);
}

void AskLessonTask(SheetTask& task, const std::string& word, const Texts& fields) {
  if (word == "choice" || word == "gap") AskChoice(task, fields);
  else if (word == "order") OfferInOrder(task, fields);
  else if (word == "join") AskHalves(task, fields);
  else if (word == "sort") AskGroups(task, fields);
  else task.keys = {word == "numbers" || word == "line" ? fields.back() : fields[0]};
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

std::vector<SheetTask> TasksOfLessons(const SourceLines& lines) {
  static const Pattern head(R"(^(?:lesson|sample) ([\w-]+))"), form(R"(^([a-z]+)(?: down)?: (.+ \| .+)$)");
  static const std::set<std::string> onlyShown = {"point", "boxes", "arrow", "bracket", "table", "tap"};
  std::vector<SheetTask> tasks;
  std::string lesson;
  int number = 0;
  for (const SourceLine& line : lines) {
    if (auto found = head.Find(line.text)) lesson = (*found)[1], number = 0;
    auto found = form.Find(line.text);
    if (!found || line.indented || onlyShown.contains((*found)[1])) continue;
    Texts fields = SplitFields((*found)[2]);
    SheetTask& task = tasks.emplace_back(fmt::format("{} task {}", lesson, ++number), line.Place(), fields[0]);
    AskLessonTask(task, (*found)[1], {fields.begin() + 1, fields.end()});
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
