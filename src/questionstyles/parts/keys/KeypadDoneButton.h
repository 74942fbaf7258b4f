// The Done button under the answer of a keypad question: white and grey until there is something to mark, then in the
// question's colour.
#pragma once

#include "engine/text/Text.h"
#include "engine/widgets/Button.h"

class KeypadDoneButton : public Component {
 public:
  Ref<Button> button;
  Ref<Graphic> border;
  Ref<SceneObject> plate;
  Ref<Graphic> tick;
  Ref<Text> label;

  void SetMainColour(const Color& colour);
  void SetReady(bool ready);

  FIELDS(button, border, plate, tick, label)

 private:
  Color mainColour;
};
