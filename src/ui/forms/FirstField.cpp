#include "ui/dialogs/CoversScreen.h"
#include "ui/fields/CustomTextInputField.h"

// Where the typing of a form begins: with real keys, one types at once, and Tab comes back here. After a name
// that is filled in already, it begins in the next field.
//
//   <use template="ui/CustomTextInputField" name="email"><component type="FirstField"/></use>
class FirstField : public Component {
 public:
  void OnEnable() override { hasJustAppeared = !TouchScreenKeyboard::IsSupported(); }

  void Update() override {
    const bool isWanted = hasJustAppeared || (!Input::Focus() && Input::IsKeyDown(Key::Tab));
    if (!isWanted || CoversScreen::Covers(*object)) return;
    const CustomTextInputField& first = *object->Get<CustomTextInputField>();
    const bool isRemembered = hasJustAppeared && first.nextField && !first.inputField->GetText().empty();
    TextField& field = isRemembered ? *first.nextField : *first.inputField;
    field.BeginEditing();
    if (field.IsEditing()) hasJustAppeared = false;
  }

 private:
  bool hasJustAppeared = false;
};
COMPONENT(FirstField)
