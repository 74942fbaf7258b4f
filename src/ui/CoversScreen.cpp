#include "ui/CoversScreen.h"

COMPONENT(CoversScreen)
