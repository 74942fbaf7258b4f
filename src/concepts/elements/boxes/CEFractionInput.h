// Boxes for a fraction or a mixed number. The child fills some of them in, the others show a fixed number.
#pragma once

#include <array>

#include "concepts/scrolling/Element.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"

class CFTableCell;

class FractionInputField : public Component, public HandlesPointerClick {
 public:
  static constexpr size_t maxDigits = 4;

  Ref<UIRoundedRect> background, outline;
  Ref<Text> label;
  Ref<SceneObject> caret;
  int value = 0;              // the fixed number, or the one that the child should type
  bool pendingReset = false;  // after a wrong answer, the field is cleared when it's next selected

  void SetUp(int number, bool isEditable);
  bool IsStatic() const { return isStatic || !object->ActiveSelf(); }
  int EnteredValue() const;
  bool IsEmpty() const { return label->GetText().empty(); }

  void AppendValue(char digit);
  void RemoveValue();
  void Clear();
  void SetSelected(bool isSelected);
  void ShowResultColor(const Color& fill);

  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(background, outline, label, caret)

 private:
  bool isStatic = false;

  void ClearResult();
  void ShowText(const std::string& digits);
};

class CEFractionInput : public Element, public HandlesPointerClick {
 public:
  Ref<FractionInputField> integer, numerator, denominator;
  Ref<Graphic> outline, icon;
  Ref<Image> sign;
  Picture unansweredSign, correctSign, incorrectSign;
  Ref<FractionInputField> selectedField;

  std::string Type() const override { return ConceptConstants::elementFractionInput; }
  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  bool IsStatic() const override { return EditableFields().empty(); }
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  void SelectInput() override;

  void Select(FractionInputField& field);  // ignores fields with a fixed number
  void Deselect();
  void SwitchInput(int offset);
  void AppendDigit(char digit);
  void DeleteLastDigit();

  void Update() override;
  void OnPointerClick(const PointerEvent& event) override { SelectInput(); }

  FIELDS(integer, numerator, denominator, outline, icon, sign, unansweredSign, correctSign, incorrectSign)

 private:
  std::array<Ref<FractionInputField>, 3> Fields() const { return {integer, numerator, denominator}; }
  std::vector<Ref<FractionInputField>> EditableFields() const;
  void SetUpFields();
  void FitToPanel(const CFTableCell& cell);
  bool IsCorrect() const;
  void SetOutlineAndIcon(const Color& outlineColor, const Color& iconColor, const Picture& picture);
  void SwitchToDenominator();
  void MoveTypedDigitsToNumerator();
  void HandleKeyboardInput();
};
