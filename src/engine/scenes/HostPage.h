// The web page that embeds the app, if there is one. The app and the page exchange text messages.
//
// Any website can embed the app, so always check the origin of a message before acting on it.
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace HostPage {

struct Message {
  std::string origin;  // of the page that sent it: "https://school.example"
  std::string text;
};

bool Exists();
std::optional<Message> TakeMessage();
void Send(const std::string& origin, const std::string& text);  // dropped if the page has a different origin

// Switches from a small flavour of the app, such as the sample questions, to the full app: reloads the page, and hands
// over this message. In a browser, a small flavour stores nothing, so that it can run alongside the full app. Returns
// false if no reload is needed.
bool LaunchFullApp(const std::optional<Message>& handedOverMessage = {});
std::optional<Message> TakeHandedOverMessage();

// Takes the place of the page in tests. After Use(nullptr), there is no page, as when the app has its own window.
struct FakePage {
  std::string origin;
  std::deque<Message> sent;
  std::vector<std::string> received;
};
void Use(FakePage* page);

}  // namespace HostPage
