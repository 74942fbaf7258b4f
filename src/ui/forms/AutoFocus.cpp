#include "ui/dialogs/ModalBackdrop.h"
#include "ui/fields/CustomTextInputField.h"

// Marks the first field of a form. With a real keyboard, it gets the focus when the form appears, or on Tab if no field
// has the focus. If the form appears with a name already filled in, the next field gets the focus instead.
//
//   <use template="ui/CustomTextInputField" name="email"><component type="AutoFocus"/></use>
class AutoFocus : public Component {
 public:
  void OnEnable() override { hasJustAppeared = !TouchScreenKeyboard::IsSupported(); }

  void Update() override {
    const bool isWanted = hasJustAppeared || (!Input::Focus() && Input::WasKeyPressed(Key::Tab));
    if (!isWanted || ModalBackdrop::Covers(*object)) return;
    const CustomTextInputField& first = *object->Get<CustomTextInputField>();
    const bool isRemembered = hasJustAppeared && first.nextField && !first.inputField->GetText().empty();
    TextField& field = isRemembered ? *first.nextField : *first.inputField;
    field.BeginEditing();
    if (field.IsEditing()) hasJustAppeared = false;
  }

 private:
  bool hasJustAppeared = false;
};
COMPONENT(AutoFocus)
