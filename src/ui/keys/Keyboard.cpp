#include "ui/keys/Keyboard.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/tasks/Waits.h"
#include "engine/values/culture/Culture.h"
#include "ui/buttons/HoverColours.h"
#include "ui/dialogs/ModalBackdrop.h"
#include "ui/keys/InputUtil.h"
#include "ui/keys/TypedText.h"

COMPONENT(Keyboard)

namespace {
// A key's letter and its symbol have the same index.
constexpr std::u32string_view letterMap = U"qwertyuiopasdfghjklzxcvbnm";
constexpr std::u32string_view symbolMap = U"1234567890?!.,\"':()#&–_+=;";

Ref<Text> KeyCaption(const Ref<Button>& key) { return key->object->GetInSubtree<Text>(); }
std::string KeyText(const Ref<Button>& key) {
  auto caption = KeyCaption(key);
  return caption ? caption->GetText() : "";
}
// A key may have a caption that only identifies it, followed by the word that the child reads.
Ref<Text> VisibleWord(const Ref<Button>& key) { return key->object->GetAllInSubtree<Text>().back(); }
Ref<Image> KeyFace(const Ref<Button>& key) {
  auto face = key->object->Find("face");
  return face ? face->Get<Image>() : key->object->Get<Image>();
}

// Only finds captions of a single character, because "Aa" isn't a letter.
size_t IndexIn(std::u32string_view map, const std::string& caption) {
  std::u32string code = Chars::ToCodePoints(caption);
  return code.size() == 1 ? map.find(code[0]) : map.npos;
}
bool IsIn(std::u32string_view map, const std::string& caption) { return IndexIn(map, caption) != map.npos; }
bool IsSmallLetter(const std::string& caption) { return IsIn(letterMap, caption); }
std::string Small(const std::string& caption) { return Culture::Invariant().Lower(caption); }
std::string Capital(const std::string& caption) { return Culture::Invariant().Upper(caption); }
bool IsLetter(const std::string& caption) { return IsSmallLetter(Small(caption)); }
bool IsCapital(const std::string& caption) { return IsLetter(caption) && !IsSmallLetter(caption); }

void SetKeyOpacity(const Ref<Button>& key, float opacity) {
  if (auto group = key->object->Get<Group>()) group->SetOpacity(opacity);
}
}  // namespace

// --- Setting up

void Keyboard::Start() {
  buttons = object->GetAllInSubtree<Button>();
  std::erase_if(buttons, [](const Ref<Button>& button) { return button->object->name.starts_with("Confirm"); });
  for (const Ref<Button>& key : buttons) SetUpKey(key);
}

void Keyboard::SetUpKey(const Ref<Button>& key) {
  std::string caption = KeyText(key);
  auto onClick = [&](std::function<void()> action) { key->onClick.Add(this, std::move(action)); };
  if (caption == "backspace") {
    onClick([this] { RemoveCharacter(); });
    ListenToPointer(*key->object, PointerKind::Down, this, [this](const PointerEvent&) { HoldBackspace(); });
    ListenToPointer(*key->object, PointerKind::Up, this, [this](const PointerEvent&) { backspaceHeldTime = 0; });
  } else if (caption == "Aa") {
    onClick([this] { ToggleCase(); });
  } else if (caption == "Done") {
    onClick([this] {
      if (HasAnswer()) doneExtension.Call();
    });
  } else if (key->object->name == "Symbols") {
    onClick([this] { ToggleSymbols(); });
  } else if (caption == " " || IsLetter(caption)) {
    onClick([this, key] { PressLetter(KeyText(key)); });
  }
}

Ref<Button> Keyboard::FindKey(const std::string& caption) const {
  for (const Ref<Button>& key : buttons)
    if (KeyText(key) == caption) return key;
  return {};
}

Ref<Button> Keyboard::FindKeyNamed(const std::string& name) const {
  for (const Ref<Button>& key : buttons)
    if (key->object->name == name) return key;
  return {};
}

// --- Typing and deleting

void Keyboard::PressLetter(const std::string& letter) {
  backspaceHeldTime = 0;
  hasTyped = true;
  if (!target) return;
  std::string text = TypedText::WithoutPlaceholder(target->GetText());
  target->SetText(text);
  if (letterOverride) letterOverride.Call(letter);
  else if (Chars::Length(text) < maxTextLength) target->SetText(text + letter);
  letterExtension.Call();

  bool wasTapped = InputUtil::GetInputString().empty();
  if (IsCapital(letter) && wasTapped) FindKeyNamed("CapsLock")->Press();  // after one capital, go back to lower case
}

