#include "engine/storage/PersistentStorage.h"

void RequestPersistentStorage() {}

bool IsStorageFull() { return false; }
