#include "engine/ui/Unchecked.h"

#include "engine/objects/Layouts.h"

COMPONENT(Unchecked)
ATTRIBUTE(unchecked, "Unchecked")
