// Asks the browser about the device, and lets it open web pages.
#include <optional>

#include "engine/browser/Page.h"
#include "engine/scenes/Platform.h"

std::string Platform::lastOpenedUrl;
static std::optional<Platform::Reachability> givenReachability;
static bool opensAddresses = true;

Platform::Device& Platform::ThisDevice() {
  static Device device = {.kind = Kind::Browser, .model = "Browser", .system = CopyAndFree(BrowserUserAgent())};
  return device;
}

Platform::Reachability Platform::GetReachability() {
  return givenReachability.value_or(BrowserIsOnline() ? Reachability::Lan : Reachability::None);
}
void Platform::OverrideReachability(Reachability value) { givenReachability = value; }
void Platform::ResetReachability() { givenReachability.reset(); }

bool Platform::OpenUrl(const std::string& address) {
  lastOpenedUrl = address;
  if (opensAddresses) OpenTab(address.c_str());
  return true;
}
void Platform::SetUrlOpeningEnabled(bool on) { opensAddresses = on; }
