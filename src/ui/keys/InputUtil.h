// The state of the keyboard and the pointer, for question screens.
#pragma once

#include "engine/input/Keys.h"
#include "engine/input/Pointer.h"

namespace InputUtil {

inline bool GetKeyDown(Key key) { return Input::WasKeyPressed(key); }  // it went down in this frame
inline bool GetKeyDown(std::string_view name) { return Input::WasKeyPressed(KeyFromName(name)); }
inline bool GetKeyUp(Key key) { return Input::WasKeyReleased(key); }
inline bool GetKey(Key key) { return Input::IsKeyHeld(key); }
inline std::string GetInputString() { return Input::Typed(); }       // typed in this frame, even outside text fields
inline Vec2 GetMousePosition() { return Input::PointerPosition(); }  // in canvas units

}  // namespace InputUtil
