#include "login/accesscode/LoginKeyboard.h"

#include <algorithm>
#include <set>

#include "engine/drawing/graphics/Group.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "ui/fields/CustomInputField.h"
#include "ui/fields/PasswordField.h"

COMPONENT(ShowKeyboardButton)
COMPONENT(LoginKeyboard)
COMPONENT(LoginInputField)
COMPONENT(DropdownTemplate)

static Text& LoginKeyLabel(const Ref<Button>& key) { return *key->object->GetInSubtree<Text>(true); }

void LoginKeyboard::OnEnable() {
  ShowCharacterMap(letterMap);
  if (inputField) inputField->BeginEditing();
}

void LoginKeyboard::OnDisable() {
  RemoveInputField();
  if (showKeyboardButton) showKeyboardButton->object->SetActive(false);
}

void LoginKeyboard::Start() {
  buttons = object->GetAllInSubtree<Button>(true);
  // Leave out the button that closes the keyboard, because it isn't a key.
  std::erase_if(buttons, [](const Ref<Button>& key) {
    return key->object->name.starts_with("Confirm") || key->object->name.starts_with("Close");
  });
  UpdateKeys();
  for (const Ref<Button>& key : buttons) SetUpKey(key);
}

// --- The field

// Returns true if the field should start with its placeholder text. Also clears that flag, so that this only happens
// once.
static bool ConsumePlaceholderFlag(SceneObject& field) {
  const Ref<CustomInputField> plain = field.Get<CustomInputField>();
  const Ref<PasswordField> password = field.Get<PasswordField>();
  if (plain && std::exchange(plain->populateWithPlaceholderText, false)) return true;
  return password && std::exchange(password->populateWithPlaceholderText, false);
}

void LoginKeyboard::SetInputField(const Ref<TextField>& field) {
  inputField = field;
  const bool startsWithPlaceholder = ConsumePlaceholderFlag(*field->object);
  if (startsWithPlaceholder) field->SetText(field->Placeholder() ? field->Placeholder()->GetText() : "");
  field->SetCaret(Chars::Length(field->GetText()));
  field->BeginEditing();
}

void LoginKeyboard::RemoveInputField() {
  if (inputField) inputField->EndEditing();
  inputField = {};
  backspaceHeldTime = 0;
  if (object->ActiveSelf()) object->SetActive(false);
}

// Selects the field again, because pressing a key ends editing. Restores the caret a frame later, because selecting a
// field moves the caret to the end.
void LoginKeyboard::ResumeEditing() {
  const int caret = inputField->Caret();
  inputField->BeginEditing();
  After(0, inputField.Get(), [field = inputField, caret] { field->SetCaret(caret); });
}

// --- The keys

void LoginKeyboard::SetUpKey(const Ref<Button>& key) {
  const std::string& name = key->object->name;
  if (name == "Backspace") SetUpBackspace(*key);
  else if (name == "CapsLock") key->onClick.Add(this, [this] { ToggleCaseOrPage(); });
  else if (name == "Symbols") key->onClick.Add(this, [this] { ToggleSymbols(); });
  else if (name == "Done") key->onClick.Add(this, [this] { Done(); });
  else key->onClick.Add(this, [this, key] { TypeCaption(key); });
}

void LoginKeyboard::TypeCaption(const Ref<Button>& key) {
  backspaceHeldTime = 0;
  if (!inputField) return;
  inputField->Type(LoginKeyLabel(key).GetText());
  ResumeEditing();
}

void LoginKeyboard::SetUpBackspace(Button& key) {
  ListenToPointer(*key.object, PointerKind::Down, this, [this](const PointerEvent&) {
    backspaceHeldTime = 1;
    holding.Stop();
    holding = HoldBackspace();
  });
  // Called wherever the finger is lifted, even outside the key.
  ListenToPointer(*key.object, PointerKind::Up, this, [this](const PointerEvent&) { backspaceHeldTime = 0; });
  key.onClick.Add(this, [this] {
    if (!inputField) return;
    inputField->Backspace();
    ResumeEditing();
  });
}

