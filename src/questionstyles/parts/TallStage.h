// The second form of a question style: beside a large picture in a narrow window, its parts stand one below the other.
// Each part that has a place of its name here moves there.
//
//   <object name="tallStage" component="TallStage" size="928 800" active="no">
//     <object name="trueButton" anchor="top" size="800 360"/> …
//   </object>
#pragma once

#include "engine/objects/Component.h"
#include "ui/Callback.h"

class TallStage : public Component {
 public:
  Callback<bool> onChange;  // for parts that the style makes itself

  // After the room of the whole style has got this stage's size, or its own again.
  void SetTaken(bool taken);

 private:
  bool isTaken = false;
};
