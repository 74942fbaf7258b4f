// The web page that shows the app inside itself, if there is one. The two talk in texts.
//
// Any page of the world can do that: whoever listens has to look at the origin first.
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace HostPage {

struct Message {
  std::string origin;  // whose it is: "https://school.example"
  std::string text;
};

bool IsThere();
std::optional<Message> TakeMessage();                           // the next one from the page
void Send(const std::string& origin, const std::string& text);  // lost when the page is of another origin

// In a browser, a small flavour of the app keeps nothing and runs beside the open one. So it can't become the whole
// app: that begins in its place, and takes this message first. False: go on.
bool BeginWholeApp(const std::optional<Message>& first = {});
std::optional<Message> TakeFirstMessage();

// For tests: a page that sends and receives. Null: there is none, as in every window of its own.
struct StandIn {
  std::string origin;
  std::deque<Message> sent;
  std::vector<std::string> received;
};
void Use(StandIn* page);

}  // namespace HostPage