// Deletes characters while backspace is held: the first after half a second, then faster and faster.
Routine LoginKeyboard::HoldBackspace() {
  constexpr int firstPause = 30, shortestPause = 10;  // in sixtieths of a second, like backspaceHeldTime
  int pause = firstPause;
  while (backspaceHeldTime > 0 && inputField) {  // 0 once the key is released
    ++backspaceHeldTime;
    if (backspaceHeldTime > pause) {
      pause = std::max(pause - 3, shortestPause);
      inputField->Backspace();
      backspaceHeldTime = 1;  // begins the next pause; 0 would mean that the key was released
    }
    co_await Frames(1);
  }
}

void LoginKeyboard::Done() {
  if (!inputField) return;
  const Ref<TextField> field = inputField;
  field->EndEditing();

  Ref<TextField> next;
  if (const auto plain = field->object->Get<CustomInputField>()) {
    plain->OnEndEdit();
    next = plain->nextField;
  } else if (const auto password = field->object->Get<PasswordField>()) {
    if (password->buttonToClickOnEnter) password->buttonToClickOnEnter->Press();
    next = password->nextField;
  }

  if (next) SetInputField(next);
  else RemoveInputField();
}

// --- Letters and symbols

void LoginKeyboard::ToggleCaseOrPage() {
  if (currentCharacterMap == letterMap) ShowCharacterMap(Culture::Invariant().Upper(letterMap));
  else if (currentCharacterMap == symbolPage1Map) ShowCharacterMap(symbolPage2Map);
  else if (currentCharacterMap == symbolPage2Map) ShowCharacterMap(symbolPage1Map);
  else ShowCharacterMap(letterMap);
}

void LoginKeyboard::ToggleSymbols() {
  const bool showsLetters = currentCharacterMap == letterMap;
  ShowCharacterMap(showsLetters ? symbolPage1Map : letterMap);
}

void LoginKeyboard::ShowCharacterMap(std::string map) {
  currentCharacterMap = std::move(map);
  UpdateKeys();
}

void LoginKeyboard::UpdateKeys() {
  static const std::set<std::string> specialKeys = {"CapsLock", "EmptyKey", "Space", "Symbols", "Done", "Backspace"};
  if (buttons.empty()) return;

  int index = 0;
  for (const Ref<Button>& key : buttons) {
    if (specialKeys.contains(key->object->name)) continue;
    const std::string character = Chars::Part(currentCharacterMap, index, 1);
    LoginKeyLabel(key).SetText(character);
    key->SetPressable(!character.empty());
    ++index;
  }

  const bool isSymbols = currentCharacterMap == symbolPage1Map || currentCharacterMap == symbolPage2Map;
  SetKeyboardColour(isSymbols);
}

void LoginKeyboard::SetKeyboardColour(bool isSymbols) {
  const bool isLowerCase = currentCharacterMap == letterMap;
  const std::string otherCase = isLowerCase ? "ABC" : "abc";
  const std::string otherSymbols = "=\\<";  // on a page of symbols, the CapsLock key opens the other page
  for (const Ref<Button>& key : buttons) {
    if (key->object->name == "Symbols") LoginKeyLabel(key).SetText(isSymbols ? "ABC" : "?123");
    if (key->object->name == "CapsLock") {
      LoginKeyLabel(key).SetText(isSymbols ? otherSymbols : otherCase);
      const Ref<SceneObject> arrow = key->object->Find("Content/Icon");
      arrow->SetActive(!isSymbols);
      if (!isSymbols) arrow->SetRotation(isLowerCase ? 0 : 180);
    }
  }
}

// --- Helper components

void LoginInputField::OnPointerClick(const PointerEvent&) {
  const Ref<TextField> field = object->Get<TextField>();
  keyboard->object->SetActive(true);
  if (keyboard->GetInputField() != field) keyboard->SetInputField(field);
}

Tween ShowKeyboardButton::Fade(float from, float to) {
  const Ref<Group> group = object->GetOrAdd<Group>();
  Tweens::StopTweensOf(*group);
  group->SetOpacity(from);
  return Tweens::Number(*group, from, to, 0.5f, [group](float opacity) { group->SetOpacity(opacity); });
}

void ShowKeyboardButton::Show() {
  object->SetActive(true);
  Fade(0, 1);
}

void ShowKeyboardButton::Hide() {
  Fade(1, 0).Then(this, [this] { object->SetActive(false); });
}

void DropdownTemplate::Start() {
  object->SetAnchors({0, 0}, {1, 0});
  object->SetPivot({0.5f, 1});
}
