// Asks the browser not to delete the app's stored data when disk space is low. Some browsers then ask the user, in a
// message over part of the app, so only call this when there is work worth keeping. Does nothing outside a browser.
#pragma once

void RequestPersistentStorage();

// Returns true while a browser can't store data, usually because the disk is full. There, a write never fails, because
// the data is only stored a moment later. Elsewhere, always returns false, because a write to a full disk fails
// immediately.
bool IsStorageFull();
