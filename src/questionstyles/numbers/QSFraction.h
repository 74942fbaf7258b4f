// The child types a fraction, with or without a whole number before it.
//
// Question fields: `a` is the fraction, "3/4" or "1 3/4". Numbers after an s are given, and the child types the others:
// "1 s3/4". If `b` contains "=", equivalent fractions are accepted, too.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/keys/KeypadDoneButton.h"
#include "ui/keys/Keypad.h"

// One of the three numbers of the fraction.
class QSFractionField : public Component, public HandlesPointerDown {
 public:
  Ref<Graphic> background, face;
  Ref<Text> label;
  Ref<SceneObject> cursor;

  bool IsSelected() const { return isSelected; }
  void SetSelected(bool selected);
  bool IsStatic() const { return isStatic; }  // given, so the child doesn't type it
  void SetStatic(bool given);
  int Target() const { return target; }
  void SetTarget(int number);
  void ResetText();  // shows the number if it's given, and otherwise removes what was typed
  int Number() const;

  void OnPointerDown(const PointerEvent& event) override;

  FIELDS(background, face, label, cursor)

 private:
  bool isSelected = false, isStatic = false;
  int target = 0;
};

class QSFraction : public QuestionStyle {
 public:
  Ref<QSFractionField> integer, numerator, denominator;
  Ref<Keypad> numberpad;
  Ref<SceneObject> arrow;  // shows on the "next field" key where that field is; unrotated, it points left
  Ref<KeypadDoneButton> doneButton;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void SetAnswerText(const std::string& text);  // sets the selected field's text
  void AdvanceInput(int increment);             // 1: to the next field, -1: to the previous one
  Ref<QSFractionField> SelectedField() const { return selectedField; }
  void SetSelectedField(const Ref<QSFractionField>& field);
  void Update() override;

  FIELDS(integer, numerator, denominator, numberpad, arrow, doneButton, answerBox)

 private:
  Ref<QSFractionField> selectedField;
  bool equivalentFractions = false;

  std::vector<Ref<QSFractionField>> Fields() const { return {integer, numerator, denominator}; }
  std::vector<Ref<QSFractionField>> EditableFields() const;
  void ReadFraction(const std::string& text);
  Ref<QSFractionField> EditableFieldAtOffset(int offset) const;  // wraps around
  void UpdateArrow();
  void SwitchToDenominator();
  void TypeKey(const std::string& key);
  void DeleteLastDigit();
  void UpdateDoneButton();
  bool IsReturnPressedWhileIncomplete() const;
  void LeaveFieldOnReturn();
  void CheckAnswer();
  bool IsCorrect() const;
};
