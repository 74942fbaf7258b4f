// Errors in handlers, frame steps and callbacks are logged with the object's path, and end only that one call.
#pragma once

#include <exception>
#include <string>

class Living;

std::string Describe(const Living& owner);  // "Scene/Card/Title (Text)"
void LogError(const Living& owner, const std::exception& error);

template <class Function>
void Guarded(const Living& owner, Function&& function) {
  try {
    function();
  } catch (const std::exception& error) {
    LogError(owner, error);
  }
}
