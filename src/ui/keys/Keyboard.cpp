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
std::string KeyText(const Ref<Button>& key) { return KeyCaption(key)->GetText(); }
Ref<Image> KeyFace(const Ref<Button>& key) { return key->object->Find("face")->Get<Image>(); }

// Only finds captions of a single character, because a word such as "Done" isn't a letter.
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
  for (const Ref<Button>& key : buttons) {
    if (!TypesCharacter(key)) continue;
    key->onClick.Add(this, [this, key] { PressLetter(KeyText(key)); });  // it may show a capital or a symbol by then
  }

  backspaceKey->onClick.Add(this, [this] { RemoveCharacter(); });
  ListenToPointer(*backspaceKey->object, PointerKind::Down, this, [this](const PointerEvent&) { HoldBackspace(); });
  ListenToPointer(*backspaceKey->object, PointerKind::Up, this, [this](const PointerEvent&) { backspaceHeldTime = 0; });
  capsLockKey->onClick.Add(this, [this] { ToggleCase(); });
  symbolsKey->onClick.Add(this, [this] { ToggleSymbols(); });
  doneKey->onClick.Add(this, [this] {
    if (HasAnswer()) doneExtension.Call();
  });
}

bool Keyboard::TypesCharacter(const Ref<Button>& key) const {
  const bool hasOtherTask = key == backspaceKey || key == capsLockKey || key == symbolsKey || key == doneKey;
  return !hasOtherTask;
}

Ref<Button> Keyboard::FindKey(const std::string& caption) const {
  for (const Ref<Button>& key : buttons)
    if (KeyText(key) == caption) return key;
  return {};
}

// --- Typing and deleting

void Keyboard::PressLetter(const std::string& letter) {
  backspaceHeldTime = 0;
  hasTyped = true;
  if (!target) return;

  const std::string text = TypedText::WithoutPlaceholder(target->GetText());
  target->SetText(text);  // the override mustn't see the placeholder
  if (letterOverride) letterOverride.Call(letter);
  else if (Chars::Length(text) < maxTextLength) target->SetText(text + letter);
  letterExtension.Call();

  // After one capital, go back to lower case. But on a real keyboard, the child decides that with Shift.
  const bool wasTapped = InputUtil::GetInputString().empty();
  if (IsCapital(letter) && wasTapped) capsLockKey->Press();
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
  constexpr int longestPause = 20, shortestPause = 10;  // in steps, like backspaceHeldTime
  int pause = longestPause;
  while (backspaceHeldTime > 0 && target && AcceptsKeys()) {
    ++backspaceHeldTime;
    const bool isPauseOver = backspaceHeldTime > pause;
    if (isPauseOver) {
      ApplyBackspace();
      pause = std::max(pause - 3, shortestPause);
      backspaceHeldTime = 1;  // begins the next pause; 0 would mean that the key was released
    }
    co_await NextPhysicsStep();
  }
}

// Ignores Done while the answer is empty, because the press was probably meant for the last word, or for a dialog that
// has just closed.
bool Keyboard::HasAnswer() const {
  const bool isBlank = target && Chars::IsBlank(TypedText::WithoutPlaceholder(target->GetText()));
  return hasTyped && !isBlank;
}

// --- Letters and symbols

void Keyboard::ToggleCase() {
  for (const Ref<Button>& key : buttons) {
    const std::string caption = KeyText(key);
    if (!IsLetter(caption)) continue;
    KeyCaption(key)->SetText(IsCapital(caption) ? Small(caption) : Capital(caption));
  }
}

void Keyboard::ToggleSymbols() {
  if (ShowsSymbols()) SwitchToLetters(Letters::Small);
  else SwitchToSymbols();
}

// Looks at the first key, which is Q in the layout file, or its symbol.
bool Keyboard::ShowsSymbols() const { return !buttons.empty() && IsIn(symbolMap, KeyText(buttons[0])); }

void Keyboard::SwitchToLetters(Letters letters) {
  ShowLetters(letters);
  SetKeyboardColour(/*isSymbols=*/false);
}

void Keyboard::SwitchToSymbols() {
  ShowSymbols();
  SetKeyboardColour(/*isSymbols=*/true);
}

void Keyboard::ShowLetters(Letters letters) {
  for (const Ref<Button>& key : buttons) {
    const std::string caption = Small(KeyText(key));
    const size_t index = IndexIn(symbolMap, caption);
    const bool isSymbol = index != symbolMap.npos;
    const std::string letter = isSymbol ? Chars::FromCodePoint(letterMap[index]) : caption;
    if (!IsSmallLetter(letter)) continue;  // another key, such as Done
    KeyCaption(key)->SetText(letters == Letters::Capital ? Capital(letter) : letter);
  }
}

void Keyboard::ShowSymbols() {
  for (const Ref<Button>& key : buttons) {
    const size_t index = IndexIn(letterMap, Small(KeyText(key)));
    const bool isLetter = index != letterMap.npos;
    if (isLetter) KeyCaption(key)->SetText(Chars::FromCodePoint(symbolMap[index]));
  }
}

