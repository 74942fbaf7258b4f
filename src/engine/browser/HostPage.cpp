// The page around the one that the app runs in: host.js hears it and speaks to it.
#include "engine/scenes/HostPage.h"

#include "engine/browser/Page.h"

bool HostPage::IsThere() { return HasHostPage(); }

std::optional<HostPage::Message> HostPage::TakeMessage() {
  char* next = NextHostMessage();
  if (!next) return std::nullopt;
  const std::string lines = TakeText(next);
  const size_t end = lines.find('\n');
  return Message{lines.substr(0, end), lines.substr(end + 1)};
}

void HostPage::Send(const std::string& origin, const std::string& text) {
  SendToHostPage(origin.c_str(), text.c_str());
}
