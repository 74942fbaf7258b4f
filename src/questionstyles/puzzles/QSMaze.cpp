#include "questionstyles/puzzles/QSMaze.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "core/helpers/CollectionExtensions.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"
#include "localisation/Terms.h"
#include "questionstyles/parts/Letters.h"

static QuestionTheme MazeSpellTheme(const Question& question) {
  return ThemeWithQuestionText(Chars::ReplaceAll(Terms::questionMazeSpell(), "%s", question.question));
}

QUESTION_STYLE(QSMaze, {"maze"})
QUESTION_STYLE(QSMazeSpell, {"mazespell", MazeSpellTheme})

// Returns the numbers of the cells on this path. An unknown name returns the first path.
static const std::vector<int>& StockPath(const std::string& name) {
  static const std::map<std::string, std::vector<int>> paths = {
      {"R1", {1, 2, 3, 4, 8, 12}},   {"R2", {1, 5, 9, 10, 11, 12}}, {"R3", {1, 2, 3, 7, 11, 12}},
      {"R4", {1, 2, 6, 10, 11, 12}}, {"R5", {1, 5, 6, 10, 11, 12}}, {"R6", {1, 2, 6, 7, 11, 12}},
      {"R7", {1, 5, 6, 7, 11, 12}},  {"R8", {1, 2, 3, 7, 8, 12}}};
  const auto found = paths.find(name);
  return found == paths.end() ? paths.at("R1") : found->second;
}

// Returns the contents of all cells, in the order of their numbers. There must be one for each cell on the path.
static std::vector<std::string> MazeContents(const std::vector<int>& path, const std::vector<std::string>& pathContents,
                                             const std::vector<std::string>& otherContents) {
  std::vector<std::string> contents = otherContents;
  for (size_t i = 0; i < path.size(); ++i) contents.insert(contents.begin() + path[i] - 1, pathContents[i]);
  return contents;
}

void QSMaze::LoadQuestion(const Question& question) {
  constexpr int columns = 4;
  constexpr size_t cellsOnPath = 6, otherCells = 6;
  const std::string& pathName = question.a;
  const std::string& contentsOnPath = question.b;
  const std::string& contentsElsewhere = question.c;
  const bool isPathEmpty = Chars::IsBlank(Chars::ReplaceAll(contentsOnPath, "|", ""));
  if (isPathEmpty) throw std::invalid_argument("the path is empty");

  correctPath = StockPath(pathName);
  std::vector<std::string> pathContents = Chars::Split(contentsOnPath, "|");
  std::vector<std::string> otherContents = Chars::Split(contentsElsewhere, "|");
  if (pathContents.size() < cellsOnPath || otherContents.size() < otherCells)
    Log::Warning("Question {} leaves some cells of its maze empty", question.id);
  Shuffle(otherContents);
  pathContents.resize(cellsOnPath);
  otherContents.resize(otherCells);
  Build(columns, MazeContents(correctPath, pathContents, otherContents));
}

// Returns the letters from this cell to the edge of the grid, in the direction of the step.
static std::string ReadLetters(const std::vector<std::string>& cells, int columns, int startIndex,
                               std::pair<int, int> step) {
  const int rows = int(cells.size()) / columns;
  const auto [right, up] = step;
  std::string letters;
  int column = startIndex % columns;
  int row = startIndex / columns;
  while (column >= 0 && column < columns && row >= 0 && row < rows) {
    letters += cells[row * columns + column];
    column += right;
    row += up;
  }
  return letters;
}

// Returns true if any of the words can be read in any direction. `cells` has the letters row by row.
static bool SpellsAnyOf(const std::vector<std::string>& words, const std::vector<std::string>& cells, int columns) {
  static constexpr std::pair<int, int> steps[] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};
  std::string lines;
  for (std::pair<int, int> step : steps) {
    for (int index = 0; index < std::ssize(cells); ++index) lines += ReadLetters(cells, columns, index, step) + " ";
  }
  return std::ranges::any_of(words, [&](const std::string& word) { return !word.empty() && lines.contains(word); });
}

// Returns a random path from the bottom left cell, which only leads right and up.
static std::vector<int> RandomMazePath(int columns, int rows, int length) {
  std::vector<int> path;
  int column = 0, row = 0;
  while (std::ssize(path) < length) {
    path.push_back(row * columns + column + 1);
    const bool isInLastColumn = column >= columns - 1;
    const bool isInLastRow = row == rows - 1;
    const bool goesRight = (!isInLastColumn && Random::Whole(0, 2) == 0) || isInLastRow;
    if (goesRight) ++column;
    else ++row;
  }
  return path;
}

// Returns the letters that aren't in the word. A filler is never a Z.
static std::vector<std::string> FillerAlphabet(const std::string& word) {
  constexpr char lastFiller = 'Y';
  std::vector<std::string> letters;
  for (char letter = 'A'; letter <= lastFiller; ++letter) {
    if (!word.contains(letter)) letters.emplace_back(1, letter);
  }
  return letters;
}

namespace {
struct SpellingMaze {
  std::vector<int> path;
  std::vector<std::string> letters;  // of all cells
};
}  // namespace

// Returns a maze in which no bad word can be read, if possible. The path matters because on a straight one, the word
// itself may contain a bad word, as "glasses" does.
static SpellingMaze FindCleanMaze(const std::string& word, const std::vector<std::string>& pathLetters, int columns,
                                  int rows) {
  constexpr int maxTries = 100;
  const int pathLength = int(pathLetters.size());
  const size_t fillerCount = columns * rows - pathLength;
  const std::vector<std::string> alphabet = FillerAlphabet(word);
  const std::vector<std::string> badWords = LoadBadWordsInCapitals();

  SpellingMaze maze;
  for (int tries = 0; tries < maxTries; ++tries) {
    maze.path = RandomMazePath(columns, rows, pathLength);
    std::vector<std::string> fillers;
    while (fillers.size() < fillerCount) fillers.push_back(alphabet.empty() ? "" : GetRandomIndex(alphabet));
    maze.letters = MazeContents(maze.path, pathLetters, fillers);
    const bool isClean = !SpellsAnyOf(badWords, maze.letters, columns);
    if (isClean) break;
  }
  return maze;
}

void QSMazeSpell::LoadQuestion(const Question& question) {
  constexpr int minLength = 6, maxLength = 8;
  if (Chars::IsBlank(question.question)) throw std::invalid_argument("there is no word");
  const std::string word = Culture::Invariant().Upper(question.question);
  std::vector<std::string> letters = SplitIntoLetters(word);
  if (letters.size() < minLength) Log::Warning("Question {} leaves some cells of its maze empty", question.id);

  // Authors only choose words of 6 to 8 letters, so normally, nothing is cut off. The path leads from corner to corner,
  // so its length is columns + rows - 1.
  const int pathLength = std::clamp(int(letters.size()), minLength, maxLength);
  const int columns = (pathLength + 1) / 2 + 1;
  const int rows = pathLength / 2;
  letters.resize(pathLength);
  const SpellingMaze maze = FindCleanMaze(word, letters, columns, rows);
  correctPath = maze.path;
  Build(columns, maze.letters);
}
