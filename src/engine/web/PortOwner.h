#pragma once

// Returns whether another user's program is listening on this port of this machine. After our local services have
// ended, any user who is signed in here could take over their port, and we'd send them passwords. Root's programs are
// trusted.
bool IsPortOfAnotherUser(int port);
