// Remembers which parent signed in last on this device, for the next launch.
#pragma once

#include "data/records/Parent.h"
#include "engine/storage/StoredSettings.h"

namespace RememberedParent {

// From now on, the app starts with this parent's children.
inline void Store(const Parent& parent) {
  StoredSettings::SetText("loginState", "parent");
  StoredSettings::SetText("lastLoginType", "parent");
  StoredSettings::SetNumber("lastLoggedInUserID", parent.id);
}

}  // namespace RememberedParent
