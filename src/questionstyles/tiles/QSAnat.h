// The child spells a word with its own letters. With the code "anatwe" three more lie among them.
//
// Texts: `question` is the word.
#pragma once

#include "questionstyles/parts/LetterTiles.h"

class QSAnat : public LetterTiles {
 public:
  Ref<SceneObject> topOffset;  // all tiles and spaces: lower when there is only one row of tiles

  void LoadQuestion(const Question& questionData) override;

  FIELDS(topOffset)
};
