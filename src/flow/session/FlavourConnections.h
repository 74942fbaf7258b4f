// Functions from app/Flavours.h, which explains what a flavour is. HandshakeManager and the end of the sample questions
// need them.
#pragma once

#include <functional>

#include "engine/tasks/Task.h"

namespace AppHooks {

// Starts the flavour's questions or lesson.
inline std::function<Task<void>()> StartFlavour = [] { return Task<void>(); };
// Turns the flavour into the whole app.
inline std::function<void()> LeaveFlavour = [] {};
// Switches to another product's questions and look, while nobody is signed in.
inline std::function<void(int productId)> LoadProduct = [](int) {};

}  // namespace AppHooks
