#include "ui/forms/RichTextField.h"

#include "engine/objects/Layouts.h"

COMPONENT(RichTextField)
ELEMENT(richField, "RichTextField", "UIRoundedRect")
