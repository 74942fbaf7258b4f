#include "questionstyles/tiles/QSOrdering.h"

#include <stdexcept>
#include <utility>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Layout.h"
#include "engine/values/Pattern.h"

QUESTION_STYLE(QSOrdering, {"ordering"}, {"copy"})

void QSOrdering::LoadQuestion(const Question& question) {
  reach = 2;
  for (const std::string& text : {question.a, question.b, question.c, question.d})
    if (!Pattern("[| ]").Replace(text, "").empty()) answerFields.push_back(text);
  if (answerFields.empty()) throw std::invalid_argument("there is nothing to put in order");

  Ref<SceneObject> tileArea = object->Find("Layout/Tiles"), spaceArea = object->Find("Layout/Spaces");
  for (size_t i = 0; i < answerFields.size(); ++i) {
    Duplicate(*tileObject, tileArea.Get())->name = "tile" + std::to_string(i + 1);
    spaces.push_back(Duplicate(*spaceObject, spaceArea.Get()));
    spaces.back()->name = "space" + std::to_string(i + 1);
  }
  LayoutNow(*object);
  tileArea->Get<LayoutGroup>()->SetEnabled(false);  // otherwise, the layout would undo the child's moves

  bool hasPictures = Some(answerFields, [](const std::string& value, int) { return value.contains('#'); });
  Color colour =
      hasPictures ? BrandColor::SetSaturation(BrandColor::Grey, 0.2f) : GetRandomIndex(BrandColor::tileColors);
  std::vector<std::string> mixed = answerFields;
  ShuffleToNewOrder(mixed);
  for (size_t i = 0; i < mixed.size(); ++i) {
    Ref<SceneObject> tile = tileArea->Child(i);
    LoadContent(*tile->Find("Content"), mixed[i]);
    tile->GetInDirectChild<UIRoundedRect>()->SetColor(colour);
    AddTile(*tile, mixed[i]);
  }
  Util::SetFontSizeToSmallestInChildren(*tileArea);
}

// Only marks the answer when the last space gets filled. Otherwise, nudging a tile within its space would count the
// same mistake again.
void QSOrdering::CheckAnswer() {
  const bool wasFull = std::exchange(isFull, FirstFreeSpace() < 0);
  if (wasFull || !isFull) return;
  submitStatus = IsCorrect() ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) answerBox->ShowMistake();
}

bool QSOrdering::IsCorrect() const {
  return Every(tiles, [this](const Ref<DragTile>& tile, int) { return tile->value == answerFields[tile->index]; });
}
