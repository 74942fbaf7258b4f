// A question with two buttons, at a given place on the screen.
//
//   popup->ShowPopup({.message = text, .title = Terms::labelSkip(), .yesButtonOnClick = {{this, [this] { Skip(); }}}});
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"
#include "engine/ui/Layout.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"

class YesOrNoPopup : public Component {
 public:
  struct Content {
    std::string message = {}, title = {};
    std::optional<Vec2> position = {};                                    // in world units; unchanged by default
    std::optional<std::string> yesButtonText = {}, noButtonText = {};     // "Yes" and "No" by default
    std::vector<Callback<>> yesButtonOnClick = {}, noButtonOnClick = {};  // called in order
    bool error = false, yesOnLeft = false, showCloseButton = false;
  };

  Ref<Button> yesButton, noButton;  // each with a label and a rounded background
  Ref<Button> closeButton;
  Ref<Text> messageText, titleText;
  OptionalRef<Fitter> modalLayout;
  Ref<UIRoundedRect> header;
  Color defaultColor = BrandColor::DarkBlue;
  bool hasBeenShown = false;

  void ShowPopup(Content content);
  void ClosePopup();  // without an animation

  void Start() override;

  FIELDS(yesButton, noButton, closeButton, messageText, titleText, modalLayout, header, defaultColor)
  ACTIONS(ClosePopup)

 private:
  void SetUpButton(Button& button, const std::string& caption, std::vector<Callback<>> callbacks);
  void ApplyColours(bool error);
};
