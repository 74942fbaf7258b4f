// The text field of sign-up, sign-in and dialogs, always inside a CustomTextInputField. It has its own class
// because FormValidation.h checks it more strictly than the plain TextField of the settings.
//
//   <richField name="inputField" size="600 112"> <text name="label" …/> </richField>
#pragma once

#include "engine/widgets/TextField.h"

class RichTextField : public TextField {};
