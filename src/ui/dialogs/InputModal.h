// A ChoiceModal with a text field. Dialogs that refuse an empty text and blocked words say
//
//   onEditCallback = {this, [this] { DefaultButtonValidation(); }};
//
// and have a Dictionaries component in their layout file.
#pragma once

#include "core/content/Dictionaries.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/fields/CustomTextInputField.h"

class InputModal : public ChoiceModal {
 public:
  Callback<> onEditCallback;  // when it opens, and whenever the text changes
  Optional<CustomTextInputField> customInputField;
  Ref<Image> inputBorder;
  Optional<Dictionaries> dictionaries;

  void ShowPopup(Content content) override;
  Ref<RichTextField> Input() const { return customInputField ? customInputField->inputField : nullptr; }
  // The secondary message is the warning of a blocked word. It has a row of its own.
  void DefaultButtonValidation();

  // Bound in the layout file.
  void InputEdited() { onEditCallback.Call(); }
  void DisplayInputSelection(bool selected);

  void Start() override;

  FIELDS(customInputField, inputBorder, dictionaries)
  ACTIONS(InputEdited, DisplayInputSelection)
};
