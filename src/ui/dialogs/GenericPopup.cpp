#include "ui/dialogs/GenericPopup.h"

COMPONENT(GenericPopup)

void GenericPopup::Awake() {
  startContentScale = content->Scale().x;
  startBackgroundAlpha = background ? background->Opacity() : 0;
  closeButton->onClick.Add(this, [this] { closeCallback.Call(); });
}

void GenericPopup::ShowPopup(Content showing) {
  if (showing.title) titleText->SetText(*showing.title);
  if (showing.message) messageText->SetText(*showing.message);
  primaryButton->Initialise(showing.primaryButtonText, showing.primaryButtonImageLeft, showing.primaryButtonImageRight,
                            showing.primaryButtonColour, showing.primaryTextColour, showing.primaryButtonOnClick);

  const bool hasSecondaryButton = showing.secondaryButtonText.has_value();
  if (secondaryButton) secondaryButton->object->SetActive(hasSecondaryButton);
  if (secondaryButton && hasSecondaryButton) {
    secondaryButton->Initialise(showing.secondaryButtonText, showing.secondaryButtonImageLeft,
                                showing.secondaryButtonImageRight, showing.secondaryButtonColour,
                                showing.secondaryTextColour, showing.secondaryButtonOnClick);
  }

  closeCallback = showing.closeButtonOnClick;
  object->SetAsLastSibling();
  Open();
}

void GenericPopup::SetBackgroundFade(float fraction) {
  if (background) background->SetOpacity(startBackgroundAlpha * fraction);
}
