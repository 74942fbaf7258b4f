#include "engine/scenes/HostPage.h"

static HostPage::StandIn* standIn = nullptr;

void HostPage::Use(StandIn* page) { standIn = page; }

bool HostPage::IsThere() { return standIn; }

std::optional<HostPage::Message> HostPage::TakeMessage() {
  if (!standIn || standIn->sent.empty()) return std::nullopt;
  Message message = std::move(standIn->sent.front());
  standIn->sent.pop_front();
  return message;
}

void HostPage::Send(const std::string& origin, const std::string& text) {
  if (standIn && standIn->origin == origin) standIn->received.push_back(text);
}

bool HostPage::BeginWholeApp(const std::optional<Message>&) { return false; }
std::optional<HostPage::Message> HostPage::TakeFirstMessage() { return std::nullopt; }
