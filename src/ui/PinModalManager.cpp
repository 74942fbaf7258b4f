#include "ui/PinModalManager.h"

COMPONENT(PinModalManager)
