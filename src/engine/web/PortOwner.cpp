#include "engine/web/PortOwner.h"

#include <unistd.h>

#include <cstdio>
#include <optional>
#include <string>

#include "engine/storage/Files.h"
#include "engine/values/Chars.h"

namespace {
struct ListedSocket {
  unsigned port = 0, state = 0, user = 0;
};

// Returns nullopt for the heading. The columns are: number, address and port, remote address, state, queues, timer,
// retransmits, user.
std::optional<ListedSocket> ParseSocketLine(const std::string& line) {
  ListedSocket socket;
  const int fieldsRead =
      std::sscanf(line.c_str(), "%*s %*[0-9A-F]:%x %*s %x %*s %*s %*s %u", &socket.port, &socket.state, &socket.user);
  return fieldsRead == 3 ? std::optional(socket) : std::nullopt;
}
}  // namespace

bool IsPortOfAnotherUser(int port) {
  constexpr unsigned listening = 0x0A;
  constexpr unsigned root = 0;
  for (const char* socketList : {"/proc/net/tcp", "/proc/net/tcp6"}) {
    for (const std::string& line : Chars::Split(Files::Read(socketList).value_or(""), "\n")) {
      const std::optional<ListedSocket> socket = ParseSocketLine(line);
      const bool isListener = socket && int(socket->port) == port && socket->state == listening;
      if (isListener && socket->user != root && socket->user != geteuid()) return true;
    }
  }
  return false;
}
