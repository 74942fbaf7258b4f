#include "engine/storage/PersistentStorage.h"

#include "engine/browser/Page.h"

void RequestPersistentStorage() { PersistBrowserStorage(); }

bool IsStorageFull() { return BrowserStorageIsFull(); }
