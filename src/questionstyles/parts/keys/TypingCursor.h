// The blinking line behind the last letter of a typed text. It stands on the text that it follows:
//
//   <text name="answer" align="centre"><use template="questionstyles/TypingCursor"/></text>
#pragma once

#include "engine/drawing/graphics/Group.h"

class TypingCursor : public Component {
 public:
  int charactersBehind = 0;  // a unit that stands behind what is typed

  void Start() override;
  void LateUpdate() override;
};
