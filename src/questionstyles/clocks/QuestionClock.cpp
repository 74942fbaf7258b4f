#include "questionstyles/clocks/QuestionClock.h"

#include "core/helpers/StringExtensions.h"

COMPONENT(QuestionClock)

clocks::Time clocks::Time::Read(const std::string& text) {
  return {AbsMod(ParseInt(text.substr(0, text.find('|'))), 12), AbsMod(ParseInt(text.substr(text.rfind('|') + 1)), 60)};
}

int clocks::Time::DistanceInMinutes(const Time& other) const {
  const int ahead = AbsMod((hours - other.hours) * 60 + minutes - other.minutes, 720);
  return std::min(ahead, 720 - ahead);
}

void QuestionClock::Show(const clocks::Time& time) {
  minuteHand->SetRotation(360 - 6.f * time.minutes);
  hourHand->SetRotation(-(30 * time.hours + 0.5f * time.minutes));
}
