// Lets a layout file colour the text on the same object: click="caption.ChangeTextColor(#0072E4)"
#pragma once

#include <string>

#include "engine/text/Text.h"

class ChangeColour : public Component {
 public:
  void ChangeTextColor(const std::string& hexValue) { Paint(*object->Get<Text>(), hexValue); }
  static void Paint(Graphic& graphic, const std::string& colour);  // ignores invalid colours

  ACTIONS(ChangeTextColor)
};
