// A ChoiceModal with a text field. To reject empty input and blocked words, write
//
//   onEditCallback = {this, [this] { DefaultButtonValidation(); }};
//
// and add a Dictionaries component to the layout file.
#pragma once

#include "core/content/Dictionaries.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/fields/CustomTextInputField.h"

class InputModal : public ChoiceModal {
 public:
  Callback<> onEditCallback;  // called when the dialog opens, and whenever the text changes
  OptionalRef<CustomTextInputField> customInputField;
  Ref<Image> inputBorder;
  OptionalRef<Dictionaries> dictionaries;

  void ShowPopup(Content content) override;
  Ref<RichTextField> Input() const { return customInputField ? customInputField->inputField : nullptr; }
  // Disables the primary button for empty input and blocked words. The secondary message must be the warning about
  // blocked words, in a row of its own.
  void DefaultButtonValidation();

  // The layout file calls these.
  void InputEdited() { onEditCallback.Call(); }
  void DisplayInputSelection(bool selected);

  void Start() override;

  FIELDS(customInputField, inputBorder, dictionaries)
  ACTIONS(InputEdited, DisplayInputSelection)
};
