// A reply of the backend that can't be read, such as the sign-in page of a hotel's network, counts as an error:
//
//   auto reply = co_await Answered(NetworkManager::Instance->RegisterParent(…));
#pragma once

#include "engine/tasks/Task.h"
#include "engine/values/Json.h"

template <class Reply>
Task<Reply> Answered(Task<Reply> reply) {
  try {
    co_return co_await reply;
  } catch (const JsonError&) {
    co_return Reply{};
  }
}
