// Merges two copies of a child's document, so that no work from either device is lost.
#pragma once

#include <utility>

#include "engine/values/Json.h"

namespace CurrentStateChecker {

// Merges `serverCurrentState`, which can be any other copy, into `deviceCurrentState`. Returns that, and true if it may
// have changed. In each section, the copy with more stars wins. If both have the same number, the copy that has spent
// more wins, or else the later one. KeptMembers.cpp lists what is kept from the other copy.
std::pair<Json, bool> UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(Json deviceCurrentState,
                                                                         const Json& serverCurrentState);

// Adds the work of a guest who turns out to be this child. A guest only works in this build's product (GuestWork.cpp).
void AddWorkOfGuest(Json document, const Json& guestDocument);

}  // namespace CurrentStateChecker
