#include "questionstyles/falling/QSNPop.h"

#include <stdexcept>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "questionstyles/pieces/Entries.h"

QUESTION_STYLE(QSNPop, {"npop", ProductTheme})

void QSNPop::LoadQuestion(const Question& question) {
  const std::vector<std::string> right = SplitList(question.a, "|");
  if (right.empty()) throw std::invalid_argument("there is nothing to pop");
  std::vector<std::string> answers = right;
  std::ranges::copy(SplitList(question.b, "|"), std::back_inserter(answers));

  for (const std::string& answer : Shuffle(answers)) {
    const bool isCorrect = std::ranges::count(right, answer) > 0;
    tilesLeft += isCorrect;
    Ref<SceneObject> layout = GetSafeIndex(tileLayouts, double(std::ranges::count(answer, ',')));
    Ref<SceneObject> tile =
        fallingTiles->Add(*layout, answer, Random::Whole(-4, 4), [this, isCorrect] { Pop(isCorrect); });
    tile->name = isCorrect ? "Correct" : "Incorrect";
    LoadContent(*tile, answer, true);
  }
  fallingTiles->BeginTileAnimations(tileDelay);
}

void QSNPop::Pop(bool isCorrect) {
  if (isCorrect) {
    popSound->Play();
    tilesLeft--;
  } else {
    submitStatus = -1;
  }
  if (tilesLeft < 1) submitStatus = 1;
}
