#include "ui/buttons/Toggler.h"

COMPONENT(Toggler)
COMPONENT(EventWrapper)
