// Sends the requests for NetworkManager's operations. Pass the path, and the members in the order to send them in:
//
//   return BackendCall::Ask<GetSchoolsResponse>(*this, BuildSettings::Instance->getSchools,
//                                               {{"user_id", userId}, {"api_token", apiToken}, …});
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

#include "core/BuildSettings.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Log.h"
#include "network/NetworkManager.h"
#include "state/document/StateLimits.h"

namespace BackendCall {

using Members = std::initializer_list<std::pair<std::string_view, Json>>;

template <class Reply>
Reply Decode(const std::string& text) {
  Reply reply;
  reply.error = false;  // the reply's text may set this to true again
  const Json answer = Json::Parse(text);
  ClampCounts(answer);
  JsonRecords::Read(answer, reply, {});
  return reply;
}

// Never throws: a reply that can't be read counts as an error from the backend. But if it isn't even JSON, it came from
// somewhere else, such as the login page of a hotel's network, so `wasAnswered` is false.
template <class Reply>
Reply ReadReply(NetworkManager::Response response) {
  if (!response.error) {
    try {
      return Decode<Reply>(response.data);
    } catch (const JsonError& error) {
      Log::Warning("The backend's answer can't be read: {}", error.what());
      const bool isJson = !dynamic_cast<const JsonSyntaxError*>(&error);
      response = {.error = true, .wasAnswered = isJson};
    }
  }
  Reply failed;
  failed.message = response.data;
  if constexpr (requires { failed.wasAnswered; }) {
    failed.wasAnswered = response.wasAnswered;
    failed.hasBackendMessage = false;
  }
  return failed;
}

// This isn't a member function, so that callers get a result even if the client has been destroyed.
template <class Reply>
Task<Reply> AwaitReply(Task<NetworkManager::Response> answer) {
  NetworkManager::Response response = co_await answer;
  co_return ReadReply<Reply>(std::move(response));
}

template <class Reply>
Task<Reply> Ask(NetworkManager& client, const std::string& path, Members request) {
  return AwaitReply<Reply>(
      client.PerformNetworkRequest(path, Json::Object(request).WriteIndented(), /*graphQL=*/false));
}

}  // namespace BackendCall
