// Runs frames until a task has finished and returns its result, for tests that aren't coroutines themselves.
//
//   Clip clip = Finish(Util::LoadTTS("12_question", bucket));
#pragma once

#include <memory>
#include <optional>

#include "engine/scenes/FrameLoop.h"
#include "engine/tasks/Task.h"
#include "engine/web/WebRequest.h"

template <class T>
Task<void> StoreResult(Task<T> task, std::shared_ptr<std::optional<T>> result) {
  *result = co_await task;
}

template <class T>
void RunToCompletion(const Task<T>& task) {
  while (task.IsRunning()) {
    if (Web::PendingRequestCount() > 0) Web::Wait(0.05);
    FrameLoop::Run(1 / 60.0);
  }
}

inline void Finish(Task<void> task) { RunToCompletion(task); }

template <class T>
T Finish(Task<T> task) {
  auto result = std::make_shared<std::optional<T>>();
  RunToCompletion(StoreResult(task, result));
  return result->value();
}
