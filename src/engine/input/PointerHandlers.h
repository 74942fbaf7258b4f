// Finds the components that handle pointer events, and calls them. Only for use within engine/input.
#pragma once

#include <initializer_list>

#include "engine/input/Pointer.h"

namespace PointerHandlers {

using Kinds = std::initializer_list<PointerKind>;

// Returns true if the component handles any of these kinds of event, even if it's disabled.
bool HandlesAny(Component& component, Kinds kinds);

// Returns the first object, from `start` upwards, with a running component that handles any of these kinds.
Ref<SceneObject> FindUpwards(const Ref<SceneObject>& start, Kinds kinds);

// Calls all running components of `event.handler` that handle this kind of event.
void Call(const PointerEvent& event);

}  // namespace PointerHandlers
