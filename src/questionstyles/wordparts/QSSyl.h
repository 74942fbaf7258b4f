// The child cuts a word into syllables with downward strokes.
//
// Question fields: `question` is the word, and `a` has its accepted splits: "but|ter,butt|er".
#pragma once

#include <set>

#include "engine/drawing/graphics/Line.h"
#include "engine/input/Pointer.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/buttons/CTAButton.h"

class QSSyl : public QuestionStyle {
 public:
  Ref<CTAButton> doneButton, resetButton;
  Ref<SceneObject> canvas;         // catches the strokes
  Ref<SceneObject> scalingCanvas;  // scaled down for long words
  Ref<Image> tileTemplate;
  Ref<Text> wordLabel;  // has a blank before, between and after the letters
  Ref<Line> line;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void DoneButtonPressed();
  void ResetButtonPressed();
  std::vector<std::string> Syllables() const;  // returns the pieces into which the child has cut the word

  FIELDS(doneButton, resetButton, canvas, scalingCanvas, tileTemplate, wordLabel, line, answerBox)
  ACTIONS(DoneButtonPressed, ResetButtonPressed)

 private:
  using Split = std::vector<std::string>;
  std::string baseWord;
  std::vector<Split> possibleAnswers;
  std::set<int> selectionIndexes;  // number of letters before each cut; once there is a cut, also the word's length
  std::vector<Ref<Image>> tiles;
  Tween fading;  // fades out the last stroke

  void ReadAcceptedSplits(const Question& question);
  void ShowWord();
  void DrawStroke(const PointerEvent& event);
  void EndStroke(const PointerEvent& event);
  void Cut(int afterLetters);
  void SelectionTileAssigner();  // redraws the coloured tiles behind the syllables
  void AddTile(float left, float right);
  float CutPosition(int afterLetters) const;
  Split AnswerToCompareWith(const Split& syllables) const;
  void ResetAfterWrong(const Split& correctSyllables);
};
