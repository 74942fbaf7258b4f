#include "engine/input/Keys.h"

#include <bitset>
#include <utility>

#include "engine/input/InputParts.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"
#include "engine/objects/Guard.h"

namespace {
using KeySet = std::bitset<320>;  // with a bit for every Key

struct Keyboard {
  KeySet held;
  KeySet down, up;              // in this frame
  KeySet downToCome, upToCome;  // since the last Input::Update
  std::string typed, typedToCome;
  Ref<HandlesTyping> focus;
};
Keyboard keyboard;

constexpr std::pair<std::string_view, Key> keyNames[] = {{"backspace", Key::Backspace},
                                                         {"tab", Key::Tab},
                                                         {"return", Key::Return},
                                                         {"escape", Key::Escape},
                                                         {"space", Key::Space},
                                                         {"delete", Key::Delete},
                                                         {"keypad enter", Key::KeypadEnter},
                                                         {"up", Key::Up},
                                                         {"down", Key::Down},
                                                         {"right", Key::Right},
                                                         {"left", Key::Left},
                                                         {"home", Key::Home},
                                                         {"end", Key::End},
                                                         {"page up", Key::PageUp},
                                                         {"page down", Key::PageDown},
                                                         {"right shift", Key::RightShift},
                                                         {"left shift", Key::LeftShift},
                                                         {"right control", Key::RightControl},
                                                         {"left control", Key::LeftControl},
                                                         {"right alt", Key::RightAlt},
                                                         {"left alt", Key::LeftAlt}};

template <class Call>
void NotifyFocusedField(Call&& call) {
  if (!keyboard.focus) return;
  Ref<HandlesTyping> field = keyboard.focus;
  CallAndLogErrors(dynamic_cast<EngineObject&>(*field), [&] { call(*field); });
}
}  // namespace

Key KeyFromName(std::string_view name) {
  if (name.size() == 1 && name[0] > ' ' && name[0] < 127) return Key(std::tolower(name[0]));
  for (const auto& [known, key] : keyNames)
    if (known == name) return key;
  return Key::None;
}

// Also returns true while the key is still being handled, so that code that runs when a text field is left can check
// whether Tab or Return was pressed.
bool Input::WasKeyPressed(Key key) { return keyboard.down[size_t(key)] || keyboard.downToCome[size_t(key)]; }
bool Input::IsKeyHeld(Key key) { return keyboard.held[size_t(key)]; }
bool Input::WasKeyReleased(Key key) { return keyboard.up[size_t(key)] || keyboard.upToCome[size_t(key)]; }

bool Input::ConsumeKeyPress(Key key) {
  if (!keyboard.down[size_t(key)]) return false;
  keyboard.down.reset(size_t(key));

  // The keys of characters have the character's code. A character typed with Shift has another code, and stays.
  const bool typesCharacter = int(key) >= int(Key::Space) && int(key) < int(Key::Delete);
  if (typesCharacter) {
    const size_t position = keyboard.typed.find(char(key));
    if (position != std::string::npos) keyboard.typed.erase(position, 1);
  }
  return true;
}

const std::string& Input::Typed() { return keyboard.typed; }

Ref<HandlesTyping> Input::Focus() { return keyboard.focus; }

void Input::SetFocus(const Ref<HandlesTyping>& field) {
  if (keyboard.focus == field) return;
  ClearFocus();
  keyboard.focus = field;
}

void Input::ClearFocus() {
  const Ref<HandlesTyping> field = std::exchange(keyboard.focus, nullptr);
  if (field) CallAndLogErrors(dynamic_cast<EngineObject&>(*field), [&] { field->OnFocusLost(); });
}

void InputParts::ClearFocusUnlessPressed(const SceneObject* pressed) {
  if (!keyboard.focus) return;
  const SceneObject& field = *dynamic_cast<Component&>(*keyboard.focus).object;
  const bool isFieldPressed = pressed && pressed->IsInSubtreeOf(field);
  if (!isFieldPressed) Input::ClearFocus();
}

void Input::ReportKeyPressed(Key key) {
  if (key == Key::None) return;
  // A text field that gets this key may ask WasKeyPressed what it was. Forget the last frame's keys, or a Tab that is
  // held would still count as pressed, and also leave the next field.
  keyboard.down.reset();

  const bool isRepeated = keyboard.held[size_t(key)];
  keyboard.held.set(size_t(key));  // even during a pause, so that a key held beyond it doesn't count as pressed
  if (IgnoresKeys()) return;
  if (!isRepeated) keyboard.downToCome.set(size_t(key));
  NotifyFocusedField([&](HandlesTyping& field) { field.OnKeyPressed(key); });
}

void Input::ReportKeyReleased(Key key) {
  if (!keyboard.held[size_t(key)]) return;
  keyboard.held.reset(size_t(key));
  keyboard.upToCome.set(size_t(key));
}

void Input::ReportCharactersTyped(const std::string& characters) {
  if (IgnoresKeys()) return;
  keyboard.typedToCome += characters;
  NotifyFocusedField([&](HandlesTyping& field) { field.OnTyped(characters); });
}

void InputParts::UpdateKeys() {
  keyboard.down = std::exchange(keyboard.downToCome, {});
  keyboard.up = std::exchange(keyboard.upToCome, {});
  keyboard.typed = std::exchange(keyboard.typedToCome, {});
}

void InputParts::ResetKeys() { keyboard = {}; }

void Input::Update() {
  InputParts::UpdatePointer();
  InputParts::UpdateKeys();
}

void Input::Reset() {
  InputParts::ResetPointer();
  InputParts::ResetIgnoredInput();
  InputParts::ResetKeys();
}
