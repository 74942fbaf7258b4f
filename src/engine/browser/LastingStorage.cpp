#include "engine/storage/LastingStorage.h"

#include "engine/browser/Page.h"

void AskForLastingStorage() { AskToStay(); }

bool DeviceIsFull() { return DeviceHasNoRoom(); }