void Keyboard::RemoveCharacter() {
  if (!target) return;
  backspaceHeldTime = 0;
  ApplyBackspace();
}

void Keyboard::ApplyBackspace() {
  hasTyped = true;
  if (backspaceOverride) backspaceOverride.Call();
  else target->SetText(TypedText::WithoutLastCharacter(target->GetText()));
  backspaceExtension.Call();
}

void Keyboard::HoldBackspace() {
  ++backspaceHeldTime;
  repeatedBackspace.Stop();
  if (target) repeatedBackspace = RepeatBackspace();
}

// Deletes slowly at first, then five characters a second.
Routine Keyboard::RepeatBackspace() {
  for (int patience = 20; backspaceHeldTime > 0 && target && AcceptsKeys();) {
    if (++backspaceHeldTime > patience) {
      ApplyBackspace();
      patience = std::max(patience - 3, 10);
      backspaceHeldTime = 1;
    }
    co_await NextPhysicsStep();
  }
}

// Ignores Done while the answer is empty, because the press was probably meant for the last word, or for a dialog that
// has just closed.
bool Keyboard::HasAnswer() const {
  return hasTyped && !(target && Chars::IsBlank(TypedText::WithoutPlaceholder(target->GetText())));
}

// --- Letters and symbols

void Keyboard::ToggleCase() {
  for (const Ref<Button>& key : buttons) {
    std::string caption = KeyText(key);
    if (IsLetter(caption)) KeyCaption(key)->SetText(IsCapital(caption) ? Small(caption) : Capital(caption));
  }
}

void Keyboard::ToggleSymbols() {
  if (buttons.empty()) return;
  bool toSymbols = IsLetter(KeyText(buttons[0]));
  toSymbols ? ShowSymbols() : ShowLetters(Letters::Small);
  SetKeyboardColour(toSymbols);
}

void Keyboard::ShowLetters(Letters letters) {
  for (const Ref<Button>& key : buttons) {
    std::string caption = Small(KeyText(key));
    size_t place = IndexIn(symbolMap, caption);
    std::string letter = place < letterMap.size() ? Chars::FromCodePoint(letterMap[place]) : caption;
    if (IsSmallLetter(letter)) KeyCaption(key)->SetText(letters == Letters::Capital ? Capital(letter) : letter);
  }
}

void Keyboard::ShowSymbols() {
  for (const Ref<Button>& key : buttons) {
    size_t place = IndexIn(letterMap, Small(KeyText(key)));
    if (place < symbolMap.size()) KeyCaption(key)->SetText(Chars::FromCodePoint(symbolMap[place]));
  }
}

void Keyboard::SetKeyboardColour(bool isSymbols) {
  object->Get<Image>()->SetColor(isSymbols ? symbolBackgroundColour : letterBackgroundColour);
  for (const Ref<Button>& key : buttons) {
    const std::string& name = key->object->name;
    if (name == "Done" || name == "Backspace" || name == "CapsLock") continue;
    bool isSwitch = name == "Symbols";
    KeyFace(key)->SetColor(isSymbols != isSwitch ? symbolKeyColour : letterKeyColour);
    if (isSwitch) KeyCaption(key)->SetText(isSymbols ? "Abc" : "123\n?&”");
  }
  if (!buttons.empty()) UpdateCapsLockKey(isSymbols);
}

void Keyboard::UpdateCapsLockKey(bool isSymbols) {
  Ref<SceneObject> key = object->Find("Row3/CapsLock");
  if (!key) return;
  auto button = key->Get<Button>();
  button->SetPressable(!isSymbols);
  // Switch the highlighter before setting the colours below, because it restores its own when it's disabled.
  if (auto highlighter = key->Get<MultiObjectButtonHighlighter>()) highlighter->SetEnabled(!isSymbols);
  Color content = isSymbols ? BrandColor::Grey : Color(1, 1, 1, 1);
  Ref<Image> face = KeyFace(button);
  face->SetColor(isSymbols ? Color(1, 1, 1, 1) : BrandColor::DarkBlue);
  if (auto icon = face->object->GetInDirectChild<Image>()) icon->SetColor(content);
  if (auto caption = KeyCaption(button)) caption->SetColor(content.WithAlpha(caption->Opacity()));
}

// --- Enabling and disabling

void Keyboard::Disable() {
  disabled = true;
  backspaceHeldTime = 0;
  // Hide "Are you sure?", because the child may have uncovered the word again instead of answering.
  confirmationOverlay->SetActive(false);
  object->Get<Image>()->SetColor(BrandColor::SetSaturation(BrandColor::Grey, 0.2f));
  SetKeysEnabled(false);
}

