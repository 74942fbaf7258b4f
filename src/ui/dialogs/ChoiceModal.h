// The app's standard dialog: a title, a message, one or two buttons, a cross and a dimmed background.
//
//   modal->ShowPopup({.title = Terms::titleResetScreen(), .message = Terms::messageResetScreen(),
//                     .primaryLabel = Terms::buttonYes(), .secondaryLabel = Terms::buttonNo(),
//                     .primaryButtonOnClick = {this, [this] { SkipQuestion(); }}});
//
// Other dialogs derive from it and use its template: <use template="ui/ChoiceModal" component="StreakSaverModal">.
// Those that add a ShowPopup of their own need `using ChoiceModal::ShowPopup;`. The template starts out hidden.
#pragma once

#include <optional>
#include <string>

#include "engine/drawing/graphics/Group.h"
#include "ui/Callback.h"
#include "ui/buttons/CTAButton.h"
#include "ui/dialogs/AnimatedPopup.h"

class ChoiceModal : public AnimatedPopup {
 public:
  enum class TitleIcon { Warning, None };
  enum class IconColour { White, WarningRed, Yellow };

  // A message, icon or second button that isn't set is hidden. An empty string is shown as an empty line.
  struct Content {
    std::optional<std::string> title = {}, message = {};
    std::optional<std::string> primaryLabel = {};  // "OK" by default
    std::optional<std::string> secondaryLabel = {};
    std::optional<std::string> icon = {};  // the name of a picture
    std::optional<std::string> secondaryMessage = {};
    TitleIcon titleIcon = TitleIcon::None;
    IconColour titleIconColour = IconColour::WarningRed, iconColour = IconColour::White;
    CTAButton::ButtonIcon primaryLeftIcon = CTAButton::ButtonIcon::None, primaryRightIcon = CTAButton::ButtonIcon::None;
    CTAButton::ButtonIcon secondaryLeftIcon = CTAButton::ButtonIcon::None,
                          secondaryRightIcon = CTAButton::ButtonIcon::None;
    CTAButton::ColourTheme primaryColour = CTAButton::ColourTheme::Blue;
    CTAButton::ColourTheme secondaryColour = CTAButton::ColourTheme::White;
    Callback<> primaryButtonOnClick = {}, secondaryButtonOnClick = {}, closeButtonOnClick = {};
    Callback<> animationEndCallback = {};  // called once the dialog has opened
    bool ignoreBackgroundOnClick = false;
    bool keepOpenOnPress = false;  // the two buttons don't close the dialog
  };

  Ref<Button> closeButton;
  Ref<SceneObject> modal;  // the card, which grows and shrinks; next to the background, not inside it
  Ref<Text> title;
  OptionalRef<SceneObject> iconSection;
  OptionalRef<Image> icon, titleIcon;
  OptionalRef<Text> messageText;
  OptionalRef<CTAButton> primaryButton, secondaryButton;
  OptionalRef<Group> background;  // also has a Button
  OptionalRef<Text> secondaryMessageText;
  Callback<> closeCallback, primaryCallback, secondaryCallback, animationEndCallback;
  bool ignoreBackgroundOnClick = false, keepOpenOnPress = false;

  virtual void ShowPopup(Content content);
  // The layout file calls these.
  void PrimaryButtonPressed();
  void SecondaryButtonPressed();
  virtual void CloseButtonPressed();
  virtual void BackgroundPressed();  // closes without calling a callback

  FIELDS(closeButton, modal, title, iconSection, icon, titleIcon, messageText, primaryButton, secondaryButton,
         background, secondaryMessageText)
  ACTIONS(ClosePopup, PrimaryButtonPressed, SecondaryButtonPressed, CloseButtonPressed, BackgroundPressed)

 protected:
  SceneObject& Card() const override { return *modal; }
  void SetBackgroundFade(float fraction) override;
  void OnOpened() override { animationEndCallback.Call(); }

 private:
  void UpdateIcons(const Content& content);
  void UpdateButtons(const Content& content);
};
