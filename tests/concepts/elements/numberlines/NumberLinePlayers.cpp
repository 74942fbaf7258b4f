#include <map>

#include "concepts/elements/numberlines/CELabelNumberLine.h"
#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/TaskPlayer.h"

class NumberLinePlayer : public TaskPlayer {
 protected:
  const CDElement& Record() const { return element->record; }
  int StepsIn(double distance) const { return std::lround(distance / Fraction::GetDecimalFromFraction(Record().step)); }
  int Goal() const {
    return 1 + StepsIn(Fraction::GetDecimalFromFraction(Record().minTargetValue) -
                       Fraction::GetDecimalFromFraction(Record().firstValue));
  }
  Vec2 Division(int index) const {
    return element->object->Get<CENumberLine>()->divisions.at(index)->object->Position();
  }
  void Begin() {
    Tap({*element->object, element->object->LocalRect().Position() + Vec2(8, element->Height() - 8)});
    Reset();
  }

  bool AnswerWrong() override {
    if (Goal() == Record().startingPosition) return false;
    Begin();
    Check();
    return true;
  }
};

class LabelLinePlayer : public NumberLinePlayer {
  void AnswerRight() override {
    Begin();
    app->Drag(element->object->Get<CELabelNumberLine>()->arrow, Division(Goal()));
    app->Settle();
    Check();
  }
};
TASK_PLAYER(LabelLinePlayer, "labelNumberLine")

class HopLinePlayer : public NumberLinePlayer {
  std::vector<int> ButtonsToPress() const {
    std::map<int, std::vector<int>> ways = {{Record().startingPosition, {}}};
    for (int round = 0; round < Record().numberOfSteps; round++) {
      for (auto [from, way] : std::map(ways)) {
        for (int button = 0; button < std::ssize(Record().hops); button++) {
          const int to = from + StepsIn(Fraction::GetDecimalFromFraction(Record().hops[button]));
          if (to >= 1 && to <= Record().numberOfSteps && ways.emplace(to, way).second) ways[to].push_back(button);
        }
      }
    }
    return ways[Goal()];
  }

  void AnswerRight() override {
    Begin();
    if (Record().freeformHops) app->Drag(Division(Record().startingPosition), Division(Goal()));
    for (int button : ButtonsToPress()) {
      Tap("hop" + std::to_string(button));
      app->Wait(0.3);  // or the next tap would be ignored as a double tap
    }
    Check();
  }
};
TASK_PLAYER(HopLinePlayer, "hopNumberLine")
