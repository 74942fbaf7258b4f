#include "exercise/Fireworks.h"

#include "engine/tasks/Waits.h"

COMPONENT(Fireworks)

Routine Fireworks::Play() {
  constexpr int burstCount = 4;
  for (int burst = 0; burst < burstCount; ++burst) {
    for (const FireworkSprite& frame : fireworkSprites) {
      for (const Ref<Image>& firework : fireworks) firework->SetPicture(frame.picture);
      co_await Seconds(0.1);
    }
    co_await Seconds(0.5);
  }
}
