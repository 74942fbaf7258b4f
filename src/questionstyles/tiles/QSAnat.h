// The child spells a word from its letters. With the code "anatwe", there are three extra random letters.
//
// Question fields: `question` is the word.
#pragma once

#include "questionstyles/tiles/LetterTiles.h"

class QSAnat : public LetterTiles {
 public:
  Ref<SceneObject> topOffset;  // all tiles and spaces; moved down if there's only one row of tiles

  void LoadQuestion(const Question& questionData) override;

  FIELDS(topOffset)
};
