// A short celebration that plays whenever its object is shown.
//
//   <object name="fireworks" component="Fireworks" fireworks="fireworks/*" active="no"> <image/> <image/>
//     <list field="fireworkSprites"><item picture="fireworks/1"/>…</list>
#pragma once

#include <vector>

#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"

struct FireworkSprite {
  Picture picture;
  RECORD(picture)
};

class Fireworks : public Component {
 public:
  std::vector<Ref<Image>> fireworks;
  std::vector<FireworkSprite> fireworkSprites;  // the frames of one burst

  void OnEnable() override { Play(); }

  FIELDS(fireworks, fireworkSprites)

 private:
  Routine Play();  // stops when the object is hidden
};
