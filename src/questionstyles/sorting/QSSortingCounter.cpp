#include "questionstyles/sorting/QSSortingCounter.h"

#include <stdexcept>

#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"

QUESTION_STYLE(QSSortingCounter, {"sortingcounter"})

void QSSortingCounter::LoadQuestion(const Question& question) {
  numCounters = std::clamp(ParseInt(question.a), 1, 10);
  operation = question.b;
  if (!IsComparisonTrue(0) && !IsComparisonTrue(numCounters / 2) && !IsComparisonTrue(numCounters))
    throw std::invalid_argument("the comparison is false however the counters are shared");

  spaces = {leftBox, rightBox};
  const std::string labels[] = {Pattern(R"(\|.*)").Replace(question.c, ""), Pattern(R"(.*\|)").Replace(question.c, "")};
  for (int i : {0, 1}) {
    Ref<SceneObject> caption = spaces[i]->Find("TopFill/Caption");
    LoadContent(*caption, labels[i]);
    caption->SetActive(!labels[i].empty());
  }

  const bool isZigzag = numCounters >= 6;
  for (int i = 0; i < numCounters; ++i) {
    SceneObject& counter = *counters->Child(i);
    counter.SetActive(true);
    TranslateLocally(counter, (i - numCounters * 0.5f + 0.5f) * (isZigzag ? 100 : 120), isZigzag ? i % 2 * 100 : 50);
    AddZoneTile(counter, "")->draggableInFlight = true;
  }
}

bool QSSortingCounter::IsComparisonTrue(int leftCount) const {
  const int onTheRight = numCounters - leftCount;
  return operation.contains(leftCount < onTheRight ? '<' : leftCount == onTheRight ? '=' : '>');
}

// Returns how many counters still have to change boxes to make the comparison true.
int QSSortingCounter::MovesToSolution(int leftCount) const {
  int fewest = numCounters;
  for (int right = 0; right <= numCounters; ++right)
    if (IsComparisonTrue(right)) fewest = std::min(fewest, std::abs(leftCount - right));
  return fewest;
}

void QSSortingCounter::CheckAnswer() {
  if (!AreAllTilesPlaced()) return;
  const int movesLeft = MovesToSolution(int(TilesIn(0).size()));
  if (IsStillCorrecting(movesLeft)) return;
  submitStatus = movesLeft == 0 ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) ShowMistake();
}
