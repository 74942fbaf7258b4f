#pragma once

// Whether a program of another user listens on this port of this machine. When local services have ended, anybody who
// is signed in here can take their port, and would be sent passwords. The system's own programs are trusted.
bool IsPortOfAnotherUser(int port);
