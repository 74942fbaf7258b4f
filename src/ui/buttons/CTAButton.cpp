#include "ui/buttons/CTAButton.h"

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/values/culture/Culture.h"
#include "localisation/Terms.h"
#include "ui/buttons/ButtonPressEffect.h"

COMPONENT(CTAButton)

namespace {
struct CTAButtonColours {
  Color fill, border, content;
};

CTAButtonColours NormalColours(CTAButton::ColourTheme theme) {
  switch (theme) {
    case CTAButton::ColourTheme::Green: return {Palette::play, Palette::playEdge, Palette::caption};
    case CTAButton::ColourTheme::White: return {Palette::surface, Palette::surfaceEdge, Palette::caption};
    default: return {Palette::primary, Palette::primaryEdge, Palette::surface};
  }
}

CTAButtonColours HoverColours(CTAButton::ColourTheme theme) {
  switch (theme) {
    case CTAButton::ColourTheme::Green:
      return {BrandColor::SetShade(BrandColor::Green, 0.3f), Palette::playEdge, Palette::surface};
    case CTAButton::ColourTheme::White: return {Palette::surface, BrandColor::CTABlue, BrandColor::CTABlue};
    default: return {BrandColor::SetShade(BrandColor::DarkBlue, 0.3f), Palette::primaryEdge, Palette::surface};
  }
}

void ApplyColours(CTAButton& button, const CTAButtonColours& colours) {
  if (button.colourTheme == CTAButton::ColourTheme::Custom) return;
  button.border->SetColor(colours.border);
  button.fill->SetColor(colours.fill);
  button.SetContentColour(colours.content);
}

constexpr float defaultButtonHeight = 84, starButtonHeight = 120, starButtonLabelWidth = 163;
}  // namespace

void CTAButton::Initialise(const std::optional<std::string>& text, ButtonIcon imageLeft, ButtonIcon imageRight,
                           ColourTheme colour, bool interactable, bool showLock) {
  showLockIcon = showLock;
  label->SetText(text ? *text : Terms::buttonOK());
  colourTheme = colour;
  ApplyTheme();
  FitToStar(imageRight == ButtonIcon::StarIcon);
  SetIconImage(leftIcon, imageLeft, colour);
  SetIconImage(rightIcon, imageRight, colour);
  SetInteractable(interactable);
}

void CTAButton::FitToStar(bool hasStar) {
  constexpr float widthOfContent = -1;
  if (labelLayout) labelLayout->SetPreferredWidth(hasStar ? starButtonLabelWidth : widthOfContent);
  if (buttonLayout) buttonLayout->SetPreferredHeight(hasStar ? starButtonHeight : defaultButtonHeight);
}

void CTAButton::SetInteractable(bool on) {
  button->SetPressable(on);
  if (lockIcon) lockIcon->SetActive(!on && showLockIcon);
}

void CTAButton::SetIconImage(const Ref<Image>& icon, ButtonIcon image, ColourTheme iconColour) {
  if (!icon) return;
  icon->object->SetActive(false);
  if (image == ButtonIcon::None) return;

  const std::string name = Culture::Invariant().Lower(enumNames<ButtonIcon>[size_t(image)]);
  const Picture picture = Util::LoadImage("icons/" + name);
  if (picture) {
    icon->SetPicture(picture);
    icon->object->SetActive(true);
  }
  if (iconColour != ColourTheme::Custom) icon->SetColor(NormalColours(iconColour).content);
}

void CTAButton::SetContentColour(const Color& colour) {
  label->SetColor(colour);
  if (leftIcon) leftIcon->SetColor(colour);
  if (rightIcon) rightIcon->SetColor(colour);
}

void CTAButton::ApplyTheme() {
  ApplyColours(*this, NormalColours(colourTheme));
  if (colourTheme == ColourTheme::Custom) return;
  const bool needsOutline = colourTheme == ColourTheme::White;  // because it may be on a white background
  const Ref<Outline> outline = border->object->Get<Outline>();
  if (outline) outline->SetEnabled(needsOutline);
}

void CTAButton::SetPressState(bool pressed) {
  if (!buttonDepth) buttonDepth = ButtonPressEffect::DepthOf(*fill->object);
  const bool isInstant = !IsActiveAndEnabled();
  ButtonPressEffect::Show(*fill->object, *layout, *buttonDepth, pressed, isInstant);
}

void CTAButton::Awake() { ApplyTheme(); }

// Resets the look, because a button that is hidden during a press gets neither the up nor the exit event.
void CTAButton::OnDisable() {
  if (buttonDepth) SetPressState(false);
  ApplyColours(*this, NormalColours(colourTheme));
}

void CTAButton::OnPointerDown(const PointerEvent&) {
  if (button->IsInteractable()) SetPressState(true);
}

// Removes the hover colours even if the pointer is still over the button, because they would make it look pressed.
void CTAButton::OnPointerUp(const PointerEvent&) {
  if (buttonDepth) SetPressState(false);
  ApplyColours(*this, NormalColours(colourTheme));
}

void CTAButton::OnPointerEnter(const PointerEvent&) {
  if (!button->IsInteractable()) return;
  onPointerEnter.Call();
  ApplyColours(*this, HoverColours(colourTheme));
}

void CTAButton::OnPointerExit(const PointerEvent&) {
  onPointerExit.Call();
  ApplyColours(*this, NormalColours(colourTheme));
}
