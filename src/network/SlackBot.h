// Posts a message to the incoming webhook of a chat channel.
#pragma once

#include <string>

namespace SlackBot {
// Returns without waiting. The result is only logged.
void Send(const std::string& message, const std::string& url);
}  // namespace SlackBot
