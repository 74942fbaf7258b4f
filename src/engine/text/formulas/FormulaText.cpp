#include "engine/text/formulas/FormulaText.h"

#include "engine/objects/Layouts.h"

COMPONENT(FormulaText)
ELEMENT(formula, "FormulaText")
