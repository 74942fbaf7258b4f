// The title of the current song. It scrolls from right to left, and pauses for a second in the middle.
#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class JukeboxNowPlayingText : public Component {
 public:
  static constexpr float songTitleSpeed = 150;

  void SetText(const std::string& text);
  void ResetText();
  void StartTextAnimation();  // call this when the text appears, too, because hidden texts don't scroll

 private:
  float distanceToMove = 0;
  bool scrollText = false;  // true for a song's title
  Routine animation;

  Routine SongTitleAnimation();
};
