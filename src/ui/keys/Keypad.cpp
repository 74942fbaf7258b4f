#include "ui/keys/Keypad.h"

#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"
#include "localisation/ILocalizationManager.h"
#include "ui/dialogs/ModalBackdrop.h"
#include "ui/keys/InputUtil.h"
#include "ui/keys/TypedText.h"

COMPONENT(Keypad)

bool Keypad::OtherLocale() {
  if (!otherLocale) otherLocale = ILocalizationManager::CurrentCulture().DecimalSeparator() == ",";
  return *otherLocale;
}

Ref<Button> Keypad::GetButton(const std::string& name) const {
  for (const Ref<Button>& button : buttons)
    if (button->object->name == name) return button;
  return {};
}

void Keypad::ShowLayout(const std::string& layout) {
  for (const Ref<Text>& caption : object->GetAllInSubtree<Text>(true)) {
    const std::string& name = caption->object->name;
    if (name == "Script" || name == "Superscript" || name == "Subscript") caption->object->SetActive(name == layout);
  }
}

void Keypad::Start() {
  buttons = object->GetAllInSubtree<Button>();
  for (const Ref<Button>& key : buttons) SetUpKey(key);
}

// A key always types the caption that it has now, even if the caption changes later.
void Keypad::SetUpKey(const Ref<Button>& key) {
  Ref<Text> caption = key->object->GetInSubtree<Text>();
  if (caption && caption->GetText() == "." && OtherLocale()) caption->SetText(",");
  std::string text = caption ? caption->GetText() : "", name = key->object->name;

  auto onClick = [&](std::function<void()> action) { key->onClick.Add(this, std::move(action)); };
  if (name == "Delete") {
    deleteButton = key;
    onClick([this] { PressDelete(); });
  } else if (name == "Done") {
    doneButton = key;
    onClick([this] { doneAction.Call(); });
  } else if (name == "Arrow") {
    arrowButton = key;
    onClick([this] { arrowAction.Call(); });
  } else if (Pattern("^[a-zA-Z0-9\\.,]$").IsFoundIn(text)) {
    onClick([this, text] { PressCharacter(text); });
  }
}

void Keypad::PressCharacter(const std::string& character) {
  if (numberOverride) return numberOverride.Call(character);
  if (auto label = Target()) {
    std::string text = TypedText::WithoutPlaceholder(label->GetText());
    bool isSecondSign = (character == "." || character == ",") && text.find(character) != text.npos;
    if (Chars::Length(text) < maxTextLength) {
      if (isSecondSign) return;
      text += character;
    }
    label->SetText(text);
  }
  numberExtension.Call();
}

void Keypad::PressDelete() {
  if (backspaceOverride) {
    backspaceOverride.Call();
  } else {
    auto label = Target();
    if (!label) return;
    label->SetText(TypedText::WithoutLastCharacter(label->GetText()));
  }
  backspaceExtension.Call();
}

// --- A real keyboard

void Keypad::Update() {
  if (!keypadEnabled || ModalBackdrop::Covers(*object)) return;
  if (deleteButton && InputUtil::GetKeyDown(Key::Backspace)) deleteButton->Press();
  // On a German keyboard, the keypad's decimal key types a comma. Always use the separator of the app's language.
  const bool isDecimalKey = InputUtil::GetKeyDown(Key::KeypadPoint);
  for (char32_t typed : Chars::ToCodePoints(InputUtil::GetInputString())) {
    const bool isDecimalSign = isDecimalKey && (typed == '.' || typed == ',');
    PressMatchingKey(isDecimalSign ? OtherLocale() ? "," : "." : Chars::FromCodePoint(typed));
  }
  bool isReturn = InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter);
  if (isReturn && doneButton && doneButton->IsEnabled() && doneButton->IsPressable()) doneButton->Press();
}

void Keypad::PressMatchingKey(const std::string& typed) {
  const Culture& culture = Culture::Invariant();
  for (const Ref<Button>& key : buttons) {
    auto caption = key->object->GetInSubtree<Text>();
    if (caption && culture.Upper(caption->GetText()) == culture.Upper(typed)) return key->Press();
  }
}
