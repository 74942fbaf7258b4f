// Asks the browser about the device, and lets it open web pages.
#include <optional>

#include "engine/browser/Page.h"
#include "engine/scenes/Platform.h"

std::string Platform::lastOpenedAddress;
static std::optional<Platform::Reachability> givenReachability;
static bool opensAddresses = true;

Platform::Device& Platform::ThisDevice() {
  static Device device = {.kind = Kind::Browser,
                          .model = "Browser",
                          .system = TakeText(BrowserName()),
                          .locale = TakeText(BrowserLanguage())};
  return device;
}

Platform::Reachability Platform::GetReachability() {
  return givenReachability.value_or(BrowserIsOnline() ? Reachability::Lan : Reachability::None);
}
void Platform::SetReachability(Reachability value) { givenReachability = value; }
void Platform::ForgetReachability() { givenReachability.reset(); }

bool Platform::OpenAddress(const std::string& address) {
  lastOpenedAddress = address;
  if (opensAddresses) OpenTab(address.c_str());
  return true;
}
void Platform::SetOpensAddresses(bool on) { opensAddresses = on; }
