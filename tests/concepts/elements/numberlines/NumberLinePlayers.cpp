#include <map>

#include "concepts/elements/numberlines/CELabelNumberLine.h"
#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/TaskPlayer.h"

class NumberLinePlayer : public TaskPlayer {
 protected:
  const CDElement& Record() const { return element->record; }
  static double NumberIn(const std::string& text) { return Fraction::GetDecimalFromFraction(text); }
  int StepsIn(double distance) const { return std::lround(distance / NumberIn(Record().step)); }
  // Returns the index of the division that the child has to reach. The first value is at division 1.
  int Goal() const { return 1 + StepsIn(NumberIn(Record().minTargetValue) - NumberIn(Record().firstValue)); }
  Vec2 PositionOf(int division) const {
    return element->object->Get<CENumberLine>()->divisions.at(division)->object->Position();
  }
  void SelectAndReset() {
    Tap({*element->object, element->object->LocalRect().Position() + Vec2(8, element->Height() - 8)});
    Reset();
  }

  bool AnswerWrong() override {
    if (Goal() == Record().startingPosition) return false;
    SelectAndReset();
    Check();
    return true;
  }
};

class LabelLinePlayer : public NumberLinePlayer {
  void AnswerRight() override {
    SelectAndReset();
    app->Drag(element->object->Get<CELabelNumberLine>()->arrow, PositionOf(Goal()));
    app->Settle();
    Check();
  }
};
TASK_PLAYER(LabelLinePlayer, "labelNumberLine")

class HopLinePlayer : public NumberLinePlayer {
  // Finds the shortest way to the goal. After each round, `buttonsTo` has all divisions that one more hop can reach.
  std::vector<int> ButtonsToPress() const {
    std::map<int, std::vector<int>> buttonsTo = {{Record().startingPosition, {}}};
    for (int round = 0; round < Record().numberOfSteps; round++) {
      for (const auto& [start, buttons] : std::map(buttonsTo)) {
        for (int button = 0; button < std::ssize(Record().hops); button++) {
          const int end = start + StepsIn(NumberIn(Record().hops[button]));
          const bool isOnLine = end >= 1 && end <= Record().numberOfSteps;
          if (!isOnLine || buttonsTo.contains(end)) continue;
          buttonsTo[end] = buttons;
          buttonsTo[end].push_back(button);
        }
      }
    }
    return buttonsTo[Goal()];
  }

  void AnswerRight() override {
    SelectAndReset();
    if (Record().freeformHops) app->Drag(PositionOf(Record().startingPosition), PositionOf(Goal()));
    for (int button : ButtonsToPress()) {
      Tap("hop" + std::to_string(button));
      app->Wait(0.3);  // or the next tap would be ignored as a double tap
    }
    Check();
  }
};
TASK_PLAYER(HopLinePlayer, "hopNumberLine")
