// Errors in handlers, frame steps and callbacks are logged with the object's path, and end only that one call.
#pragma once

#include <exception>
#include <string>

class EngineObject;

std::string PathAndClassName(const EngineObject& owner);  // "Scene/Card/Title (Text)"
void LogError(const EngineObject& owner, const std::exception& error);

template <class Function>
void CallAndLogErrors(const EngineObject& owner, Function&& function) {
  try {
    function();
  } catch (const std::exception& error) {
    LogError(owner, error);
  }
}
