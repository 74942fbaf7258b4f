// Shows the stars of a game that gives one for every five points, with a ring that fills up towards the next star.
//
//   <use template="games/StarCounter" name="starCounter"/>
#pragma once

#include <array>

#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"

class StarCounter : public Component {
 public:
  // How full the ring is, by score modulo 5. At 0, the score has just earned a star.
  static constexpr std::array<float, 5> progressValues = {1, 0.244f, 0.45f, 0.621f, 0.792f};

  Ref<Text> counterText;
  Ref<Image> star;  // the ring

  void ResetCounter();
  void UpdateCounter(int starsEarned, int totalScore);

  FIELDS(counterText, star)

 private:
  Routine emptying;

  Routine EmptyAfterDelay();
};
