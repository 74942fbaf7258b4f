// The child types a fraction, with or without a whole number before it.
//
// Texts: `a` is the fraction: "3/4", "1 3/4". A number behind an s is given, the others are asked: "1 s3/4". With "="
// in `b`, every equal fraction is right.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/keys/KeypadDone.h"
#include "ui/keys/Keypad.h"

// One of the three numbers.
class QSFractionField : public Component, public HandlesPointerDown {
 public:
  Ref<Graphic> background, face;
  Ref<Text> label;
  Ref<SceneObject> cursor;

  bool IsSelected() const { return isSelected; }
  void SetSelected(bool selected);
  bool IsStatic() const { return isStatic; }  // given, not asked
  void SetStatic(bool given);
  int Target() const { return target; }
  void SetTarget(int number);
  int Number() const;  // what stands in it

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
  Ref<SceneObject> arrow;  // on its key: shows where the next press of it leads. Unturned it points to the left
  Ref<KeypadDone> doneButton;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void SetAnswerText(const std::string& text);  // of the selected field
  void AdvanceInput(int increment);             // 1: on to the next field, -1: back
  Ref<QSFractionField> SelectedField() const { return selectedField; }
  void SetSelectedField(const Ref<QSFractionField>& field);
  void Update() override;

  FIELDS(integer, numerator, denominator, numberpad, arrow, doneButton, answerBox)

 private:
  Ref<QSFractionField> selectedField;
  bool equivalentFractions = false;

  std::vector<Ref<QSFractionField>> Fields() const { return {integer, numerator, denominator}; }
  std::vector<Ref<QSFractionField>> AskedFields() const;
  void ReadFraction(const std::string& text);
  Ref<QSFractionField> FieldAfter(int increment) const;  // in a circle
  void ShowWayOn();
  void EndNumerator();
  void TypeKey(const std::string& key);
  void DeleteLast();
  bool IsEndOfNumber() const;
  void CheckAnswer();
  bool IsRight() const;
};