void Keyboard::SetKeyboardColour(bool isSymbols) {
  object->Get<Image>()->SetColor(isSymbols ? symbolBackgroundColour : letterBackgroundColour);
  if (buttons.empty()) return;
  for (const Ref<Button>& key : buttons)
    if (TypesCharacter(key)) KeyFace(key)->SetColor(isSymbols ? symbolKeyColour : letterKeyColour);
  UpdateSymbolsKey(isSymbols);
  UpdateCapsLockKey(isSymbols);
}

// This key has the colour and the caption of the characters that it leads to.
void Keyboard::UpdateSymbolsKey(bool isSymbols) {
  KeyFace(symbolsKey)->SetColor(isSymbols ? letterKeyColour : symbolKeyColour);
  KeyCaption(symbolsKey)->SetText(isSymbols ? "Abc" : "123\n?&”");
}

void Keyboard::UpdateCapsLockKey(bool isSymbols) {
  capsLockKey->SetPressable(!isSymbols);
  // Switch the highlighter before setting the colours below, because it restores its own when it's disabled.
  capsLockKey->object->Get<MultiObjectButtonHighlighter>()->SetEnabled(!isSymbols);

  const Color white(1, 1, 1, 1);
  const Ref<Image> face = KeyFace(capsLockKey);
  const Ref<Image> arrow = face->object->GetInDirectChild<Image>();
  face->SetColor(isSymbols ? white : BrandColor::DarkBlue);
  arrow->SetColor(isSymbols ? BrandColor::Grey : white);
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
  SetKeyboardColour(ShowsSymbols());
}

void Keyboard::SetKeysEnabled(bool on) {
  for (const Ref<Button>& key : object->GetAllInSubtree<Button>()) {
    key->SetEnabled(on);
    SetKeyOpacity(key, on ? 1 : 0.3f);
  }
}

void Keyboard::FadeOutAsCorrect() {
  Disable();
  if (!originalDoneColours) originalDoneColours = {KeyFace(doneKey)->GetColor(), KeyCaption(doneKey)->GetColor()};
  SetDoneKeyColours({BrandColor::Green, Palette::text});
  SetKeyOpacity(doneKey, 1);
}

void Keyboard::SetDoneKeyColours(const DoneColours& colours) {
  KeyFace(doneKey)->SetColor(colours.face);
  KeyCaption(doneKey)->SetColor(colours.caption);
}

void Keyboard::ShowConfirmationOverlay(Callback<> confirmationCallback) {
  Disable();
  confirmationOverlay->SetActive(true);
  for (const Ref<Button>& answer : confirmationOverlay->GetAllInSubtree<Button>()) {
    answer->SetEnabled(true);
    answer->onClick.RemoveAllListeners();  // keeps the actions from the layout file, which close the overlay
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

  const bool isReturn = InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter);
  if (isReturn && HasAnswer()) doneKey->Press();
}

void Keyboard::HandleBackspaceKey() {
  if (InputUtil::GetKeyDown(Key::Backspace)) {
    backspaceKey->Press();
    HoldBackspace();
  }
  // Check this after the press, because the key may go down and come up in the same frame.
  const bool wasReleased = InputUtil::GetKeyUp(Key::Backspace) && !InputUtil::GetKey(Key::Backspace);
  if (wasReleased) backspaceHeldTime = 0;
}

// Stops the previous repeat. If it were still waiting, it would also react to this press, and take an extra step.
void Keyboard::HoldArrow(Key key, int direction) {
  repeatedArrow.Stop();
  repeatedArrow = RepeatArrow(key, direction);
}

// Repeats slowly at first, then ten times a second.
Routine Keyboard::RepeatArrow(Key key, int direction) {
  constexpr float longestPause = 0.5f, shortestPause = 0.1f;
  float pause = longestPause;
  while (target && InputUtil::GetKey(key) && AcceptsKeys()) {
    pause = std::max(pause - 0.08f, shortestPause);
    arrowKeyCallback.Call(direction);
    co_await Seconds(pause);
  }
}

void Keyboard::HandleShiftKey() {
  const bool isHeld = Input::IsShiftHeld();
  if (isHeld == shiftDown) return;
  shiftDown = isHeld;
  if (isHeld) return ShowLetters(Letters::Capital);
  // Not ShowLetters, because that would also turn symbols into letters.
  for (const Ref<Button>& key : buttons) {
    const std::string caption = KeyText(key);
    if (IsCapital(caption)) KeyCaption(key)->SetText(Small(caption));
  }
}

// Ignores accents and variants of symbols, because the on-screen keys don't have them.
void Keyboard::PressMatchingKey(char32_t typed) {
  std::string character = Culture::TransliterateToLatin(Chars::FromCodePoint(typed));
  if (character == "-") character = "–";  // the on-screen key has a dash

  // First show the captions with this character, because its key is found by its caption.
  if (IsLetter(character)) SwitchToLetters(IsCapital(character) ? Letters::Capital : Letters::Small);
  else if (IsIn(symbolMap, character)) SwitchToSymbols();

  const Ref<Button> key = FindKey(character);
  if (key) key->Press();
}
