// The child types one number on the keypad.
//
// Question fields: `a` is the answer, up to five characters: "42", "2.5" or "2,5".
#pragma once

#include "engine/drawing/graphics/Graphic.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/keys/KeypadDoneButton.h"
#include "ui/keys/Keypad.h"

class QSEqn : public QuestionStyle {
 public:
  Ref<KeypadDoneButton> doneButton;
  Ref<Keypad> numberpad;
  Ref<Text> answerLabel;
  Ref<Graphic> answerAreaBorder;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void SetAnswerText(const std::string& text);

  FIELDS(doneButton, numberpad, answerLabel, answerAreaBorder, answerBox)

 protected:
  void SetUpKeypad();  // also chooses the question's colours
  virtual void TypeKey(const std::string& key);
  virtual void DeleteLastDigit();
  virtual void CheckAnswer();

 private:
  static constexpr size_t maxLength = 5;

  int colorIndex = 0;
  float correctNumber = 0;
};
