#include "questionstyles/sorting/QSSortingCounter.h"

#include <stdexcept>

#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"

QUESTION_STYLE(QSSortingCounter, {"sortingcounter"})

static void SetBoxCaption(const SceneObject& box, const std::string& label) {
  const Ref<SceneObject> caption = box.Get<SortingZone>()->caption;
  LoadContent(*caption, label);
  caption->SetActive(!label.empty());
}

void QSSortingCounter::LoadQuestion(const Question& question) {
  numCounters = std::clamp(ParseInt(question.a), 1, 10);
  operation = question.b;
  // Try none, half and all of the counters on the left.
  const bool canBeTrue = IsComparisonTrue(0) || IsComparisonTrue(numCounters / 2) || IsComparisonTrue(numCounters);
  if (!canBeTrue) throw std::invalid_argument("the comparison is false however the counters are shared");

  spaces = {leftBox, rightBox};
  SetBoxCaption(*leftBox, Pattern(R"(\|.*)").Replace(question.c, ""));
  SetBoxCaption(*rightBox, Pattern(R"(.*\|)").Replace(question.c, ""));
  PlaceCounters();
}

// Six or more counters go in a zigzag, which isn't as wide as a row.
void QSSortingCounter::PlaceCounters() {
  const bool isZigzag = numCounters >= 6;
  const float spacing = isZigzag ? 100 : 120;
  for (int i = 0; i < numCounters; ++i) {
    const float stepsFromMiddle = i - numCounters * 0.5f + 0.5f;
    float height = 50;
    if (isZigzag) height = i % 2 == 0 ? 0 : 100;

    SceneObject& counter = *counters->Child(i);
    counter.SetActive(true);
    TranslateLocally(counter, stepsFromMiddle * spacing, height);
    const Ref<DragTile> tile = AddZoneTile(counter, "");
    tile->draggableInFlight = true;
  }
}

bool QSSortingCounter::IsComparisonTrue(int leftCount) const {
  const int rightCount = numCounters - leftCount;
  if (leftCount < rightCount) return operation.contains('<');
  if (leftCount > rightCount) return operation.contains('>');
  return operation.contains('=');
}

// Returns how many counters still have to change boxes to make the comparison true.
int QSSortingCounter::MovesToSolution(int leftCount) const {
  int fewestMoves = numCounters;
  for (int solution = 0; solution <= numCounters; ++solution) {
    if (IsComparisonTrue(solution)) fewestMoves = std::min(fewestMoves, std::abs(leftCount - solution));
  }
  return fewestMoves;
}

void QSSortingCounter::CheckAnswer() {
  if (!AreAllTilesPlaced()) return;
  const int leftCount = int(TilesIn(0).size());
  MarkMistakes(MovesToSolution(leftCount));
}
