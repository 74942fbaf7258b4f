// The on-screen keyboard that phones and tablets show when a text field is tapped.
#pragma once

#include "engine/objects/Ref.h"
#include "engine/values/Geometry.h"

class SceneObject;

namespace DeviceKeyboard {

enum class Layout { Default, EmailAddress, NumberPad };

bool IsAvailable();  // desktops have none
bool IsVisible();

// Tells the system where the text field is. On desktops, a Chinese input method shows its suggestions next to it.
void SetTextInputRect(const Rect& field);

}  // namespace DeviceKeyboard

// Implemented by a component on a text field or an ancestor, to choose the keyboard layout.
class ChoosesDeviceKeyboard {
 public:
  virtual ~ChoosesDeviceKeyboard() = default;
  virtual DeviceKeyboard::Layout KeyboardLayout() const = 0;
};

// Implemented by components that aren't text fields, but when tapped, open the keyboard for a text field elsewhere.
class RedirectsTyping {
 public:
  virtual ~RedirectsTyping() = default;
  virtual Ref<SceneObject> FieldForTyping() const = 0;
};

// Implemented by the app's own on-screen keys. While they can be tapped, the device's keyboard stays hidden.
class ReplacesDeviceKeyboard {
 public:
  virtual ~ReplacesDeviceKeyboard() = default;
  virtual bool IsSwitchedOn() const { return true; }  // false: the keys are visible, but ignore taps
};
