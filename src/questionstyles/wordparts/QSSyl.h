// The child cuts a word into syllables with downward strokes.
//
// Texts: `question` is the word, `a` its accepted splits: "but|ter,butt|er".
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
  Ref<SceneObject> canvas;         // takes the strokes
  Ref<SceneObject> scalingCanvas;  // smaller for a long word
  Ref<Image> tileTemplate;
  Ref<Text> wordLabel;  // a blank before, between and behind the letters
  Ref<Line> line;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void DoneButtonPressed();
  void ResetButtonPressed();
  std::vector<std::string> Syllables() const;  // as they are cut now

  FIELDS(doneButton, resetButton, canvas, scalingCanvas, tileTemplate, wordLabel, line, answerBox)
  ACTIONS(DoneButtonPressed, ResetButtonPressed)

 private:
  using Split = std::vector<std::string>;
  std::string baseWord;
  std::vector<Split> possibleAnswers;
  std::set<int> selectionIndexes;  // after so many letters a syllable ends; the end of the word too, once it is cut
  std::vector<Ref<Image>> tiles;
  Tween fading;  // of the last stroke

  void ReadSplits(const Question& question);
  void DrawStroke(const PointerEvent& event);
  void EndStroke(const PointerEvent& event);
  void Cut(int afterLetters);
  void SelectionTileAssigner();
  void ResetAfterWrong(const Split& correctList);
};
