// Brings two copies of a child's document together, so that the work of neither device is lost.
#pragma once

#include <utility>

#include "engine/values/Json.h"

namespace CurrentStateChecker {

// In each section the copy with more stars goes on, or else the later one. What it keeps of the other stands in the
// table of KeptMembers.cpp. Changes the device's document and gives it back, with whether anything came from the other.
std::pair<Json, bool> UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(Json deviceCurrentState,
                                                                         const Json& serverCurrentState);

// The guest has turned out to be this child, and has worked in this product only (GuestWork.cpp).
void AddWorkOfGuest(Json document, const Json& guest);

}  // namespace CurrentStateChecker
