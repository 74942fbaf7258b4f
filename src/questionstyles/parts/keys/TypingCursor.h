// The blinking cursor after the last typed letter. Put it inside the text element:
//
//   <text name="answer" align="centre"><use template="questionstyles/TypingCursor"/></text>
#pragma once

#include "engine/drawing/graphics/Group.h"

class TypingCursor : public Component {
 public:
  int trailingCharacters = 0;  // characters after the cursor, such as a unit

  void Start() override;
  void LateUpdate() override;
};
