// Creates accounts on the backend and sets them up on this device.
//
//   auto reply = co_await RegistrationManager::RegisterHomeStudent(parent, "Sam");
//   if (reply.error) …   // reply.errorType says why
#pragma once

#include <optional>
#include <string>

#include "data/records/Student.h"
#include "flow/FlowConnections.h"

namespace RegistrationManager {

using RegistrationResponse = ::RegistrationResponse;
using ErrorType = RegistrationResponse::ErrorType;

// Registers the current guest as a child of this parent and makes them the current child, with all their work. If the
// family already has a child with this name, the guest becomes that child, unless a signed-in family is adding a new
// one. The date of birth defaults to the one stored on this device.
Task<RegistrationResponse> RegisterHomeStudent(Parent parent, std::string childFirstName,
                                               std::optional<std::string> childDateOfBirth = {},
                                               std::string countryCode = {});
// Creates a parent's account. The parent is only returned in the reply, not stored. Set `linking` for a pupil who has
// their own account and gets a parent. They stay signed in.
Task<RegistrationResponse> RegisterParent(std::string firstName, std::string lastName, std::string email,
                                          std::string password, bool marketingOptIn, bool linking);

ErrorType ClassifyError(const std::string& backendMessage = {});  // call this right after a request has failed
std::string MessageOf(ErrorType type);

bool IsNamed(const Student& child, const std::string& firstName);  // upper and lower case don't matter

}  // namespace RegistrationManager
