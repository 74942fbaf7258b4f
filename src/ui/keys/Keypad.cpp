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
    const bool belongsToLayout = name == "Script" || name == "Superscript" || name == "Subscript";
    if (belongsToLayout) caption->object->SetActive(name == layout);
  }
}

void Keypad::Start() {
  buttons = object->GetAllInSubtree<Button>();
  for (const Ref<Button>& key : buttons) SetUpKey(key);
}

// A key always types the caption that it has now, even if the caption changes later.
void Keypad::SetUpKey(const Ref<Button>& key) {
  const Ref<Text> caption = key->object->GetInSubtree<Text>();
  const bool isPoint = caption && caption->GetText() == ".";
  if (isPoint && OtherLocale()) caption->SetText(",");
  const std::string text = caption ? caption->GetText() : "";
  const std::string name = key->object->name;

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

static bool IsSecondDecimalSign(const std::string& character, const std::string& text) {
  const bool isDecimalSign = character == "." || character == ",";
  return isDecimalSign && text.contains(character);
}

// The extension also runs if the label is full, but not for a second decimal sign.
void Keypad::PressCharacter(const std::string& character) {
  if (numberOverride) return numberOverride.Call(character);
  const Ref<Text> label = Target();
  if (label) {
    const std::string text = TypedText::WithoutPlaceholder(label->GetText());
    const bool isFull = Chars::Length(text) >= maxTextLength;
    if (!isFull && IsSecondDecimalSign(character, text)) return;
    label->SetText(isFull ? text : text + character);
  }
  numberExtension.Call();
}

void Keypad::PressDelete() {
  if (backspaceOverride) {
    backspaceOverride.Call();
  } else {
    const Ref<Text> label = Target();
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
    if (isDecimalSign) PressMatchingKey(OtherLocale() ? "," : ".");
    else PressMatchingKey(Chars::FromCodePoint(typed));
  }

  const bool isReturn = InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter);
  if (isReturn && doneButton && doneButton->IsEnabled() && doneButton->IsPressable()) doneButton->Press();
}

void Keypad::PressMatchingKey(const std::string& typed) {
  const Culture& culture = Culture::Invariant();
  for (const Ref<Button>& key : buttons) {
    const Ref<Text> caption = key->object->GetInSubtree<Text>();
    const bool isMatch = caption && culture.Upper(caption->GetText()) == culture.Upper(typed);
    if (isMatch) return key->Press();
  }
}
