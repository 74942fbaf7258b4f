// The keyboard that phones and tablets bring up by themselves, for the text field that is tapped.
#pragma once

#include "engine/objects/Ref.h"
#include "engine/values/Geometry.h"

class SceneObject;

namespace DeviceKeyboard {

enum class Layout { Default, EmailAddress, NumberPad };

bool IsThere();  // desktops have none
bool IsUp();

// Where on the canvas is typed. On a desktop, the input method for Chinese lists its words beside it.
void SetPlace(const Rect& field);

}  // namespace DeviceKeyboard

// A component on a text field or above it that knows which layout suits.
class ChoosesDeviceKeyboard {
 public:
  virtual ~ChoosesDeviceKeyboard() = default;
  virtual DeviceKeyboard::Layout KeyboardLayout() const = 0;
};

// A tap on it types into a text field that is elsewhere.
class TypesElsewhere {
 public:
  virtual ~TypesElsewhere() = default;
  virtual Ref<SceneObject> FieldForTyping() const = 0;
};

// Keys of the app's own: while a finger can reach them, the device's stay away.
class ReplacesDeviceKeyboard {
 public:
  virtual ~ReplacesDeviceKeyboard() = default;
  virtual bool IsSwitchedOn() const { return true; }  // else they are shown, and take nothing
};
