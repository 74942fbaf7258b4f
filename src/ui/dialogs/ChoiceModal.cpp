#include "ui/dialogs/ChoiceModal.h"

#include "core/Util.h"
#include "core/colours/BrandColor.h"

COMPONENT(ChoiceModal)

static Color ColourOf(ChoiceModal::IconColour colour) {
  switch (colour) {
    case ChoiceModal::IconColour::WarningRed: return Color::Hex(0xFD3358);
    case ChoiceModal::IconColour::Yellow: return BrandColor::Yellow;
    default: return Color(1, 1, 1, 1);
  }
}

static void SetOptionalText(const Ref<Text>& label, const std::optional<std::string>& text) {
  if (!label) return;
  label->object->SetActive(text.has_value());
  if (text) label->SetText(*text);
}

void ChoiceModal::ShowPopup(Content content) {
  closeCallback = content.closeButtonOnClick;
  primaryCallback = content.primaryButtonOnClick;
  secondaryCallback = content.secondaryButtonOnClick;
  animationEndCallback = content.animationEndCallback;
  ignoreBackgroundOnClick = content.ignoreBackgroundOnClick;
  keepOpenOnPress = content.keepOpenOnPress;

  title->SetText(content.title.value_or(""));
  UpdateIcons(content);
  SetOptionalText(messageText, content.message);
  SetOptionalText(secondaryMessageText, content.secondaryMessage);
  UpdateButtons(content);
  Open();
}

void ChoiceModal::UpdateButtons(const Content& content) {
  if (primaryButton) {
    primaryButton->Initialise(content.primaryLabel, content.primaryLeftIcon, content.primaryRightIcon,
                              content.primaryColour);
  }

  const bool hasSecondaryButton = content.secondaryLabel.has_value();
  if (secondaryButton) secondaryButton->object->SetActive(hasSecondaryButton);
  if (secondaryButton && hasSecondaryButton) {
    secondaryButton->Initialise(content.secondaryLabel, content.secondaryLeftIcon, content.secondaryRightIcon,
                                content.secondaryColour);
  }

  const Ref<Button> backgroundButton = background ? background->object->Get<Button>() : Ref<Button>();
  if (backgroundButton) backgroundButton->SetPressable(!content.ignoreBackgroundOnClick);
}

void ChoiceModal::UpdateIcons(const Content& content) {
  if (iconSection) iconSection->SetActive(content.icon.has_value());
  if (icon && content.icon) {
    Util::LoadSpriteToImage(*content.icon, icon);
    icon->SetColor(ColourOf(content.iconColour));
  }

  if (!titleIcon) return;
  const bool isWarning = content.titleIcon == TitleIcon::Warning;
  titleIcon->object->SetActive(isWarning);
  if (!isWarning) return;
  Util::LoadSpriteToImage("icons/warning", titleIcon);
  titleIcon->SetColor(ColourOf(content.titleIconColour));
}

void ChoiceModal::SetBackgroundFade(float fraction) {
  constexpr float fullOpacity = 0.6f;
  if (background) background->SetOpacity(fullOpacity * fraction);
}

// --- Presses

void ChoiceModal::PrimaryButtonPressed() {
  if (!keepOpenOnPress) ClosePopup(/*animate=*/false);
  primaryCallback.Call();
}

void ChoiceModal::SecondaryButtonPressed() {
  if (!keepOpenOnPress) ClosePopup(/*animate=*/false);
  secondaryCallback.Call();
}

void ChoiceModal::CloseButtonPressed() {
  ClosePopup();
  closeCallback.Call();
}

void ChoiceModal::BackgroundPressed() { ClosePopup(); }
