#include "network/SlackBot.h"

#include "engine/values/Json.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"

void SlackBot::Send(const std::string& message, const std::string& url) {
  Log::Info("Sending message: {}", message);
  const std::string payload = Json::Object({{"text", message}}).Write();
  Web::Send(WebRequest::PostForm(url, {{"payload", payload}}),
            [](const WebReply& reply) { Log::Info("{}", reply.Succeeded() ? "Slack Message Sent!" : reply.error); });
}
