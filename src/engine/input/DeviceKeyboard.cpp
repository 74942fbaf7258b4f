#include "engine/input/DeviceKeyboard.h"

bool DeviceKeyboard::IsThere() { return false; }
bool DeviceKeyboard::IsUp() { return false; }
