// Words fall down the screen, and the child pops those that are spelt right.
//
// Question fields: in English, `a` has the right words, "said|was", and `b` the wrong ones. In spelling, `question` is
// the word, and `a` has the wrong spellings. If there are fewer than two wrong ones, more are made up.
#pragma once

#include "core/content/Dictionaries.h"
#include "questionstyles/falling/FallingTiles.h"
#include "questionstyles/falling/PopStyle.h"

class QSWPop : public PopStyle {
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

  void ReadEnglishWords(const Question& question);
  void ReadSpellings(const Question& question);
  void ApplyProductColours();
  Task<void> MakeTiles();
  Task<void> GenerateMisspellings();
  bool IsUsableMisspelling(const std::string& spelling) const;
};
