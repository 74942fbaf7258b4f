#include "engine/storage/PersistentStorage.h"

#include "engine/browser/Page.h"

void RequestPersistentStorage() { RequestPersistentBrowserStorage(); }

bool IsStorageFull() { return BrowserStorageIsFull(); }
