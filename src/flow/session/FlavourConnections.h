// What the bridge to a web page and the end of the sample questions ask of the small flavours: see app/Flavours.h.
#pragma once

#include <functional>

#include "engine/tasks/Task.h"

namespace HigherServices {

// Begins what this flavour is for.
inline std::function<Task<void>()> StartFlavour = [] { return Task<void>(); };
// From now on it is the whole app.
inline std::function<void()> LeaveFlavour = [] {};
// Questions and looks of another product, for somebody who is not signed in.
inline std::function<void(int productId)> LoadProduct = [](int) {};

}  // namespace HigherServices
