// Posts a message to the incoming webhook of a chat channel.
#pragma once

#include <string>

namespace SlackBot {
// Whoever calls it does not wait; the outcome stands in the log.
void Send(const std::string& message, const std::string& url);
}  // namespace SlackBot
