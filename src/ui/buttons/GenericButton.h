// The older coloured button of GenericPopup, with a caption and an optional arrow on each side.
#pragma once

#include <optional>
#include <string>

#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"
#include "ui/buttons/CompositeButton.h"

class GenericButton : public Component {
 public:
  enum class ButtonImage { Arrow, None };
  enum class ButtonColour { Blue, Green, Yellow, White };
  enum class TextColour { White, Grey, Blue };

  Ref<Image> border, fill;  // base and face
  Ref<Text> label;
  OptionalRef<Button> button;  // used if there's no compositeButton
  OptionalRef<CompositeButton> compositeButton;
  OptionalRef<Image> leftIcon, rightIcon;
  Picture arrow;  // points to the right

  // The default caption is "OK". Removes any click actions that were set by code, even if `onClick` is empty, but keeps
  // those from the layout file.
  Task<void> Initialise(std::optional<std::string> text = {}, ButtonImage imageLeft = ButtonImage::None,
                        ButtonImage imageRight = ButtonImage::None, ButtonColour colour = ButtonColour::Blue,
                        TextColour textColour = TextColour::White, Callback<> onClick = {}, bool interactable = true);
  void SetIconImage(const Ref<Image>& icon, ButtonImage image, TextColour iconColour);

  FIELDS(border, fill, label, button, compositeButton, leftIcon, rightIcon, arrow)

 private:
  void SetUpButton(const Callback<>& onClick, bool interactable);
};
