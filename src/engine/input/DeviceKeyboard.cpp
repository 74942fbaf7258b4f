#include "engine/input/DeviceKeyboard.h"

bool DeviceKeyboard::IsThere() { return false; }
