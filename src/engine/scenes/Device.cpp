// Reads system and network information, and opens URLs.
#include <SDL.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unicode/locid.h>

#include <optional>
#include <vector>

#include "engine/scenes/Platform.h"

std::string Platform::lastOpenedUrl;

namespace {
std::optional<Platform::Reachability> givenReachability;
bool opensAddresses = true;

// Returns an empty string if LANG isn't set, because the system then makes up an American locale.
std::string SystemLocale() {
  icu::Locale locale = icu::Locale::getDefault();
  if (std::string_view(locale.getVariant()) == "POSIX") return "";
  std::string country = locale.getCountry();
  return std::string(locale.getLanguage()) + (country.empty() ? "" : "-" + country);
}

std::string SystemName() {
  utsname names;
  return uname(&names) == 0 ? std::string(names.sysname) + " " + names.release : "unknown";
}

// Keeps a browser that we launch from inheriting our open files. The browser may run for days, and would hold, for
// example, the lock that tells the local services that an app is open.
struct ScopedCloseOnExec {
  std::vector<int> files;
  ScopedCloseOnExec() {
    for (int file = 3; file < 256; ++file)
      if (fcntl(file, F_GETFD) == 0 && fcntl(file, F_SETFD, FD_CLOEXEC) == 0) files.push_back(file);
  }
  ScopedCloseOnExec(const ScopedCloseOnExec&) = delete;
  ~ScopedCloseOnExec() {
    for (int file : files) fcntl(file, F_SETFD, 0);
  }
};
}  // namespace

Platform::Device& Platform::ThisDevice() {
  static Device device = {.system = SystemName(), .locale = SystemLocale()};
  return device;
}

Platform::Reachability Platform::GetReachability() {
  if (givenReachability) return *givenReachability;
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return Reachability::None;
  bool up = false;
  for (ifaddrs* one = all; one; one = one->ifa_next)
    if (one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6))
      up |= (one->ifa_flags & IFF_UP) && !(one->ifa_flags & IFF_LOOPBACK);
  freeifaddrs(all);
  return up ? Reachability::Lan : Reachability::None;
}
void Platform::OverrideReachability(Reachability value) { givenReachability = value; }
void Platform::ResetReachability() { givenReachability.reset(); }

bool Platform::OpenUrl(const std::string& url) {
  lastOpenedUrl = url;
  const ScopedCloseOnExec whileItStarts;
  return !opensAddresses || SDL_OpenURL(url.c_str()) == 0;
}
void Platform::SetUrlOpeningEnabled(bool on) { opensAddresses = on; }
