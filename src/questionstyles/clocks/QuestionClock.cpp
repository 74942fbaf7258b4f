#include "questionstyles/clocks/QuestionClock.h"

#include "core/helpers/StringExtensions.h"

COMPONENT(QuestionClock)

clocks::Time clocks::Time::Read(const std::string& text) {
  const int hours = ParseInt(text.substr(0, text.find('|')));
  const int minutes = ParseInt(text.substr(text.rfind('|') + 1));
  return {AbsMod(hours, 12), AbsMod(minutes, 60)};
}

int clocks::Time::DistanceInMinutes(const Time& other) const {
  constexpr int fullCircle = 12 * 60;
  const int difference = (hours - other.hours) * 60 + minutes - other.minutes;
  const int clockwise = AbsMod(difference, fullCircle);
  return std::min(clockwise, fullCircle - clockwise);
}

void QuestionClock::Show(const clocks::Time& time) {
  minuteHand->SetRotation(360 - 6.f * time.minutes);
  hourHand->SetRotation(-(30 * time.hours + 0.5f * time.minutes));
}
