#include "core/helpers/StringExtensions.h"
#include "engine/text/Text.h"
#include "questionstyles/StylePlayer.h"

namespace {

class ClockPlayer : public StylePlayer {
  void AnswerRight() override { SetHands(Asked()); }
  bool AnswerWrong() override {
    SetHands(Asked() + 15);
    return true;
  }

  int Asked() const {
    return ParseInt(row.a.substr(0, row.a.find('|'))) * 60 + ParseInt(row.a.substr(row.a.find('|') + 1));
  }

  // Reads the current time from the hour hand, and turns the shorter way.
  void SetHands(int minutes) {
    const float shown = std::round((360 - Shown("hourHand")->Rotation()) * 2);
    const float way = std::remainder(minutes - shown, 720.f);
    const int steps = std::max(1, int(std::ceil(std::abs(way) / 5)));
    std::vector<Hand::Target> stroke = {Shown("grip")};
    for (int i = 1; i <= steps; ++i) {
      const float angle = (shown + way * i / steps) * std::numbers::pi_v<float> / 30;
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

  void Fill(int offBy) {
    const char* numerals[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"};
    for (const std::string& blank : Chars::Split(row.a, ",")) {
      const int hour = std::clamp(ParseInt(blank), 1, 12), typed = (hour - 1 + offBy) % 12;
      const Ref<SceneObject> segment = Shown("labels/" + std::to_string(hour));
      Press(*segment);
      DeleteOnKeypad(int(segment->GetInSubtree<Text>()->GetText().size()));
      for (char key : row.c == "roman" ? numerals[typed] : std::to_string(typed + 1)) {
        Press(*segment);  // selects the blank again, because the caret moves on when it's full
        TypeOnKeypad({key});
      }
    }
    PressDone();
  }
};
STYLE_PLAYER(ClockAddPlayer, "clockadd")

}  // namespace
