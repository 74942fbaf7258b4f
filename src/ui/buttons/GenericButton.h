// The older coloured button of GenericPopup: a caption and an arrow on either side.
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
  Optional<Button> button;  // used when there is no composite one
  Optional<CompositeButton> compositeButton;
  Optional<Image> leftIcon, rightIcon;
  Picture arrow;  // points to the right

  // Without a text it says "OK". Actions of the layout file stay, earlier ones of code go.
  Task<void> Initialise(std::optional<std::string> text = {}, ButtonImage imageLeft = ButtonImage::None,
                        ButtonImage imageRight = ButtonImage::None, ButtonColour colour = ButtonColour::Blue,
                        TextColour textColour = TextColour::White, Callback<> onClick = {}, bool interactable = true);
  void SetIconImage(const Ref<Image>& icon, ButtonImage image, TextColour iconColour);

  FIELDS(border, fill, label, button, compositeButton, leftIcon, rightIcon, arrow)

 private:
  void SetUpButton(const Callback<>& onClick, bool interactable);
};
