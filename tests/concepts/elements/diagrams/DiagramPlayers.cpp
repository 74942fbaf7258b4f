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
    Shade(record.finalValue + (record.finalValue > record.startingValue ? -1 : 1));
    return true;
  }
  void AnswerRight() override { Shade(element->record.finalValue); }
};
TASK_PLAYER(FractionDiagramPlayer, "fractionDiagram")

class ClockTaskPlayer : public TaskPlayer {
  // Uses the hour buttons if the clock has them, and turns the minute hand for the rest.
  void SetHands(int time) {
    Ref<CEClock> clock = element->object->Get<CEClock>();
    const int day = element->record.showDecimalPoint ? 1440 : 720;
    auto wayLeft = [&] { return ((time - clock->CurrentValue()) % day + day + day / 2) % day - day / 2; };
    Tap(clock->handle->knob);
    for (int hours = wayLeft() / 60; hours != 0 && clock->hourButtonFrame->IsActive(); hours += hours > 0 ? -1 : 1)
      Tap(clock->hourButtonFrame->Find(hours > 0 ? "addHour" : "subtractHour"));
    int minute = clock->CurrentValue(), left = wayLeft();
    app->Press(clock->handle->knob);
    while (left != 0) {
      const int turn = std::clamp(left, -15, 15);
      left -= turn;
      minute += turn;
      const float angle = (minute - 0.5f) * std::numbers::pi_v<float> / 30;
      app->MoveTo({*clock->dial, Vec2(std::sin(angle), std::cos(angle)) * 220});
    }
    app->Release();
    app->Settle();
    Check();
  }

  bool AnswerWrong() override {
    SetHands(element->record.finalValue + 60);
    return true;
  }
  void AnswerRight() override { SetHands(element->record.finalValue); }
};
TASK_PLAYER(ClockTaskPlayer, "clock")
