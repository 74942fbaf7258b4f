// What the way between scenes asks of the screens. They put their functions here when the app starts; until then the
// answers are harmless.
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

namespace HigherServices {

// SignUpManager: whether a step of the sign-up is still owed, and shows it.
inline std::function<bool()> SignUpViewIsRequired = [] { return false; };
inline std::function<void()> ShowNextSignUpViewIfRequired = [] {};

// RegistrationManager: a new child of this parent, from now on the current student. Birth date: none for the stored
// one.
inline std::function<Task<RegistrationResponse>(Parent, std::string childFirstName,
                                                std::optional<std::string> childDateOfBirth)>
    RegisterHomeStudent = [](Parent, std::string, std::optional<std::string>) {
      return Task<RegistrationResponse>::Finished(RegistrationResponse{});
    };

// InitialData: asks the backend again what the child has.
inline std::function<Task<void>()> RefreshInitialData = [] { return Task<void>(); };

// ParentDetails: shows the parent's details afresh, if the scene has them.
inline std::function<void()> RefreshParentDetails = [] {};

// The exercise and the paged explanation
inline std::function<void()> StopReadingAloud = [] {};

}  // namespace HigherServices
