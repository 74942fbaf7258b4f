#include "ui/buttons/GenericButton.h"

#include <array>

#include "engine/drawing/graphics/Effects.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "localisation/Terms.h"

COMPONENT(GenericButton)

namespace {
struct GenericButtonColours {
  Color fill, border;
};
constexpr std::array<GenericButtonColours, 4> genericButtonColours = {{{Color::Hex(0x0085FD), Color::Hex(0x005DB1)},
                                                                       {Color::Hex(0x69E59B), Color::Hex(0x04943E)},
                                                                       {Color::Hex(0xFED571), Color::Hex(0xFDB913)},
                                                                       {Color::Hex(0xFFFFFF), Color::Hex(0xEEEEEE)}}};
constexpr std::array<Color, 3> genericTextColours = {Color::Hex(0xFFFFFF), Color::Hex(0x555555), Color::Hex(0x00284C)};
}  // namespace

Task<void> GenericButton::Initialise(std::optional<std::string> text, ButtonImage imageLeft, ButtonImage imageRight,
                                     ButtonColour colour, TextColour textColour, Callback<> onClick,
                                     bool interactable) {
  label->SetText(text ? *text : Terms::buttonOK());
  SetIconImage(leftIcon, imageLeft, textColour);
  SetIconImage(rightIcon, imageRight, textColour);
  fill->SetColor(genericButtonColours[size_t(colour)].fill);
  border->SetColor(genericButtonColours[size_t(colour)].border);
  label->SetColor(genericTextColours[size_t(textColour)]);
  if (auto outline = border->object->Get<Outline>()) outline->SetEnabled(colour == ButtonColour::White);
  SetUpButton(onClick, interactable);

  co_await NextPhysicsStep();  // by then, any other text that changes at the same time has been set
  if (border) LayoutNow(*border->object);
}

void GenericButton::SetUpButton(const Callback<>& onClick, bool interactable) {
  const Ref<Button> clickedButton = compositeButton ? compositeButton->button : button;
  if (clickedButton) {
    clickedButton->onClick.RemoveAllListeners();
    if (onClick) clickedButton->onClick.Add(this, [onClick] { onClick.Call(); });
  }
  if (compositeButton) compositeButton->SetEnabled(interactable);
  else if (button) button->SetPressable(interactable);
}

void GenericButton::SetIconImage(const Ref<Image>& icon, ButtonImage image, TextColour iconColour) {
  if (!icon) return;
  const bool hasIcon = image != ButtonImage::None;
  icon->object->SetActive(hasIcon);
  if (!hasIcon) return;
  icon->SetPicture(arrow);
  icon->SetColor(genericTextColours[size_t(iconColour)]);
  if (icon == leftIcon) icon->object->SetRotation(180);  // the picture points to the right
}
