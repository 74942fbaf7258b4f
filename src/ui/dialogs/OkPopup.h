// A message with one button, at a given place on the screen.
//
//   popup->ShowPopup({.title = Terms::labelError(), .message = text, .error = true});
#pragma once

#include <optional>
#include <string>

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"

class OkPopup : public Component {
 public:
  struct Content {
    std::string title = {}, message = {};
    std::optional<Vec2> position = {};  // in world units; unchanged by default
    bool error = false;
    std::optional<std::string> okButtonText = {};  // "OK" by default
    Callback<> okButtonOnClick = {};               // without an action, the button always closes the popup
    bool dismissOnOk = true, dismissOnBackground = false, showCloseButton = false;
  };

  Ref<Button> background, okButton;
  OptionalRef<SceneObject> closeButton;
  Ref<Text> messageText, buttonText, titleText;
  Ref<UIRoundedRect> okButtonBorder, titleBar;
  Color defaultColor = BrandColor::DarkBlue;
  bool hasBeenShown = false, shouldBackgroundPressDismiss = false;

  void ShowPopup(Content content);
  void ClosePopup();  // without an animation
  void BackgroundPressed();

  void Start() override;

  FIELDS(background, okButton, closeButton, messageText, buttonText, titleText, okButtonBorder, titleBar, defaultColor)
  ACTIONS(ClosePopup, BackgroundPressed)

 private:
  double shownAt = 0;
  void SetUpOkButton(const Content& content);
  void ApplyColours(bool error);
};
