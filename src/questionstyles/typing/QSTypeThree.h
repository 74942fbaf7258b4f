// The child looks at a word, covers it and types it three times. Each box shows straight away if a letter is wrong.
//
// Question fields: `question` is the word.
#pragma once

#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/typing/QSTypeThreeAnswer.h"
#include "questionstyles/typing/WordCover.h"
#include "ui/keys/Keyboard.h"

class QSTypeThree : public QuestionStyle {
 public:
  Ref<AudioSource> type3AudioSource;
  Ref<Button> secondAnswer, thirdAnswer;  // tapping a later box does the same as Done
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
  int answerIndex = 0;  // the box that the child is typing into, or 3 when all are done

  void OnCoverReleased(bool isCovered);
  void SetNextBoxesEnabled(bool on);
  bool IsCorrectSoFar() const;
  void GoToNextBox();
  void SubmitMistake();
};
