// The standard large button for the actions of a screen or dialog.
//
//   <use template="ui/CTAButton" name="startButton" term="buttonLetsGo" colourTheme="White" click="Begin"/>
//   startButton->Initialise(Terms::buttonLetsGo(), CTAButton::ButtonIcon::None, CTAButton::ButtonIcon::ArrowRight);
#pragma once

#include <optional>
#include <string>

#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/ui/Groups.h"
#include "engine/widgets/Button.h"

class CTAButton : public Component,
                  public HandlesPointerDown,
                  public HandlesPointerEnter,
                  public HandlesPointerExit,
                  public HandlesPointerUp {
 public:
  // Custom keeps the colours of the layout file.
  enum class ColourTheme { Custom, Blue, Green, White };
  // Each icon's picture is "icons/" followed by its name in lower case.
  enum class ButtonIcon {
    None,
    ArrowLeft,
    ArrowRight,
    ArrowUp,
    ArrowDown,
    Backspace,
    Close,
    Delete,
    Edit,
    Lock,
    Reset,
    Return,
    Submit,
    Tick,
    Unlock,
    Warning,
    StarIcon
  };

  Ref<Button> button;
  Ref<Row> layout;    // caption and icons
  Ref<Image> border;  // the darker base
  Ref<Image> fill;    // the face, which sinks onto the base when pressed
  Ref<Text> label;
  ColourTheme colourTheme = ColourTheme::Blue;
  OptionalRef<SceneObject> lockIcon;
  OptionalRef<Image> leftIcon, rightIcon;
  OptionalRef<LayoutEntry> buttonLayout, labelLayout;  // only for buttons that get taller to show a star
  Event<> onPointerEnter, onPointerExit;
  bool showLockIcon = false;  // while the button can't be pressed

  // The default caption is "OK".
  void Initialise(const std::optional<std::string>& text = {}, ButtonIcon imageLeft = ButtonIcon::None,
                  ButtonIcon imageRight = ButtonIcon::None, ColourTheme colour = ColourTheme::Blue,
                  bool interactable = true, bool showLock = false);

  bool Interactable() const { return button->IsPressable(); }
  void SetInteractable(bool on);
  void SetPressState(bool pressed);
  void SetIconImage(const Ref<Image>& icon, ButtonIcon image, ColourTheme iconColour);
  void SetContentColour(const Color& colour);  // caption and icons

  void Awake() override;
  void OnDisable() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;

  FIELDS(button, layout, border, fill, label, colourTheme, lockIcon, leftIcon, rightIcon, buttonLayout, labelLayout,
         onPointerEnter, onPointerExit, showLockIcon)
  ACTIONS(SetInteractable)

 private:
  std::optional<int> buttonDepth;  // measured at the first press

  void ApplyTheme();
  void FitToStar(bool hasStar);
};
