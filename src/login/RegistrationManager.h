// Makes accounts on the backend, and makes them usable on this device.
//
//   auto reply = co_await RegistrationManager::RegisterHomeStudent(parent, "Sam");
//   if (reply.error) …   // reply.errorType says why
#pragma once

#include <optional>
#include <string>

#include "flow/FlowConnections.h"

namespace RegistrationManager {

using RegistrationResponse = ::RegistrationResponse;
using ErrorType = RegistrationResponse::ErrorType;

// A child of this parent, who takes over what the guest has done and becomes the current child. Without a birth date
// the one that is stored on the device is sent. A guest whom the family has from another app becomes that child.
Task<RegistrationResponse> RegisterHomeStudent(Parent parent, std::string childFirstName,
                                               std::optional<std::string> childDateOfBirth = {},
                                               std::string countryCode = {});
// The new parent stands in the reply, and nowhere else yet. Linking: for a pupil with an own account, who stays signed
// in.
Task<RegistrationResponse> RegisterParent(std::string firstName, std::string lastName, std::string email,
                                          std::string password, bool marketingOptIn, bool linking);

ErrorType ReasonOfFailure(const std::string& backendMessage = {});  // of a request that has just failed
std::string MessageOf(ErrorType type);

}  // namespace RegistrationManager
