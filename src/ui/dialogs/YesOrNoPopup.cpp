#include "ui/dialogs/YesOrNoPopup.h"

#include "engine/input/Pointer.h"
#include "localisation/Terms.h"
#include "ui/dialogs/AnimatedPopup.h"

COMPONENT(YesOrNoPopup)

void YesOrNoPopup::Start() {
  if (!hasBeenShown) object->SetActive(false);
}

void YesOrNoPopup::ShowPopup(Content content) {
  hasBeenShown = true;
  const bool hasTitle = !content.title.empty();
  SceneObject& heading = *header->object->Parent();  // the row with the red bar and the title
  titleText->SetText(content.title);
  header->object->SetActive(content.error && hasTitle);
  heading.SetActive(hasTitle || content.showCloseButton);
  messageText->SetText(content.message);
  if (content.position) object->SetPositionInWorldUnits(*content.position);

  SetUpButton(*yesButton, content.yesButtonText.value_or(Terms::buttonYes()), content.yesButtonOnClick);
  SetUpButton(*noButton, content.noButtonText.value_or(Terms::buttonNo()), content.noButtonOnClick);
  yesButton->object->SetSiblingIndex(content.yesOnLeft ? 0 : 1);
  ApplyColours(content.error);
  closeButton->object->SetActive(content.showCloseButton);

  object->SetActive(true);
  Input::IgnoreSecondTap();
  LayoutNow(*messageText->object);
}

void YesOrNoPopup::SetUpButton(Button& button, const std::string& caption, std::vector<Callback<>> callbacks) {
  button.object->GetInSubtree<Text>(true)->SetText(caption);
  button.onClick.RemoveAllListeners();
  button.onClick.Add(this, [this, callbacks] {
    ClosePopup();
    for (const Callback<>& callback : callbacks) callback.Call();
  });
}

// Only the Yes button gets the colour. The No button is white.
void YesOrNoPopup::ApplyColours(bool error) {
  const Color colour = error ? BrandColor::ErrorRed : defaultColor;
  yesButton->object->GetInDirectChild<UIRoundedRect>()->SetColor(colour);
  yesButton->object->Get<UIRoundedRect>()->SetColor(BrandColor::SetShade(colour, 0.3f));
}

void YesOrNoPopup::ClosePopup() {
  if (object->IsActive()) Input::IgnorePressesFor(AnimatedPopup::fadeTime);
  object->SetActive(false);
}
