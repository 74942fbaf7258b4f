#include "questionstyles/counting/QSPartWhole.h"

#include <fmt/format.h>

#include "core/Util.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "questionstyles/counting/AnswerOptions.h"

COMPONENT(PartWholeCounter)
QUESTION_STYLE(QSPartWhole, {"partwhole"})

void QSPartWhole::LoadQuestion(const Question& question) {
  questionData = question;
  numCounters = std::clamp(ParseInt(question.a), 2, 10);
  isCombine = question.b == "combine";
  plusArrows->SetActive(!isCombine);
  minusArrows->SetActive(isCombine);
  StartStage();
}

void QSPartWhole::StartStage() {
  const int change = Random::Whole(1, numCounters - 1);  // so that the second stage looks different
  numLeft = (numLeft + change) % numCounters;
  if (isCombine) {
    const int rightPart = numLeft;
    const int leftPart = numCounters - numLeft;
    sortingPlates = {plate1};
    AddCounters(*plate3, rightPart);
    AddCounters(*plate2, leftPart);
  } else {  // the child chooses the parts, so `numLeft` isn't used
    sortingPlates = {plate2, plate3};
    AddCounters(*plate1, numCounters);
  }
}

// Returns positions that form a triangle, from the bottom row up, and from right to left. PositionCounters takes them
// from the end of the list, so the counters fill the triangle from the top left.
std::vector<Vec2> QSPartWhole::GetTrianglePositions(int triangleSize) {
  constexpr float counterSpacing = 90;
  // For each number of counters, the lengths of the rows from top to bottom.
  static const std::vector<std::vector<int>> rowLengths = {{},        {1},    {2},    {1, 2},    {2, 2},      {2, 3},
                                                           {1, 2, 3}, {3, 4}, {4, 4}, {2, 3, 4}, {1, 2, 3, 4}};
  const std::vector<int>& rows = rowLengths.at(triangleSize);
  std::vector<Vec2> positions;
  for (int row = int(rows.size()); row > 0; --row) {
    const int rowLength = rows[row - 1];
    const float y = rows.size() * 0.5f + 0.5f - row;
    for (int column = rowLength; column > 0; --column) {
      const float x = column - 0.5f - rowLength * 0.5f;
      positions.push_back(Vec2(x, y) * counterSpacing);
    }
  }
  return positions;
}

// Puts a pale copy under each counter, to show where it came from.
void QSPartWhole::AddCounters(const SceneObject& plate, int count) {
  for (Vec2 position : GetTrianglePositions(count)) {
    const Ref<SceneObject> mark = Duplicate(*baseCounter, counterGroup->object.Get());
    mark->SetLocalPosition(plate.ConvertPointTo(*counterGroup->object, position));
    const Ref<PartWholeCounter> counter = Duplicate(*mark)->Add<PartWholeCounter>();
    mark->SetAsFirstSibling();

    counter->object->Find("disc")->Get<Graphic>()->SetColor(BrandColor::Red);
    counter->draggableInFlight = true;
    counter->home = mark->LocalPosition();
    counter->onDrop = {this, [this, counter] { Drop(*counter); }};
    counters.push_back(counter);
  }
}

void QSPartWhole::Drop(PartWholeCounter& counter) {
  counter.index = PartWholeCounter::atHome;
  for (int i = 0; i < std::ssize(sortingPlates); ++i) {
    if (Util::Intersects(*counter.object, *sortingPlates[i])) counter.index = i;
  }
  PositionCounters();
  const bool isStageComplete = CounterCountOn(PartWholeCounter::atHome) == 0;
  if (!isStageComplete) return;

  counterStage->catchesTouches = false;
  const int leftPart = isCombine ? numCounters - numLeft : CounterCountOn(0);
  After(0.5, this, [this, leftPart] { EndStage(leftPart); });
}

int QSPartWhole::CounterCountOn(int plate) const {
  auto isOnPlate = [plate](const Ref<PartWholeCounter>& counter) { return counter->index == plate; };
  return int(std::ranges::count_if(counters, isOnPlate));
}

void QSPartWhole::PositionCounters() {
  std::vector<Vec2> freePositions[] = {GetTrianglePositions(CounterCountOn(0)),
                                       GetTrianglePositions(CounterCountOn(1))};
  for (const Ref<PartWholeCounter>& counter : counters) {
    const int plate = counter->index;
    if (plate == PartWholeCounter::atHome) {
      counter->FlyHome();
      continue;
    }
    const Vec2 offset = freePositions[plate].back();
    freePositions[plate].pop_back();
    counter->FlyTo(counter->LocalPositionOf(*sortingPlates[plate]) + offset);
  }
}

// --- The next question or stage

void QSPartWhole::EndStage(int leftPart) {
  const bool asksForSum = questionData.d != "skipmc";
  const bool isLastStage = questionData.c == "onestage" || isSecondStage;
  if (asksForSum) StartMultipleChoice(leftPart);
  else if (isLastStage) MarkAnswer(true);
  else StartSecondStage();
}

// Asks which sum the counters show, such as "3 + 4 = 7".
void QSPartWhole::StartMultipleChoice(int leftPart) {
  std::vector<int> leftParts = {leftPart};
  const int optionCount = std::min(4, numCounters + 1);
  QTemplate::PopulateValues(leftParts, optionCount, /*minValue=*/0, /*maxValue=*/numCounters);
  std::vector<std::string> sums;
  for (int left : leftParts) sums.push_back(fmt::format("{} + {} = {}", left, numCounters - left, numCounters));
  After(1, this, [this, sums] { ShowSums(sums); });
}

void QSPartWhole::ShowSums(const std::vector<std::string>& sums) {
  DOLocalTranslateY(*counterStage->object, 100, 1);
  Tweens::ScaleTo(*counterStage->object, 0.5f, 1);
  Input::IgnorePressesFor(0.5);  // the sums appear where the child may still be trying to move counters

  mcStage->object->SetActive(true);
  mcStage->Fill(sums, {this, [this](bool isCorrect) { MarkAnswer(isCorrect); }});
  counting::PaintInTileColours(*mcStage);
  counting::FadeIn(*mcStage, 0.5f);
}

// Only allows touches again once the new counters are there. Otherwise, the child could end the stage a second time
// with the old ones, which are still fading.
void QSPartWhole::StartSecondStage() {
  isSecondStage = true;
  for (const Ref<PartWholeCounter>& counter : counters) counter->FlyHome();
  Tweens::FadeTo(*counterGroup, 0, 0.5f).Then(this, [this] {
    for (const Ref<SceneObject>& child : counterGroup->object->Children()) Destroy(*child);
    counters.clear();
    StartStage();
    counterStage->catchesTouches = true;
    Tweens::FadeTo(*counterGroup, 1, 0.5f);
  });
}
