// The text field of sign-up, sign-in and the adult checks, always inside a CustomTextInputField. A class of its own,
// because forms check it more strictly than the plain TextField of the settings: see FormValidation.h.
//
//   <richField name="inputField" size="600 112"> <text name="label" …/> </richField>
#pragma once

#include "engine/widgets/TextField.h"

class RichTextField : public TextField {};
