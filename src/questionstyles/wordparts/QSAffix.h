// The child picks the prefix or the suffix that belongs to a word.
//
// Question fields: `question` is the word, and `a` has the affixes, separated by bars, the right one first.
#pragma once

#include "engine/text/Text.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/buttons/CTAButton.h"

class QSAffix : public QuestionStyle {
 public:
  Ref<CTAButton> doneButton;
  Ref<SceneObject> tileTemplate;
  Ref<Text> wordLabel;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer();

  FIELDS(doneButton, tileTemplate, wordLabel, answerBox)
  ACTIONS(CheckAnswer)

 private:
  enum class TileLook { Normal, Chosen, Disabled };

  std::vector<Ref<SceneObject>> tiles;
  std::vector<std::string> affixes;  // in the order of the tiles
  std::string baseWord, correctAffix;
  std::optional<std::string> selectedContent;
  bool isPrefix = false;

  void AddTiles();
  void Choose(const std::string& affix);
  void SetTileLook(SceneObject& tile, TileLook look);
  std::string WithAffix(const std::string& affix) const { return isPrefix ? affix + baseWord : baseWord + affix; }
};
