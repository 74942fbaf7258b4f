#include "questionstyles/puzzles/QSMaze.h"

#include <map>
#include <stdexcept>

#include "core/helpers/CollectionExtensions.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"
#include "localisation/Terms.h"

static QuestionTheme MazeSpellTheme(const Question& question) {
  return TextTheme(Chars::ReplaceAll(Terms::questionMazeSpell(), "%s", question.question));
}

QUESTION_STYLE(QSMaze, {"maze"})
QUESTION_STYLE(QSMazeSpell, {"mazespell", MazeSpellTheme})

void QSMaze::LoadQuestion(const Question& question) {
  static const std::map<std::string, std::vector<int>> stockPaths = {
      {"R1", {1, 2, 3, 4, 8, 12}},   {"R2", {1, 5, 9, 10, 11, 12}}, {"R3", {1, 2, 3, 7, 11, 12}},
      {"R4", {1, 2, 6, 10, 11, 12}}, {"R5", {1, 5, 6, 10, 11, 12}}, {"R6", {1, 2, 6, 7, 11, 12}},
      {"R7", {1, 5, 6, 7, 11, 12}},  {"R8", {1, 2, 3, 7, 8, 12}}};
  if (Chars::IsBlank(Chars::ReplaceAll(question.b, "|", ""))) throw std::invalid_argument("the path shows nothing");

  correctPath = stockPaths.at(stockPaths.contains(question.a) ? question.a : "R1");
  std::vector<std::string> onPath = Chars::Split(question.b, "|"), others = Chars::Split(question.c, "|");
  if (onPath.size() < 6 || others.size() < 6) Log::Warning("Question {} leaves cells of its maze empty", question.id);
  Build(4, 3, onPath, Shuffle(others));
}

void QSMazeSpell::LoadQuestion(const Question& question) {
  if (Chars::IsBlank(question.question)) throw std::invalid_argument("there is no word");
  const std::string word = Culture::Neutral().Upper(question.question);
  std::vector<std::string> letters, pool, fillers;
  for (char32_t code : Chars::ToCodes(word)) letters.push_back(Chars::FromCode(code));
  if (letters.size() < 6) Log::Warning("Question {} leaves cells of its maze empty", question.id);

  const int length = std::clamp(int(letters.size()), 6, 8), columns = (length + 1) / 2 + 1, rows = length / 2;
  for (char letter = 'A'; letter <= 'Y'; ++letter)
    if (!word.contains(letter)) pool.emplace_back(1, letter);
  while (!pool.empty() && std::ssize(fillers) < columns * rows - length) fillers.push_back(GetRandomIndex(pool));

  for (int column = 0, row = 0; std::ssize(correctPath) < length;) {
    correctPath.push_back(row * columns + column + 1);
    const bool goesRight = (column < columns - 1 && Random::Whole(0, 2) == 0) || row == rows - 1;
    ++(goesRight ? column : row);
  }
  Build(columns, rows, letters, fillers);
}
