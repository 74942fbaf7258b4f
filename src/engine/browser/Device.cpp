// Asks the browser about the device, and lets it open web pages.
#include "engine/browser/Page.h"
#include "engine/scenes/Platform.h"

Platform::Device& Platform::ThisDevice() {
  static Device device = {.kind = Kind::Browser, .model = "Browser", .system = CopyAndFree(BrowserUserAgent())};
  return device;
}

Platform::Reachability Platform::ReadReachability() {
  return BrowserIsOnline() ? Reachability::Lan : Reachability::None;
}

bool Platform::OpenUrlInSystem(const std::string& url) {
  OpenTab(url.c_str());
  return true;
}
