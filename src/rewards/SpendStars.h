// All purchases with stars go through this function. The star counter on the screen only shows the result.
#pragma once

#include "state/document/CurrentStateManager.h"

// Subtracts the price from the current balance. If there aren't enough stars, returns false and changes nothing. The
// device saves the document at the end of the frame, so what was bought must be stored by then.
[[nodiscard]] bool SpendStars(StateSection section, int price);
