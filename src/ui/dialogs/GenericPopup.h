// The older animated dialog: a title, a message and one or two buttons. The template starts out hidden.
//
//   popup->ShowPopup({.title = …, .message = …, .primaryButtonOnClick = {this, [this] { Begin(); }}});
#pragma once

#include <optional>
#include <string>

#include "ui/Callback.h"
#include "ui/buttons/GenericButton.h"
#include "ui/dialogs/AnimatedPopup.h"

class GenericPopup : public AnimatedPopup {
 public:
  struct Content {
    std::optional<std::string> title = {}, message = {};  // unchanged by default
    std::optional<std::string> primaryButtonText = {};    // "OK" by default
    std::optional<std::string> secondaryButtonText = {};  // by default, there's no second button
    GenericButton::ButtonImage primaryButtonImageLeft = GenericButton::ButtonImage::None;
    GenericButton::ButtonImage primaryButtonImageRight = GenericButton::ButtonImage::None;
    GenericButton::ButtonImage secondaryButtonImageLeft = GenericButton::ButtonImage::None;
    GenericButton::ButtonImage secondaryButtonImageRight = GenericButton::ButtonImage::None;
    GenericButton::ButtonColour primaryButtonColour = GenericButton::ButtonColour::Blue;
    GenericButton::ButtonColour secondaryButtonColour = GenericButton::ButtonColour::White;
    GenericButton::TextColour primaryTextColour = GenericButton::TextColour::White;
    GenericButton::TextColour secondaryTextColour = GenericButton::TextColour::Grey;
    Callback<> primaryButtonOnClick = {}, secondaryButtonOnClick = {}, closeButtonOnClick = {};
  };

  Ref<Button> closeButton;
  Ref<GenericButton> primaryButton;
  Ref<Text> messageText, titleText;
  Ref<SceneObject> content;  // the card, which grows and shrinks
  OptionalRef<Image> background;
  OptionalRef<GenericButton> secondaryButton;
  float startContentScale = 1, startBackgroundAlpha = 0;  // from the layout

  virtual void ShowPopup(Content showing);
  virtual void OnShowCallback() {}  // called once the card has grown, while it still bounces

  void Awake() override;

  FIELDS(closeButton, primaryButton, messageText, titleText, content, background, secondaryButton)
  ACTIONS(ClosePopup)

 protected:
  SceneObject& Card() const override { return *content; }
  float CardScale() const override { return startContentScale; }
  void SetBackgroundFade(float fraction) override;
  void OnCardGrown() override { OnShowCallback(); }

 private:
  Callback<> closeCallback;
};
