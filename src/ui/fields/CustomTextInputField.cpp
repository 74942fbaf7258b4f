#include "ui/fields/CustomTextInputField.h"

#include "core/BuildSettings.h"
#include "engine/values/Log.h"
#include "network/AnalyticsManager.h"

COMPONENT(CustomTextInputField)

static constexpr float ringWidth = 4, roomForIcon = 50;

static void SetRightInset(UIRoundedRect& fill, float inset) {
  Edges offsets = fill.object->Offsets();
  offsets.right = inset;
  fill.object->SetOffsets(offsets);
}

void CustomTextInputField::Start() {
  messageText->object->SetActive(showMessageOnStart);
  inputField->onEnd.Add(this, [this](const std::string&) { onEndEditTriggered = true; });
  inputField->onSubmit.Add(this, [this](const std::string&) {
    if (ReturnPressed()) FormFields::Press(buttonToClickOnEnter);
  });
  inputField->onSelect.Add(this, [this] {
    if (IsChromebook()) return;
    bool secure = IsSecure();
    touchScreenKeyboard = TouchScreenKeyboard::Open({.layout = keyboardType, .singleLine = secure, .secure = secure});
  });
}

void CustomTextInputField::LogSelection(const std::string& inputName) {
  AnalyticsManager::LogEvent("input_selected", "input_name", inputName);
}

bool CustomTextInputField::IsSecure() const { return object->name.find("Password") != std::string::npos; }

// --- Moving the focus

void CustomTextInputField::Update() {
  if (!inputField) return;
  FormFields::ReportTo(slideInputField, *inputField, *object);
  if (attention.IsHere() && (onEndEditTriggered || Input::IsKeyDown(Key::Tab))) MoveFocus();
  onEndEditTriggered = false;
}

void CustomTextInputField::LateUpdate() {
  if (inputField) attention.EndFrame(*inputField);
}

bool CustomTextInputField::ReturnPressed() const {
  bool isDone = TouchScreenKeyboard::IsSupported() && touchScreenKeyboard && touchScreenKeyboard->IsDone();
  return FormFields::IsReturnDown() || isDone;
}

void CustomTextInputField::MoveFocus() {
  bool tab = Input::IsKeyDown(Key::Tab), backwards = Input::IsShiftHeld();
  if (nextField) {
    if (ReturnPressed() || (tab && !backwards)) nextField->BeginEditing();
  } else if (tab && backwards && formFirstField) {
    formFirstField->BeginEditing();
  } else {
    inputField->EndEditing();  // only this one, because the child may have tapped another field
  }
}

// --- Look

void CustomTextInputField::UpdateField(bool validated, std::optional<std::string> newMessage, bool alwaysShowMessage) {
  if (!inputField) {
    if (BuildSettings::Instance->isDevelopmentEnabled) Log::Error("Field was destroyed!");
    return;
  }
  messageText->object->SetActive((newMessage && !validated) || alwaysShowMessage);
  if (newMessage) messageText->SetText(*newMessage);
  messageText->SetColor(!validated ? errorColor : alwaysShowMessage ? validatedColor : messageColor);
  ShowIcons(validated, !validated);
  const Color& ring = validated ? validatedColor : errorColor;
  ShowRing(ring, ring);
  SetRightInset(*fill, roomForIcon);
  errorFill->SetColor(ring);
}

void CustomTextInputField::NormalState(bool resetField, std::optional<std::string> newMessage) {
  if (resetField) inputField->SetText("");
  messageText->object->SetActive(showMessageOnStart);
  if (newMessage) messageText->SetText(*newMessage);
  messageText->SetColor(messageColor);
  ShowIcons(false, false);
  ShowRing(normalColor, activeColor);
  SetRightInset(*fill, ringWidth);
  errorFill->SetColor(Color(1, 1, 1, 1));
}

void CustomTextInputField::ErrorState(std::optional<std::string> errorMessage) {
  messageText->object->SetActive(errorMessage.has_value());
  if (errorMessage) messageText->SetText(*errorMessage);
  messageText->SetColor(errorColor);
  ShowIcons(false, true);
  ShowRing(errorColor, errorColor);
  SetRightInset(*fill, roomForIcon);
  errorFill->SetColor(errorColor);
}

void CustomTextInputField::ShowRing(const Color& atRest, const Color& inUse) {
  inputField->SetNormalColor(atRest);
  inputField->SetHoverColor(inUse);
  inputField->SetPressedColor(inUse);
  inputField->SetOffColor(inUse);
  inputField->SetEditingColor(inUse);
}

void CustomTextInputField::ShowIcons(bool complete, bool error) {
  if (completeIcon) completeIcon->SetActive(complete);
  if (errorIcon) errorIcon->SetActive(error);
}
