// Base of the styles in which the child pops the right ones among falling tiles.
#pragma once

#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"

class PopStyle : public QuestionStyle {
 protected:
  int tilesLeft = 0;  // right tiles that are still to be popped

  // Marks a wrong tile as a mistake, and the answer as right once no right tile is left.
  void Pop(bool isCorrect, const Ref<AudioSource>& sound);
};
