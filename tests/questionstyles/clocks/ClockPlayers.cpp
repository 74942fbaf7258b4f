#include "core/helpers/StringExtensions.h"
#include "engine/text/Text.h"
#include "questionstyles/StylePlayer.h"

namespace {

class ClockPlayer : public StylePlayer {
  void AnswerRight() override { SetHands(AskedMinutes()); }
  bool AnswerWrong() override {
    SetHands(AskedMinutes() + 15);
    return true;
  }

  // The row has hours and minutes, such as "3|30". All times are in minutes since twelve o'clock.
  int AskedMinutes() const {
    const size_t bar = row.a.find('|');
    return ParseInt(row.a.substr(0, bar)) * 60 + ParseInt(row.a.substr(bar + 1));
  }
  float ShownMinutes() const {
    constexpr float minutesPerDegree = 2;  // of the hour hand
    return std::round((360 - Shown("hourHand")->Rotation()) * minutesPerDegree);
  }

  // Drags the minute hand round the clock face, in the direction that's shorter.
  void SetHands(int minutes) {
    const float start = ShownMinutes();
    const float change = std::remainder(minutes - start, 720.f);
    const int steps = std::max(1, int(std::ceil(std::abs(change) / 5)));
    std::vector<Hand::Target> stroke = {Shown("grip")};
    for (int step = 1; step <= steps; ++step) {
      const float angle = (start + change * step / steps) * std::numbers::pi_v<float> / 30;
      stroke.emplace_back(*Shown("clock"), Vec2(std::sin(angle), std::cos(angle)) * 120);
    }
    hand->Stroke(stroke);
    PressDone();
  }
};
STYLE_PLAYER(ClockPlayer, "clock")

class ClockAddPlayer : public StylePlayer {
  void AnswerRight() override { Fill(0); }
  bool AnswerWrong() override {
    Fill(1);
    return true;
  }

  // Fills in the blanks. `offBy` is added to each hour.
  void Fill(int offBy) {
    for (const std::string& blank : Chars::Split(row.a, ",")) {
      const int hour = std::clamp(ParseInt(blank), 1, 12);
      const int typedHour = (hour - 1 + offBy) % 12 + 1;
      const Ref<SceneObject> segment = Shown("labels/" + std::to_string(hour));
      Press(*segment);
      DeleteOnKeypad(int(segment->GetInSubtree<Text>()->GetText().size()));
      for (char key : WriteHour(typedHour)) {
        Press(*segment);  // selects the blank again, because the caret moves on when it's full
        TypeOnKeypad({key});
      }
    }
    PressDone();
  }
  std::string WriteHour(int hour) const {
    const char* numerals[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"};
    return row.c == "roman" ? numerals[hour - 1] : std::to_string(hour);
  }
};
STYLE_PLAYER(ClockAddPlayer, "clockadd")

}  // namespace
