// The dates of winter in the reward worlds.
#pragma once

#include "engine/values/DateTime.h"

namespace Winter {

bool IsDecember();  // when it snows

// Returns the first day without the winter's gifts and songs.
DateTime EndIn(int year);

}  // namespace Winter
