#include "ui/Toggler.h"

COMPONENT(Toggler)
COMPONENT(EventWrapper)
