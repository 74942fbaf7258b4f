// Files stay, but a browser may clear what pages have stored when the disk is short. This asks it not to. Some ask the
// user in turn, over part of the app: so only when there is work that would be missed.
#pragma once

void AskForLastingStorage();

// In a browser, what is written is stored a moment later, and no write fails. While this is so, all of it waits for
// room. Elsewhere it is never so: a write that finds none says so itself.
bool DeviceIsFull();
