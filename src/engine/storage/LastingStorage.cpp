#include "engine/storage/LastingStorage.h"

void AskForLastingStorage() {}

bool DeviceIsFull() { return false; }
