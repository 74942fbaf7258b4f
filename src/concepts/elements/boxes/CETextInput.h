// A box for typing a number: on its own, in a cell of a table, or in the blank of a sentence.
#pragma once

#include "concepts/elements/boxes/InputBox.h"
#include "concepts/elements/boxes/TypedNumber.h"
#include "concepts/elements/text/CEEquationInline.h"

class CETextInputInline;

class CETextInput : public Element, public HandlesPointerClick {
 public:
  static constexpr float minWidth = 100, textInputRectPadding = 16;
  static constexpr char textInputPlaceholder[] = "???";

  Ref<InputBox> box;
  Ref<SceneObject> caret;
  Ref<CETextInputInline> sentence;                      // the sentence that contains the box, if any
  int maxValue = ConceptConstants::maxTextInputDigits;  // how many digits the child can type

  std::string Type() const override { return ConceptConstants::elementTextInput; }
  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  void SetHeight(float height) override { object->SetHeight(std::ceil(height)); }
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  void SelectInput() override;
  void Deselect();  // keeps the tick or cross
  bool IsSelected() const { return caret->ActiveSelf(); }

  const std::string& Shown() const { return box->label->GetText(); }
  std::string DecimalSeparator() const;
  void AppendValue(const std::string& value);  // a digit, "-" or the decimal separator
  void RemoveValue();
  void SwitchInput(int offset);

  void Update() override;
  void OnPointerClick(const PointerEvent& event) override { SelectInput(); }

  FIELDS(box, caret)

 private:
  // Without group separators, but with the lesson's own decimal separator: "1234.5", or in Spanish, "1234,5". Empty if
  // the record's values are invalid.
  std::string startingValue, finalValue;
  bool textToReset = false;  // after a wrong answer, the next key replaces the text

  TypedNumber Number() const;
  void ReadValuesFromRecord();
  void ShowText(const std::string& shown);
  void ShowStartingValue();
  void SetSelectedState();
  void HandleKeyboardInput();
};

class CETextInputInline : public CEEquationInline {
 public:
  Ref<CETextInput> textInput;

  std::string Type() const override { return ConceptConstants::elementTextInputInline; }
  bool Ungraded() const override { return record.ungraded; }
  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  void SetUpProperties() override;
  void Grade() override { textInput->Grade(); }
  void Reset() override { textInput->Reset(); }
  void SelectInput() override { textInput->SelectInput(); }

  FIELDS(textInput)
};
