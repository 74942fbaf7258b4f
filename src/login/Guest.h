// The child who uses the app before there is an account. It lives on this device only.
#pragma once

#include <optional>
#include <string>

namespace Guest {

// From now on the current child, with an empty document. In a family that is signed in it is the next brother or
// sister, and is not stored before it has a name.
void Create(const std::string& countryCode, std::optional<int> familyId = {});

}  // namespace Guest
