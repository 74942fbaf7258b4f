// The child types a word or a short answer. In spelling it can be seen in a sentence at the same time.
//
// Texts: `a` holds the answers, with bars between them. In spelling the answer is `question`, and `d` a sentence with
// it.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/keys/Keyboard.h"

class QSTypeTe : public QuestionStyle {
 public:
  Ref<Keyboard> keyboard;
  Ref<Text> hiddenAnswer;   // what is typed: measures it
  Ref<Text> visibleAnswer;  // the same, smaller when it is too long
  Ref<SceneObject> cursor;
  Ref<SceneObject> maxWidth;                  // as wide as the box may grow
  Ref<Graphic> answerBackShadow, answerBack;  // the ring of the box, and what lies inside it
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
  float defaultWidth = 0;    // of the box
  bool overflowing = false;  // the text is too long for the box and is made smaller

  void ShowExampleSentence(const std::string& sentence, const std::string& word);
  void UpdateLabel();
  void FitInBox();
  int LengthOfLongestAnswer() const;
  void CheckAnswer();
  void ShowRight();
  void SubmitMistake();
};
