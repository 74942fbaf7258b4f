// The words that have a picture, for the word search and spaceman games.
#pragma once

#include "engine/objects/Component.h"
#include "games/words/WordTable.h"

class WordSearchWords : public Component {
 public:
  wordgames::WordTable words;  // pairs of a word and the name of its picture, without "WS/"

  void LoadWords();
};
