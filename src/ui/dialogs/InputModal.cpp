#include "ui/dialogs/InputModal.h"

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"

COMPONENT(InputModal)

void InputModal::Start() {
  if (dictionaries) dictionaries->LoadBadWords(/*loadForbiddenWords=*/true);
}

void InputModal::ShowPopup(Content content) {
  ChoiceModal::ShowPopup(std::move(content));
  if (Input()) Input()->SetText("");
  onEditCallback.Call();
  DisplayInputSelection(false);
}

void InputModal::DisplayInputSelection(bool selected) {
  inputBorder->SetColor(selected ? BrandColor::DarkBlue : BrandColor::SetSaturation(BrandColor::LightBlue, 0.8f));
}

void InputModal::DefaultButtonValidation() {
  const std::string text = Input() ? Input()->GetText() : "";
  const bool isBlocked = ReportContainsBadWord(text, dictionaries);
  primaryButton->button->SetPressable(!text.empty() && !isBlocked);
  const Ref<SceneObject> warningRow = secondaryMessageText->object->Parent();
  warningRow->SetActive(isBlocked);
}
