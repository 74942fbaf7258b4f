// The words that have a picture, for the word search and the spaceman.
#pragma once

#include "engine/objects/Component.h"
#include "games/words/WordTable.h"

class WordSearchWords : public Component {
 public:
  wordgames::WordTable words;  // each with its picture's name below "WS/"

  void LoadWords();
};
