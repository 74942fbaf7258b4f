// A word stands in the spaces, and the child changes it into another form: "jump" into "jumped", "do not" into "don't".
//
// Texts: `question` is the word, `a` the new one behind a mark: "ed|jumped", "apos|don't".
#pragma once

#include "questionstyles/parts/LetterTiles.h"

class QSAdd : public LetterTiles {
 public:
  void LoadQuestion(const Question& questionData) override;

 private:
  void PutIn(const Letters& word);
};
