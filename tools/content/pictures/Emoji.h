// Draws emoji from the installed colour font.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/values/Color.h"

class EmojiFont {
 public:
  EmojiFont();  // throws if the font isn't installed
  // Returns a square picture, from the top row down. Throws if the font doesn't have the emoji.
  std::vector<Color32> Draw(const std::string& emoji, int size) const;

 private:
  struct Opened;
  std::shared_ptr<Opened> font;
};
