#include "engine/animation/YAxisRotation.h"

#include "engine/objects/Layouts.h"

COMPONENT(YAxisRotation)
ATTRIBUTE(yAxisRotation, "YAxisRotation")
