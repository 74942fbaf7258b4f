#include "ui/dialogs/OkPopup.h"

#include "engine/input/Pointer.h"
#include "engine/ui/Layout.h"
#include "engine/values/Clock.h"
#include "localisation/Terms.h"
#include "ui/dialogs/AnimatedPopup.h"

COMPONENT(OkPopup)

void OkPopup::Start() {
  if (!hasBeenShown) object->SetActive(false);
}

void OkPopup::ShowPopup(Content content) {
  hasBeenShown = true;
  shownAt = Clock::Now();
  shouldBackgroundPressDismiss = content.dismissOnBackground;

  const bool hasTitle = !content.title.empty();
  SceneObject& heading = *titleBar->object->Parent();  // the row with the red bar and the title
  if (closeButton) closeButton->SetActive(content.showCloseButton);
  titleText->SetText(content.title);
  titleBar->object->SetActive(content.error && hasTitle);
  heading.SetActive(hasTitle || content.showCloseButton);
  messageText->SetText(content.message);
  buttonText->SetText(content.okButtonText ? *content.okButtonText : Terms::buttonOK());
  if (content.position) object->SetPositionInWorldUnits(*content.position);
  object->SetAsLastSibling();
  ApplyColours(content.error);
  SetUpOkButton(content);

  object->SetActive(true);
  Input::IgnoreSecondTap();
  LayoutNow(*messageText->object);
}

void OkPopup::SetUpOkButton(const Content& content) {
  const bool closesFirst = content.dismissOnOk || !content.okButtonOnClick;
  okButton->onClick.RemoveAllListeners();
  okButton->onClick.Add(this, [this, closesFirst, callback = content.okButtonOnClick] {
    if (closesFirst) ClosePopup();
    callback.Call();
  });
}

void OkPopup::ApplyColours(bool error) {
  const Color colour = error ? BrandColor::ErrorRed : defaultColor;
  okButtonBorder->SetColor(colour);
  okButton->object->Get<UIRoundedRect>()->SetColor(BrandColor::SetShade(colour, 0.3f));
}

void OkPopup::BackgroundPressed() {
  // Ignore the second tap of a child who has tapped twice to open the popup.
  const bool hasJustOpened = Clock::Now() < shownAt + AnimatedPopup::fadeTime;
  if (shouldBackgroundPressDismiss && !hasJustOpened) ClosePopup();
}

void OkPopup::ClosePopup() {
  if (object->IsActive()) Input::IgnorePressesFor(AnimatedPopup::fadeTime);
  object->SetActive(false);
}
