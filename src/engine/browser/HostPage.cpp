// The page that shows the app in a frame. host.js receives its messages and sends ours.
#include "engine/scenes/HostPage.h"

#include "engine/browser/Page.h"

bool HostPage::Exists() { return HasHostPage(); }

// The first line is the message's origin, and the rest its text.
static std::optional<HostPage::Message> ParseAndFreeMessage(char* lines) {
  if (!lines) return std::nullopt;
  const std::string message = CopyAndFree(lines);
  const size_t endOfOrigin = message.find('\n');
  return HostPage::Message{.origin = message.substr(0, endOfOrigin), .text = message.substr(endOfOrigin + 1)};
}

std::optional<HostPage::Message> HostPage::TakeMessage() { return ParseAndFreeMessage(NextHostMessage()); }

void HostPage::Send(const std::string& origin, const std::string& text) {
  SendToHostPage(origin.c_str(), text.c_str());
}

bool HostPage::LaunchFullApp(const std::optional<Message>& first) {
  return ::LaunchFullApp(first ? (first->origin + "\n" + first->text).c_str() : "");
}
std::optional<HostPage::Message> HostPage::TakeHandedOverMessage() {
  return ParseAndFreeMessage(TakeMessageFromBeforeReload());
}