void Keyboard::Enable() {
  SetKeysEnabled(true);
  disabled = false;
  if (originalDoneColours) SetDoneKeyColours(*originalDoneColours);
  originalDoneColours.reset();
  SetKeyboardColour(!buttons.empty() && IsIn(symbolMap, KeyText(buttons[0])));
}

void Keyboard::SetKeysEnabled(bool on) {
  for (const Ref<Button>& key : object->GetAllInSubtree<Button>()) {
    key->SetEnabled(on);
    SetKeyOpacity(key, on ? 1 : 0.3f);
  }
}

void Keyboard::FadeOutAsCorrect() {
  Disable();
  Ref<SceneObject> done = object->Find("Done");
  if (!done) return;
  auto key = done->Get<Button>();
  if (!originalDoneColours) originalDoneColours = {KeyFace(key)->GetColor(), VisibleWord(key)->GetColor()};
  SetDoneKeyColours({BrandColor::Green, Palette::text});
  SetKeyOpacity(key, 1);
}

void Keyboard::SetDoneKeyColours(const DoneColours& colours) {
  auto key = object->Find("Done")->Get<Button>();
  KeyFace(key)->SetColor(colours.face);
  VisibleWord(key)->SetColor(colours.caption);
}

void Keyboard::ShowConfirmationOverlay(Callback<> confirmationCallback) {
  Disable();
  confirmationOverlay->SetActive(true);
  for (const Ref<Button>& answer : confirmationOverlay->GetAllInSubtree<Button>()) {
    answer->SetEnabled(true);
    answer->onClick.RemoveAllListeners();
    answer->onClick.Add(this, [] { Input::IgnorePressesFor(0.3); });  // a second tap would press the key underneath
  }
  confirmationYes->onClick.Add(this, [confirmationCallback] { confirmationCallback.Call(); });
}

// --- A real keyboard

// Even an enabled keyboard ignores keys while a dialog covers it, or while its own "Are you sure?" is open.
bool Keyboard::AcceptsKeys() const { return IsSwitchedOn() && !disabled && !ModalBackdrop::Covers(*object); }

void Keyboard::Update() {
  if (!AcceptsKeys()) return;
  HandleBackspaceKey();
  if (InputUtil::GetKeyDown(Key::Left)) HoldArrow(Key::Left, -1);
  if (InputUtil::GetKeyDown(Key::Right)) HoldArrow(Key::Right, 1);
  HandleShiftKey();
  for (char32_t typed : Chars::ToCodePoints(InputUtil::GetInputString())) PressMatchingKey(typed);
  if (HasAnswer() && (InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter)))
    if (auto done = FindKey("Done")) done->Press();
}

void Keyboard::HandleBackspaceKey() {
  if (InputUtil::GetKeyDown(Key::Backspace)) {
    auto key = FindKey("backspace");
    if (!key) return;
    key->Press();
    HoldBackspace();
  }
  // Check this after the press, because the key may go down and come up in the same frame.
  if (InputUtil::GetKeyUp(Key::Backspace) && !InputUtil::GetKey(Key::Backspace)) backspaceHeldTime = 0;
}

// Stops the previous repeat. If it were still waiting, it would also react to this press, and take an extra step.
void Keyboard::HoldArrow(Key key, int direction) {
  repeatedArrow.Stop();
  repeatedArrow = RepeatArrow(key, direction);
}

Routine Keyboard::RepeatArrow(Key key, int direction) {
  for (float wait = 0.5f; target && InputUtil::GetKey(key) && AcceptsKeys();) {
    wait = std::max(wait - 0.08f, 0.1f);
    arrowKeyCallback.Call(direction);
    co_await Seconds(wait);
  }
}

void Keyboard::HandleShiftKey() {
  bool held = Input::IsShiftHeld();
  if (held == shiftDown) return;
  shiftDown = held;
  if (held) return ShowLetters(Letters::Capital);
  for (const Ref<Button>& key : buttons)
    if (IsCapital(KeyText(key))) KeyCaption(key)->SetText(Small(KeyText(key)));
}

// Ignores accents and variants of symbols, because the on-screen keys don't have them.
void Keyboard::PressMatchingKey(char32_t typed) {
  std::string character = Culture::TransliterateToLatin(Chars::FromCodePoint(typed));
  if (character == "-") character = "–";
  if (IsLetter(character)) {
    ShowLetters(IsCapital(character) ? Letters::Capital : Letters::Small);
    SetKeyboardColour(false);
  } else if (IsIn(symbolMap, character)) {
    ShowSymbols();
    SetKeyboardColour(true);
  }
  if (auto key = FindKey(character)) key->Press();
}
