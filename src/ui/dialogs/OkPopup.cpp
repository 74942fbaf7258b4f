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
  if (closeButton) closeButton->SetActive(content.showCloseButton);
  titleText->SetText(content.title);
  titleBar->object->SetActive(content.error && !content.title.empty());
  titleBar->object->Parent()->SetActive(!content.title.empty() || content.showCloseButton);
  messageText->SetText(content.message);
  buttonText->SetText(content.okButtonText ? *content.okButtonText : Terms::buttonOK());
  if (content.position) object->SetPositionInWorldUnits(*content.position);
  object->SetAsLastSibling();
  ApplyColours(content.error);

  bool closesFirst = content.dismissOnOk || !content.okButtonOnClick;
  okButton->onClick.RemoveAllListeners();
  okButton->onClick.Add(this, [this, closesFirst, callback = content.okButtonOnClick] {
    if (closesFirst) ClosePopup();
    callback.Call();
  });
  object->SetActive(true);
  Input::IgnoreSecondTap();
  LayoutNow(*messageText->object);
}

void OkPopup::ApplyColours(bool error) {
  Color colour = error ? BrandColor::ErrorRed : defaultColor;
  okButtonBorder->SetColor(colour);
  okButton->object->Get<UIRoundedRect>()->SetColor(BrandColor::SetShade(colour, 0.3f));
}

void OkPopup::BackgroundPressed() {
  if (shouldBackgroundPressDismiss && Clock::Now() >= shownAt + AnimatedPopup::fadeTime) ClosePopup();
}

void OkPopup::ClosePopup() {
  if (object->IsActive()) Input::IgnorePressesFor(AnimatedPopup::fadeTime);
  object->SetActive(false);
}
