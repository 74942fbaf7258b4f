#include "questionstyles/falling/QSNPop.h"

#include <stdexcept>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "questionstyles/pieces/Entries.h"

QUESTION_STYLE(QSNPop, {"npop", ProductTheme})

void QSNPop::LoadQuestion(const Question& question) {
  const std::vector<std::string> right = FilledEntries(question.a, "|");
  if (right.empty()) throw std::invalid_argument("there is nothing to pop");
  std::vector<std::string> answers = right;
  std::ranges::copy(FilledEntries(question.b, "|"), std::back_inserter(answers));

  for (const std::string& answer : Shuffle(answers)) {
    const bool isRight = std::ranges::count(right, answer) > 0;
    tilesLeft += isRight;
    Ref<SceneObject> layout = GetSafeIndex(tileLayouts, double(std::ranges::count(answer, ',')));
    Ref<SceneObject> tile = fallingTiles->Add(*layout, answer, Random::Whole(-4, 4), [this, isRight] { Pop(isRight); });
    tile->name = isRight ? "Correct" : "Incorrect";
    LoadContent(*tile, answer, true);
  }
  fallingTiles->BeginTileAnimations(tileDelay);
}

void QSNPop::Pop(bool isRight) {
  if (isRight) {
    popSound->Play();
    tilesLeft--;
  } else {
    submitStatus = -1;
  }
  if (tilesLeft < 1) submitStatus = 1;
}
