#include "engine/scenes/HostPage.h"

static HostPage::FakePage* standIn = nullptr;

void HostPage::Use(FakePage* page) { standIn = page; }

bool HostPage::Exists() { return standIn; }

std::optional<HostPage::Message> HostPage::TakeMessage() {
  if (!standIn || standIn->sent.empty()) return std::nullopt;
  Message message = std::move(standIn->sent.front());
  standIn->sent.pop_front();
  return message;
}

void HostPage::Send(const std::string& origin, const std::string& text) {
  if (standIn && standIn->origin == origin) standIn->received.push_back(text);
}

bool HostPage::LaunchFullApp(const std::optional<Message>&) { return false; }
std::optional<HostPage::Message> HostPage::TakeHandedOverMessage() { return std::nullopt; }
