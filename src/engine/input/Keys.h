// The keyboard: keys by code or by name, typed characters, and the text field that gets them.
//   if (Input::WasKeyPressed(Key::Return)) …
#pragma once

#include <string>
#include <string_view>

#include "engine/objects/Ref.h"

// Outside the keypad, a key that types a character has its ASCII code, in lower case for letters.
enum class Key {
  None = 0,
  Backspace = 8,
  Tab = 9,
  Return = 13,
  Escape = 27,
  Space = 32,
  Quote = 39,
  Comma = 44,
  Minus,
  Point,
  Slash,
  Digit0 = 48,
  Digit1,
  Digit2,
  Digit3,
  Digit4,
  Digit5,
  Digit6,
  Digit7,
  Digit8,
  Digit9,
  Semicolon = 59,
  Equals = 61,
  A = 97,
  B,
  C,
  D,
  E,
  F,
  G,
  H,
  I,
  J,
  K,
  L,
  M,
  N,
  O,
  P,
  Q,
  R,
  S,
  T,
  U,
  V,
  W,
  X,
  Y,
  Z,
  Delete = 127,
  Keypad0 = 256,
  Keypad1,
  Keypad2,
  Keypad3,
  Keypad4,
  Keypad5,
  Keypad6,
  Keypad7,
  Keypad8,
  Keypad9,
  KeypadPoint,
  KeypadDivide,
  KeypadMultiply,
  KeypadMinus,
  KeypadPlus,
  KeypadEnter,
  KeypadEquals,
  Up = 273,
  Down,
  Right,
  Left,
  Insert,
  Home,
  End,
  PageUp,
  PageDown,
  F1 = 282,
  F2,
  F3,
  F4,
  F5,
  F6,
  F7,
  F8,
  F9,
  F10,
  F11,
  F12,
  RightShift = 303,
  LeftShift,
  RightControl,
  LeftControl,
  RightAlt,
  LeftAlt,
};

// Names are "a", "7", ",", "return", "keypad enter", "left shift". Returns Key::None for an unknown name.
Key KeyFromName(std::string_view name);

// Implemented by text fields. Only the field that has the focus gets these calls.
class HandlesTyping {
 public:
  virtual void OnTyped(const std::string& characters) = 0;
  virtual void OnKeyPressed(Key key) = 0;  // repeats while the key is held
  virtual void OnFocusLost() = 0;
};

namespace Input {

bool WasKeyPressed(Key key);  // pressed in this frame
bool IsKeyHeld(Key key);
bool WasKeyReleased(Key key);  // released in this frame
inline bool IsShiftHeld() { return IsKeyHeld(Key::LeftShift) || IsKeyHeld(Key::RightShift); }

// Like WasKeyPressed, but later callers in this frame no longer see the key or its character.
bool ConsumeKeyPress(Key key);

const std::string& Typed();  // the characters typed in this frame, even if no text field has the focus

// Only one text field has the focus. It loses the focus when anything else is pressed.
Ref<HandlesTyping> Focus();
void SetFocus(const Ref<HandlesTyping>& field);
void ClearFocus();

std::string Clipboard();
void SetClipboard(const std::string& text);

// For the platform layer and the test driver. ReportKeyPressed is called repeatedly while a key is held.
void ReportKeyPressed(Key key);
void ReportKeyReleased(Key key);
void ReportCharactersTyped(const std::string& characters);

}  // namespace Input
