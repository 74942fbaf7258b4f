#include "ui/fields/CustomTextInputField.h"

#include "core/BuildSettings.h"
#include "engine/values/Log.h"
#include "network/AnalyticsManager.h"

COMPONENT(CustomTextInputField)

static constexpr float borderWidth = 4, roomForIcon = 50;

static void SetRightInset(UIRoundedRect& fill, float inset) {
  Edges offsets = fill.object->OffsetsFromAnchors();
  offsets.right = inset;
  fill.object->SetOffsetsFromAnchors(offsets);
}

void CustomTextInputField::Start() {
  messageText->object->SetActive(showMessageOnStart);
  inputField->onEnd.Add(this, [this](const std::string&) { onEndEditTriggered = true; });
  inputField->onSubmit.Add(this, [this](const std::string&) {
    if (ReturnPressed()) FormFields::Press(buttonToClickOnEnter);
  });
  inputField->onSelect.Add(this, [this] {
    if (!IsChromebook()) touchScreenKeyboard = TouchScreenKeyboard::Open();
  });
}

void CustomTextInputField::LogSelection(const std::string& inputName) {
  AnalyticsManager::LogEvent("input_selected", "input_name", inputName);
}

// --- Moving the focus

void CustomTextInputField::Update() {
  if (!inputField) return;
  FormFields::UpdateActiveInputField(slideInputField, *inputField, *object);
  const bool wasLeftByKey = attention.WasFocused() && (onEndEditTriggered || Input::WasKeyPressed(Key::Tab));
  if (wasLeftByKey) MoveFocusWithKeys();
  onEndEditTriggered = false;
}

void CustomTextInputField::LateUpdate() {
  if (inputField) attention.RecordFocus(*inputField);
}

bool CustomTextInputField::ReturnPressed() const {
  const bool isDone = TouchScreenKeyboard::IsSupported() && touchScreenKeyboard && touchScreenKeyboard->IsDone();
  return FormFields::WasReturnPressed() || isDone;
}

void CustomTextInputField::MoveFocusWithKeys() {
  const bool isTab = Input::WasKeyPressed(Key::Tab);
  const bool isBackwards = Input::IsShiftHeld();
  if (nextField) {
    const bool goesOn = ReturnPressed() || (isTab && !isBackwards);
    if (goesOn) nextField->BeginEditing();
    return;
  }

  // From the last field, Shift+Tab leads back to the first one.
  const bool startsAgain = isTab && isBackwards && formFirstField;
  if (startsAgain) formFirstField->BeginEditing();
  else inputField->EndEditing();  // only this one, because the child may have tapped another field
}

// --- Look

void CustomTextInputField::UpdateField(bool validated, std::optional<std::string> newMessage, bool alwaysShowMessage) {
  if (!inputField) {
    if (BuildSettings::Instance->isDevelopmentEnabled) Log::Error("Field was destroyed!");
    return;
  }

  const bool explainsError = newMessage && !validated;
  messageText->object->SetActive(explainsError || alwaysShowMessage);
  if (newMessage) messageText->SetText(*newMessage);
  if (!validated) messageText->SetColor(errorColor);
  else messageText->SetColor(alwaysShowMessage ? validatedColor : messageColor);
  ShowVerdict(validated);
}

void CustomTextInputField::NormalState(bool resetField, std::optional<std::string> newMessage) {
  if (resetField) inputField->SetText("");
  messageText->object->SetActive(showMessageOnStart);
  if (newMessage) messageText->SetText(*newMessage);
  messageText->SetColor(messageColor);

  UpdateIcons(/*complete=*/false, /*error=*/false);
  SetBorderColours(normalColor, activeColor);
  SetRightInset(*fill, borderWidth);
  errorFill->SetColor(Color(1, 1, 1, 1));
}

void CustomTextInputField::ErrorState(std::optional<std::string> errorMessage) {
  messageText->object->SetActive(errorMessage.has_value());
  if (errorMessage) messageText->SetText(*errorMessage);
  messageText->SetColor(errorColor);
  ShowVerdict(/*validated=*/false);
}

// Shows a tick or a cross, in front of the colour of the border.
void CustomTextInputField::ShowVerdict(bool validated) {
  const Color& colour = validated ? validatedColor : errorColor;
  UpdateIcons(/*complete=*/validated, /*error=*/!validated);
  SetBorderColours(colour, colour);
  SetRightInset(*fill, roomForIcon);
  errorFill->SetColor(colour);
}

void CustomTextInputField::SetBorderColours(const Color& normal, const Color& active) {
  inputField->SetNormalColor(normal);
  inputField->SetHoverColor(active);
  inputField->SetPressedColor(active);
  inputField->SetDisabledColor(active);
  inputField->SetEditingColor(active);
}

void CustomTextInputField::UpdateIcons(bool complete, bool error) {
  if (completeIcon) completeIcon->SetActive(complete);
  if (errorIcon) errorIcon->SetActive(error);
}
