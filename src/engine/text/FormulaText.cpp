#include "engine/text/FormulaText.h"

#include "engine/objects/Layouts.h"

COMPONENT(FormulaText)
ELEMENT(formula, "FormulaText")
