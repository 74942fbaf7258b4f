#include "questionstyles/falling/QSNPop.h"

#include <stdexcept>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "questionstyles/parts/Entries.h"

QUESTION_STYLE(QSNPop, {"npop", ProductTheme})

void QSNPop::LoadQuestion(const Question& question) {
  const std::vector<std::string> correctAnswers = SplitList(question.a, "|");
  if (correctAnswers.empty()) throw std::invalid_argument("there is nothing to pop");
  std::vector<std::string> answers = correctAnswers;
  std::ranges::copy(SplitList(question.b, "|"), std::back_inserter(answers));
  Shuffle(answers);

  for (const std::string& answer : answers) {
    const bool isCorrect = std::ranges::count(correctAnswers, answer) > 0;
    if (isCorrect) ++tilesLeft;
    AddTile(answer, isCorrect);
  }
  fallingTiles->BeginTileAnimations(tileDelay);
}

void QSNPop::AddTile(const std::string& answer, bool isCorrect) {
  const auto commas = std::ranges::count(answer, ',');  // they separate the things on the tile
  const Ref<SceneObject> layout = GetSafeIndex(tileLayouts, double(commas));
  const int xOffset = Random::Whole(-4, 4);
  auto pop = [this, isCorrect] { Pop(isCorrect, popSound); };
  const Ref<SceneObject> tile = fallingTiles->Add(*layout, answer, xOffset, pop);
  tile->name = isCorrect ? "Correct" : "Incorrect";
  LoadContent(*tile, answer, /*hasChildren=*/true);
}
