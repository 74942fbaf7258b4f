#include "engine/web/PortOwner.h"

#include <unistd.h>

#include <cstdio>

#include "engine/storage/Files.h"
#include "engine/values/Chars.h"

bool IsPortOfAnotherUser(int port) {
  constexpr unsigned listening = 0x0A;
  for (const char* list : {"/proc/net/tcp", "/proc/net/tcp6"}) {
    for (const std::string& line : Chars::Split(Files::Read(list).value_or(""), "\n")) {
      unsigned itsPort = 0, state = 0, user = 0;
      const int found = std::sscanf(line.c_str(), "%*s %*[0-9A-F]:%x %*s %x %*s %*s %*s %u", &itsPort, &state, &user);
      if (found == 3 && int(itsPort) == port && state == listening && user != 0 && user != geteuid()) return true;
    }
  }
  return false;
}
