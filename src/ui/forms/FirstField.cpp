#include "ui/dialogs/CoversScreen.h"
#include "ui/fields/CustomTextInputField.h"

// Where the typing of a form begins: with real keys, one types at once, and Tab comes back here.
//
//   <use template="ui/CustomTextInputField" name="email"><component type="FirstField"/></use>
class FirstField : public Component {
 public:
  void OnEnable() override { hasJustAppeared = !TouchScreenKeyboard::isSupported; }

  void Update() override {
    const bool isWanted = hasJustAppeared || (!Input::Focus() && Input::IsKeyDown(Key::Tab));
    if (!isWanted || CoversScreen::Covers(*object)) return;
    TextField& field = *object->Get<CustomTextInputField>()->inputField;
    field.BeginEditing();
    if (field.IsEditing()) hasJustAppeared = false;
  }

 private:
  bool hasJustAppeared = false;
};
COMPONENT(FirstField)
