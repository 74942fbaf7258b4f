// Every purchase in the reward worlds is paid through this. The counter on the screen only shows it.
#pragma once

#include "state/document/CurrentStateManager.h"

// Takes the price off the balance as it is now. False, and nothing changes, when there are too few stars. At the end of
// the frame the device keeps all of it: what was bought must be noted by then.
[[nodiscard]] bool SpendStars(StateSection section, int price);
