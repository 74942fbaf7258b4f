// An answer of the backend that can't be read, such as the login page of a hotel's network, counts as a refusal:
//
//   auto reply = co_await OrError(NetworkManager::Instance->GetAssignments(…));
//   if (reply.error) co_return;
#pragma once

#include "engine/tasks/Task.h"
#include "engine/values/Json.h"
#include "engine/values/Log.h"

template <class Reply>
Task<Reply> OrError(Task<Reply> answer) {
  try {
    co_return co_await answer;
  } catch (const JsonError& error) {
    Log::Warning("The backend's answer can't be read: {}", error.what());
  }
  co_return Reply{};  // an error unless told otherwise
}
