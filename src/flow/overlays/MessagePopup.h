// A small pop-up with a message and the product's picture.
//
//   popup->DisplayMessage(Terms::messageDeviceOffline());
#pragma once

#include <string>

#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"

class MessagePopup : public Component {
 public:
  Ref<Button> button;
  Ref<Image> icon;
  Ref<Text> buttonText, message;
  Callback<> onPress;  // called after the pop-up has closed

  Task<void> Initialise();  // hides it until the first message
  void DisplayMessage(const std::string& messageText);

  FIELDS(button, icon, buttonText, message)
  ACTIONS(Initialise, DisplayMessage)
};
