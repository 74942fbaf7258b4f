// The spaces start with a word, which the child changes into another form: "jump" into "jumped", "do not" into "don't".
//
// Question fields: `question` is the word. `a` has a code for the kind of change, and the new form: "ed|jumped",
// "apos|don't".
#pragma once

#include "questionstyles/tiles/LetterTiles.h"

class QSAdd : public LetterTiles {
 public:
  void LoadQuestion(const Question& questionData) override;

 private:
  void PlaceLetters(const Letters& word);
};
