// Reads system and network information, and opens URLs.
#include <SDL.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <vector>

#include "engine/scenes/Platform.h"

namespace {
std::string SystemName() {
  utsname names;
  return uname(&names) == 0 ? std::string(names.sysname) + " " + names.release : "unknown";
}

// Keeps a browser that we launch from inheriting our open files. The browser may run for days, and would hold, for
// example, the lock that tells the local services that an app is open.
struct ScopedCloseOnExec {
  std::vector<int> files;
  ScopedCloseOnExec() {
    constexpr int checkedFiles = 256;
    for (int file = STDERR_FILENO + 1; file < checkedFiles; ++file) {
      const bool isInherited = fcntl(file, F_GETFD) == 0;  // it's open, and has no flags
      if (isInherited && fcntl(file, F_SETFD, FD_CLOEXEC) == 0) files.push_back(file);
    }
  }
  ScopedCloseOnExec(const ScopedCloseOnExec&) = delete;
  ~ScopedCloseOnExec() {
    for (int file : files) fcntl(file, F_SETFD, 0);  // our other apps still inherit them
  }
};
}  // namespace

Platform::Device& Platform::ThisDevice() {
  static Device device = {.system = SystemName()};
  return device;
}

Platform::Reachability Platform::ReadReachability() {
  ifaddrs* interfaces = nullptr;
  if (getifaddrs(&interfaces) != 0) return Reachability::None;
  bool isAnyUp = false;
  for (const ifaddrs* interface = interfaces; interface; interface = interface->ifa_next) {
    const int family = interface->ifa_addr ? interface->ifa_addr->sa_family : AF_UNSPEC;
    const bool hasInternetAddress = family == AF_INET || family == AF_INET6;
    const bool isUp = interface->ifa_flags & IFF_UP;
    const bool isLoopback = interface->ifa_flags & IFF_LOOPBACK;
    if (hasInternetAddress && isUp && !isLoopback) isAnyUp = true;
  }
  freeifaddrs(interfaces);
  return isAnyUp ? Reachability::Lan : Reachability::None;
}

bool Platform::OpenUrlInSystem(const std::string& url) {
  const ScopedCloseOnExec whileItStarts;
  return SDL_OpenURL(url.c_str()) == 0;
}
