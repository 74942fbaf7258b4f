#include "questionstyles/puzzles/QSMaze.h"

#include <map>
#include <stdexcept>

#include "core/content/Dictionaries.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/assets/Catalogue.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"
#include "localisation/Terms.h"

static QuestionTheme MazeSpellTheme(const Question& question) {
  return ThemeWithQuestionText(Chars::ReplaceAll(Terms::questionMazeSpell(), "%s", question.question));
}

QUESTION_STYLE(QSMaze, {"maze"})
QUESTION_STYLE(QSMazeSpell, {"mazespell", MazeSpellTheme})

void QSMaze::LoadQuestion(const Question& question) {
  static const std::map<std::string, std::vector<int>> stockPaths = {
      {"R1", {1, 2, 3, 4, 8, 12}},   {"R2", {1, 5, 9, 10, 11, 12}}, {"R3", {1, 2, 3, 7, 11, 12}},
      {"R4", {1, 2, 6, 10, 11, 12}}, {"R5", {1, 5, 6, 10, 11, 12}}, {"R6", {1, 2, 6, 7, 11, 12}},
      {"R7", {1, 5, 6, 7, 11, 12}},  {"R8", {1, 2, 3, 7, 8, 12}}};
  if (Chars::IsBlank(Chars::ReplaceAll(question.b, "|", ""))) throw std::invalid_argument("the path is empty");

  correctPath = stockPaths.at(stockPaths.contains(question.a) ? question.a : "R1");
  std::vector<std::string> onPath = Chars::Split(question.b, "|"), others = Chars::Split(question.c, "|");
  if (onPath.size() < 6 || others.size() < 6)
    Log::Warning("Question {} leaves some cells of its maze empty", question.id);
  Build(4, 3, onPath, Shuffle(others));
}

// Returns true if any of the words can be read in any direction. `cells` has the letters row by row.
static bool SpellsAnyOf(const std::vector<std::string>& words, const std::vector<std::string>& cells, int columns) {
  static constexpr std::pair<int, int> steps[] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};
  const int rows = int(cells.size()) / columns;
  std::string lines;
  for (auto [right, up] : steps)
    for (int place = 0; place < std::ssize(cells); ++place, lines += ' ')
      for (int x = place % columns, y = place / columns; x >= 0 && x < columns && y >= 0 && y < rows;
           x += right, y += up)
        lines += cells[y * columns + x];
  return ListQuery::Any(words, [&](const std::string& word) { return !word.empty() && lines.contains(word); });
}

void QSMazeSpell::LoadQuestion(const Question& question) {
  if (Chars::IsBlank(question.question)) throw std::invalid_argument("there is no word");
  const std::string word = Culture::Invariant().Upper(question.question);
  std::vector<std::string> letters, pool, fillers;
  for (char32_t code : Chars::ToCodePoints(word)) letters.push_back(Chars::FromCodePoint(code));
  if (letters.size() < 6) Log::Warning("Question {} leaves some cells of its maze empty", question.id);

  const int length = std::clamp(int(letters.size()), 6, 8), columns = (length + 1) / 2 + 1, rows = length / 2;
  for (char letter = 'A'; letter <= 'Y'; ++letter)
    if (!word.contains(letter)) pool.emplace_back(1, letter);

  // Tries other letters and another path until no bad word can be read, but not forever. The path matters because on a
  // straight one, the word itself may contain a bad word, as "glasses" does.
  const auto badWords =
      Chars::Split(Culture::Invariant().Upper(Assets::LoadText("BadWords").text), Dictionaries::delimiter);
  std::vector<std::string> cells;
  for (int tries = 0; tries < 100 && (tries == 0 || SpellsAnyOf(badWords, cells, columns)); ++tries) {
    correctPath.clear();
    for (int column = 0, row = 0; std::ssize(correctPath) < length;) {
      correctPath.push_back(row * columns + column + 1);
      const bool goesRight = (column < columns - 1 && Random::Whole(0, 2) == 0) || row == rows - 1;
      ++(goesRight ? column : row);
    }
    fillers.clear();
    while (std::ssize(fillers) < columns * rows - length) fillers.push_back(pool.empty() ? "" : GetRandomIndex(pool));
    cells = fillers;
    for (size_t i = 0; i < correctPath.size(); ++i)
      cells.insert(cells.begin() + correctPath[i] - 1, i < letters.size() ? letters[i] : "");
  }
  Build(columns, rows, letters, fillers);
}
