#include "questionstyles/tiles/QSOrdering.h"

#include <stdexcept>
#include <utility>

#include "core/Util.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/ui/Layout.h"
#include "engine/values/Pattern.h"
#include "questionstyles/parts/TileColour.h"

QUESTION_STYLE(QSOrdering, {"ordering"}, {"copy"})

// Returns the filled answer fields, which are in the right order.
static std::vector<std::string> FilledAnswers(const Question& question) {
  std::vector<std::string> answers;
  for (const std::string& answer : {question.a, question.b, question.c, question.d}) {
    const bool isEmpty = Pattern("[| ]").Replace(answer, "").empty();
    if (!isEmpty) answers.push_back(answer);
  }
  return answers;
}

void QSOrdering::LoadQuestion(const Question& question) {
  reach = 2;  // a tile that's dropped farther away from a space goes home
  answerFields = FilledAnswers(question);
  if (answerFields.empty()) throw std::invalid_argument("there is nothing to put in order");

  for (size_t i = 0; i < answerFields.size(); ++i) {
    const std::string number = std::to_string(i + 1);
    const Ref<SceneObject> tile = Duplicate(*tileObject, tileRow->object.Get());
    tile->name = "tile" + number;
    const Ref<SceneObject> space = Duplicate(*spaceObject, spaceRow.Get());
    space->name = "space" + number;
    spaces.push_back(space);
  }
  LayoutNow(*object);
  tileRow->SetEnabled(false);  // otherwise, the layout would undo the child's moves

  const Color tileColour = ChooseTileColour(Chars::Join(answerFields, "|"));
  std::vector<std::string> shuffledAnswers = answerFields;
  ShuffleToNewOrder(shuffledAnswers);
  for (size_t i = 0; i < shuffledAnswers.size(); ++i) {
    const Ref<SceneObject> tile = tileRow->object->Child(i);
    LoadContent(*tile->Find("Content"), shuffledAnswers[i]);
    tile->GetInDirectChild<UIRoundedRect>()->SetColor(tileColour);
    AddTile(*tile, shuffledAnswers[i]);
  }
  Util::SetFontSizeToSmallestInChildren(*tileRow->object);
}

// Only marks the answer when the last space gets filled. Otherwise, nudging a tile within its space would count the
// same mistake again.
void QSOrdering::CheckAnswer() {
  const bool wasFull = isFull;
  isFull = FirstFreeSpace() < 0;
  if (wasFull || !isFull) return;
  MarkAnswer(IsCorrect());
  if (ShouldShowMistake()) answerBox->ShowMistake();
}

bool QSOrdering::IsCorrect() const {
  return std::ranges::all_of(tiles,
                             [this](const Ref<DragTile>& tile) { return tile->value == answerFields[tile->index]; });
}
