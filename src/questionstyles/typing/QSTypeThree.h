// The child looks at a word, covers it and types it three times. Each box tells at once when a letter is wrong.
//
// Texts: `question` is the word.
#pragma once

#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/WordCover.h"
#include "questionstyles/typing/QSTypeThreeAnswer.h"
#include "ui/keys/Keyboard.h"

class QSTypeThree : public QuestionStyle {
 public:
  Ref<AudioSource> type3AudioSource;
  Ref<Button> secondAnswer, thirdAnswer;  // a tap on a box to come is as good as Done
  Ref<Keyboard> keyboard;
  Ref<WordCover> sliderTab;
  std::vector<Ref<QSTypeThreeAnswer>> answers;
  Ref<Graphic> cursor;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void SetAnswerColors();
  void RefreshTextDisplay();
  void AdvanceQuestion();

  FIELDS(type3AudioSource, secondAnswer, thirdAnswer, keyboard, sliderTab, answers, cursor, answerBox)
  ACTIONS(AdvanceQuestion)

 private:
  std::string answer;
  int answerIndex = 0;  // the box that is typed into; 3: all are done

  void LetGoOfCover(bool isCovered);
  void SwitchBoxesToCome(bool on);
  bool IsRightSoFar() const;
  void GoToNextBox();
  void SubmitMistake();
};
