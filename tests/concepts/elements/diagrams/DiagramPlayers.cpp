#include "concepts/elements/diagrams/CEClock.h"
#include "concepts/elements/diagrams/CEFractionDiagram.h"
#include "concepts/scrolling/TaskPlayer.h"

class FractionDiagramPlayer : public TaskPlayer {
  void Shade(int parts) {
    Tap(element->object->Get<CEFractionDiagram>()->background);
    Reset();
    for (int shaded = element->record.startingValue; shaded < parts; shaded++) {
      Tap("plusButton");
      app->Wait(0.3);  // or the next tap would be ignored as a double tap
    }
    Check();
  }

  bool AnswerWrong() override {
    const CDElement& record = element->record;
    const int error = record.finalValue > record.startingValue ? -1 : 1;
    Shade(record.finalValue + error);
    return true;
  }
  void AnswerRight() override { Shade(element->record.finalValue); }
};
TASK_PLAYER(FractionDiagramPlayer, "fractionDiagram")

class ClockTaskPlayer : public TaskPlayer {
  CEClock& TaskClock() { return *element->object->Get<CEClock>(); }

  // Returns by how many minutes to turn the clock. If back is shorter, the number is negative.
  int MinutesTo(int time) {
    const bool has24Hours = element->record.showDecimalPoint;
    const int round = has24Hours ? 24 * 60 : 12 * 60;
    const int forwards = ((time - TaskClock().CurrentValue()) % round + round) % round;
    return forwards < round / 2 ? forwards : forwards - round;
  }

  // Uses the hour buttons if the clock has them, and turns the minute hand for the rest.
  void SetHands(int time) {
    Tap(TaskClock().handle->knob);
    const bool hasHourButtons = TaskClock().hourButtonFrame->IsActive();
    if (hasHourButtons) ChangeHours(MinutesTo(time) / 60);
    TurnMinuteHand(MinutesTo(time));
    Check();
  }
  void ChangeHours(int hours) {
    const Ref<SceneObject> button = TaskClock().hourButtonFrame->Find(hours > 0 ? "addHour" : "subtractHour");
    for (int i = 0; i < std::abs(hours); i++) {
      Tap(button);
      app->Wait(0.3);  // or the next tap would be ignored as a double tap
    }
  }
  void TurnMinuteHand(int minutes) {
    int minute = TaskClock().CurrentValue();
    app->Press(TaskClock().handle->knob);
    while (minutes != 0) {
      const int step = std::clamp(minutes, -15, 15);  // in small steps, because the hand goes the shorter way round
      minutes -= step;
      minute += step;
      const float angle = (minute - 0.5f) * std::numbers::pi_v<float> / 30;
      app->MoveTo({*TaskClock().dial, Vec2(std::sin(angle), std::cos(angle)) * 220});
    }
    app->Release();
    app->Settle();
  }

  bool AnswerWrong() override {
    constexpr int oneHour = 60;
    SetHands(element->record.finalValue + oneHour);
    return true;
  }
  void AnswerRight() override { SetHands(element->record.finalValue); }
};
TASK_PLAYER(ClockTaskPlayer, "clock")
