#include "questionstyles/counting/QSPartWhole.h"

#include <fmt/format.h>

#include "core/Util.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/counting/TileColours.h"

COMPONENT(PartWholeCounter)
QUESTION_STYLE(QSPartWhole, {"partwhole"})

void QSPartWhole::LoadQuestion(const Question& question) {
  questionData = question;
  numCounters = std::clamp(ParseInt(question.a), 2, 10);
  numLeft = (numLeft + Random::Whole(1, numCounters - 1)) % numCounters;
  isCombine = question.b == "combine";
  plusArrows->SetActive(!isCombine);
  minusArrows->SetActive(isCombine);
  if (isCombine) {
    sortingPlates = {plate1};
    AddCounters(*plate3, numLeft);
    AddCounters(*plate2, numCounters - numLeft);
  } else {
    sortingPlates = {plate2, plate3};
    AddCounters(*plate1, numCounters);
  }
}

// Returns positions that form a triangle, from the bottom row up, and from right to left.
std::vector<Vec2> QSPartWhole::GetTrianglePositions(int triangleSize) {
  constexpr float counterSpacing = 90;
  static const std::vector<std::vector<int>> combinations = {{},        {1},    {2},    {1, 2},    {2, 2},      {2, 3},
                                                             {1, 2, 3}, {3, 4}, {4, 4}, {2, 3, 4}, {1, 2, 3, 4}};
  const std::vector<int>& rows = combinations.at(triangleSize);
  std::vector<Vec2> spots;
  for (int row = int(rows.size()); row > 0; --row)
    for (int left = rows[row - 1]; left > 0; --left)
      spots.push_back(Vec2(left - 0.5f - rows[row - 1] * 0.5f, rows.size() * 0.5f + 0.5f - row) * counterSpacing);
  return spots;
}

// Puts a pale copy under each counter, to show where it came from.
void QSPartWhole::AddCounters(const SceneObject& plate, int count) {
  for (Vec2 spot : GetTrianglePositions(count)) {
    Ref<SceneObject> mark = Duplicate(*baseCounter, counterGroup->object.Get());
    mark->SetLocalPosition(plate.ConvertPointTo(*counterGroup->object, spot));
    Ref<PartWholeCounter> counter = Duplicate(*mark)->Add<PartWholeCounter>();
    mark->SetAsFirstSibling();
    counter->object->Find("disc")->Get<Graphic>()->SetColor(BrandColor::Red);
    counter->draggableInFlight = true;
    counter->home = mark->LocalPosition();
    counter->onDrop = {this, [this, counter] { Drop(*counter); }};
    counters.push_back(counter);
  }
}

void QSPartWhole::Drop(PartWholeCounter& counter) {
  counter.index = -1;
  for (int i = 0; i < std::ssize(sortingPlates); ++i)
    if (Util::Intersects(*counter.object, *sortingPlates[i])) counter.index = i;
  PositionCounters();
  if (CounterCountOn(-1) > 0) return;
  counterStage->catchesTouches = false;
  After(0.5, this, [this, bond = isCombine ? numCounters - numLeft : CounterCountOn(0)] { EndStage(bond); });
}

int QSPartWhole::CounterCountOn(int plate) const {
  return int(std::ranges::count_if(counters, [&](const Ref<PartWholeCounter>& one) { return one->index == plate; }));
}

void QSPartWhole::PositionCounters() {
  std::vector<Vec2> spots[] = {GetTrianglePositions(CounterCountOn(0)), GetTrianglePositions(CounterCountOn(1))};
  for (const Ref<PartWholeCounter>& counter : counters) {
    if (counter->index < 0) {
      counter->FlyHome();
      continue;
    }
    counter->FlyTo(counter->LocalPositionOf(*sortingPlates[counter->index]) + spots[counter->index].back());
    spots[counter->index].pop_back();
  }
}

// --- The next question or stage

void QSPartWhole::EndStage(int correctAnswer) {
  if (questionData.d != "skipmc") StartMultipleChoice(correctAnswer);
  else if (questionData.c == "onestage" || isSecondStage) submitStatus = 1;
  else StartSecondStage();
}

void QSPartWhole::StartMultipleChoice(int bond) {
  std::vector<int> options = {bond};
  std::vector<std::string> sentences;
  for (int first : QTemplate::PopulateValues(options, std::min(4, numCounters + 1), 0, numCounters))
    sentences.push_back(fmt::format("{} + {} = {}", first, numCounters - first, numCounters));

  After(1, this, [this, sentences] {
    DOLocalTranslateY(*counterStage->object, 100, 1);
    Tweens::ScaleTo(*counterStage->object, 0.5f, 1);
    Input::IgnorePressesFor(0.5);  // the sums appear where the child may still be trying to move counters
    mcStage->object->SetActive(true);
    mcStage->Fill(sentences, {this, [this](bool isCorrect) { submitStatus = isCorrect ? 1 : -1; }});
    counting::PaintInTileColours(*mcStage);
    Ref<Group> group = mcStage->object->GetOrAdd<Group>();
    group->SetOpacity(0);
    Tweens::FadeTo(*group, 1, 0.5f);
  });
}

// Only allows touches again once the new counters are there. Otherwise, the child could end the stage a second time
// with the old ones, which are still fading.
void QSPartWhole::StartSecondStage() {
  isSecondStage = true;
  for (const Ref<PartWholeCounter>& counter : counters) counter->FlyHome();
  Tweens::FadeTo(*counterGroup, 0, 0.5f).Then(this, [this] {
    for (const Ref<SceneObject>& child : counterGroup->object->Children()) Destroy(*child);
    counters.clear();
    LoadQuestion(Question(questionData));
    counterStage->catchesTouches = true;
    Tweens::FadeTo(*counterGroup, 1, 0.5f);
  });
}
