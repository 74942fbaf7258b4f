// How the operations of NetworkManager are written: the path, and the members in the order in which they are sent.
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
  reply.error = false;  // unless the text says otherwise
  const Json answer = Json::Parse(text);
  LimitCounts(answer);
  JsonRecords::Read(answer, reply, {});
  return reply;
}

// It belongs to nobody, so that whoever waits gets an answer even when the client is gone. Never throws: an answer that
// can't be read counts as a refusal. One that is no JSON came from somebody else, such as the login page of a hotel's
// network, so the backend has not answered.
template <class Reply>
Task<Reply> Receive(Task<NetworkManager::Response> answer) {
  NetworkManager::Response response = co_await answer;
  if (!response.error) {
    try {
      co_return Decode<Reply>(response.data);
    } catch (const JsonError& error) {
      Log::Warning("The backend's answer can't be read: {}", error.what());
      response = {.error = true, .wasAnswered = !dynamic_cast<const JsonSyntaxError*>(&error)};
    }
  }
  Reply failed;
  failed.message = response.data;
  if constexpr (requires { failed.wasAnswered; }) {
    failed.wasAnswered = response.wasAnswered;
    failed.hasReason = false;
  }
  co_return failed;
}

template <class Reply>
Task<Reply> Ask(NetworkManager& client, const std::string& path, Members request) {
  return Receive<Reply>(client.PerformNetworkRequest(path, Json::Object(request).WriteIndented(), false));
}

}  // namespace BackendCall
