#include "engine/animation/UprightTurn.h"

#include "engine/objects/Layouts.h"

COMPONENT(UprightTurn)
ATTRIBUTE(uprightTurn, "UprightTurn")
