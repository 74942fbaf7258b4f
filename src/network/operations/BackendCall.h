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

// It belongs to nobody, so that whoever waits gets an answer even when the client is gone.
template <class Reply>
Task<Reply> Receive(Task<NetworkManager::Response> answer) {
  NetworkManager::Response response = co_await answer;
  if (!response.error) co_return Decode<Reply>(response.data);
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
