// A value in a panel of the toolbox. What a tap or a drop does is the matter of the focused element:
// Element::ValueTapped and ValueDropped.
#pragma once

#include "engine/input/Pointer.h"
#include "engine/text/formulas/FormulaText.h"

// The copy of a button that follows the finger or flies to its place.
class TBItem;

class TBButton : public Component {
 public:
  Optional<FormulaText> text;
  int buttonIndex = 0;
  bool selected = false;

  bool Interactable() const { return interactable; }
  void SetInteractable(bool on);
  const std::string& PlainText() const { return plainText; }
  void SetPlainText(const std::string& value);
  void SetButtonText(const std::string& value);  // with the unit of the focused bar model

  FIELDS(text, buttonIndex)

 private:
  bool interactable = true;
  std::string plainText;
};
