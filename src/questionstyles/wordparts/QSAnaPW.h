// The child spells a word by turning one wheel for each letter.
//
// Question fields: `question` is the word. The code "anapwwe" adds three random letters to the wheels.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/PickerWheel.h"
#include "ui/buttons/CTAButton.h"

class QSAnaPW : public QuestionStyle {
 public:
  Ref<CTAButton> doneButton;
  Ref<PickerWheel> initialPickerWheel;  // the others are copies
  Ref<SceneObject> pickerWheelBackground;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void DoneButtonPressed();
  void Update() override;

  FIELDS(doneButton, initialPickerWheel, pickerWheelBackground, answerBox)
  ACTIONS(DoneButtonPressed)

 private:
  struct Wheel {
    Ref<PickerWheel> picker;
    std::string letter;  // the letter that the wheel must show
  };
  std::vector<Wheel> pickerWheels;  // from left to right

  void AddWheels(const std::vector<std::string>& word);
  bool IsCorrect() const;
  Routine CorrectAnimation();
  void Bounce(const Ref<PickerWheel>& wheel);
};
