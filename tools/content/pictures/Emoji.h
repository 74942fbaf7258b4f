// Draws emoji from the installed colour font.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/values/Color.h"

class EmojiFont {
 public:
  EmojiFont();  // throws when the font is not installed
  // A square picture, top row first. Throws when the font lacks the emoji.
  std::vector<Color32> Draw(const std::string& emoji, int size) const;

 private:
  struct Opened;
  std::shared_ptr<Opened> font;
};
