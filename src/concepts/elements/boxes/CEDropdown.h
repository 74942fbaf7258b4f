// A sentence with a drop-down list in its blank. The record's first option is right, and each choice is marked straight
// away.
#pragma once

#include "concepts/elements/boxes/InputBox.h"
#include "concepts/elements/text/CEEquationInline.h"
#include "engine/widgets/DropDown.h"

class CEDropdown : public CEEquationInline {
 public:
  static constexpr char placeholderText[] = "???";

  Ref<DropDown> dropdown;
  Ref<InputBox> box;
  Ref<TextGraphic> optionLabel;

  std::string Type() const override { return ConceptConstants::elementDropdown; }
  bool Ungraded() const override { return record.ungraded; }
  bool IsTask() const override { return dropdown->object->ActiveSelf() && !dropdown->Options().empty(); }
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;

  void OnListOpened();
  void OnListClosed();

  FIELDS(dropdown, box, optionLabel)
  ACTIONS(Grade, OnListOpened, OnListClosed)

 private:
  std::string finalValue;  // the right option

  void SetUpOptions();
  float BoxWidth() const;
};
