// Functions that this folder needs from the screens. app/Connections.cpp sets some when the app starts, and the
// screens set the others when they open. Until then, the defaults do nothing.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "engine/tasks/Task.h"
#include "network/NetworkConnections.h"

struct RegistrationResponse {
  enum class ErrorType { Unknown, NoInternet, ChildLimitReached, PasswordMismatch };
  bool error = true;
  ErrorType errorType = ErrorType::Unknown;
  std::optional<Parent> parent = {};
  std::optional<Student> student = {};
};

namespace AppHooks {

// Implemented by SignUpManager: the first returns true if a sign-up step is missing, and the second shows that step.
inline std::function<bool()> SignUpViewIsRequired = [] { return false; };
inline std::function<void()> ShowNextSignUpViewIfRequired = [] {};

// Implemented by RegistrationManager: registers a new child of this parent and makes them the current student. Without
// a date of birth, uses the stored one.
inline std::function<Task<RegistrationResponse>(Parent, std::string childFirstName,
                                                std::optional<std::string> childDateOfBirth)>
    RegisterHomeStudent = [](Parent, std::string, std::optional<std::string>) {
      return Task<RegistrationResponse>::Finished(RegistrationResponse{});
    };

// Implemented by InitialData: loads the child's data from the backend again.
inline std::function<Task<void>()> RefreshInitialData = [] { return Task<void>(); };

// Implemented by ParentDetails: updates the parent's details if the scene shows them.
inline std::function<void()> RefreshParentDetails = [] {};

// Set by the question screen, and by lessons.
inline std::function<void()> StopReadingAloud = [] {};

}  // namespace AppHooks
