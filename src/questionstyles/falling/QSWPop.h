// Words fall down the screen, and the child pops those that are spelt right.
//
// Texts in english: `a` the right words, "said|was"; `b` the wrong ones. Elsewhere the question is the word, and `a`
// holds the wrong ones. Where there are fewer than two of those, more are made up.
#pragma once

#include "core/content/Dictionaries.h"
#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/falling/FallingTiles.h"

class QSWPop : public QuestionStyle {
 public:
  Ref<Dictionaries> dictionaries;
  Ref<SceneObject> tileTemplate;
  Ref<FallingTiles> fallingTiles;
  Ref<AudioSource> correctSelection;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(dictionaries, tileTemplate, fallingTiles, correctSelection)

 private:
  static constexpr float waitTime = 3.5f;
  static constexpr std::array fonts = {"body", "body bold", "title"};

  std::vector<std::string> correctAnswers, incorrectAnswers;
  int tilesLeft = 0;  // right ones

  void ReadWords(const Question& question);
  void PaintInProductColour();
  Task<void> MakeTiles();
  Task<void> MakeUpWrongSpellings();
  bool MayBeShownAsWrong(const std::string& spelling) const;
  void Pop(bool isRight);
};
