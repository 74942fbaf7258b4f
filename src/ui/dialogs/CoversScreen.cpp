#include "ui/dialogs/CoversScreen.h"

COMPONENT(CoversScreen)
