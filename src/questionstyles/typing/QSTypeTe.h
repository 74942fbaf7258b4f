// The child types a word or a short answer. In spelling, a sentence can show the typed word in its gap.
//
// Question fields: `a` has the accepted answers, separated by bars. In spelling, the answer is `question`, and `d` is a
// sentence that contains it.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/keys/Keyboard.h"

class QSTypeTe : public QuestionStyle {
 public:
  Ref<Keyboard> keyboard;
  Ref<Text> hiddenAnswer;   // what the child types, at full size; invisible, used to measure the text
  Ref<Text> visibleAnswer;  // shows the same text, smaller if it's too long
  Ref<SceneObject> cursor;
  Ref<SceneObject> maxWidth;                  // as wide as the box can get
  Ref<Graphic> answerBackShadow, answerBack;  // the ring and the inside of the box
  Ref<AnswerBox> answerBox;

  Ref<SceneObject> answers;  // the box and the sentence
  Ref<SceneObject> exampleSentence;
  Ref<Text> exampleSentenceStart, exampleAnswer, exampleSentenceEnd;
  Ref<Graphic> exampleAnswerBack;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(keyboard, hiddenAnswer, visibleAnswer, cursor, maxWidth, answerBackShadow, answerBack, answerBox, answers,
         exampleSentence, exampleSentenceStart, exampleAnswer, exampleSentenceEnd, exampleAnswerBack)

 private:
  std::vector<std::string> correctAnswers;
  float defaultWidth = 0;    // the box's width before it grows
  bool overflowing = false;  // the text is too long for the box, so it's made smaller

  void SetUpExampleSentence(const std::string& sentence, const std::string& word);
  void UpdateLabel();
  void FitAnswerInBox();
  int LengthOfLongestAnswer() const;
  void CheckAnswer();
  void ShowAsCorrect();
};
