// The face and the hands that both clock styles share. Each style has its own hour numbers.
#pragma once

#include <array>
#include <string>

#include "engine/objects/Component.h"

namespace clocks {

inline const std::array<std::string, 12> romanValues = {"I",   "II",   "III", "IV", "V",  "VI",
                                                        "VII", "VIII", "IX",  "X",  "XI", "XII"};

constexpr int AbsMod(int value, int modulus) { return (value % modulus + modulus) % modulus; }

struct Time {
  int hours = 0, minutes = 0;  // hour 0 is twelve o'clock

  static Time Read(const std::string& text);       // "3|30"
  int DistanceInMinutes(const Time& other) const;  // returns the shorter way round the clock, 0 to 360
};

}  // namespace clocks

class QuestionClock : public Component {
 public:
  Ref<SceneObject> hourHand, minuteHand;

  void Show(const clocks::Time& time);

  FIELDS(hourHand, minuteHand)
};
