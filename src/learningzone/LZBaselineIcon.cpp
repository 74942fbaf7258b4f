#include "learningzone/LZBaselineIcon.h"

COMPONENT(LZBaselineIcon)
