#include "engine/ui/ScreenCheckExemption.h"

#include "engine/objects/Layouts.h"

COMPONENT(ScreenCheckExemption)
ATTRIBUTE(unchecked, "ScreenCheckExemption")
