// A guest is a child who uses the app without an account. Guests only exist on this device.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Guest {

inline constexpr int32_t id = 0;  // in the user database, where nobody else has this ID

// Creates a guest with an empty document and makes them the current child. If a signed-in family is adding a child,
// pass its `familyId`. That child is only stored once they have been registered.
void Create(const std::string& countryCode, std::optional<int> familyId = {});

}  // namespace Guest
