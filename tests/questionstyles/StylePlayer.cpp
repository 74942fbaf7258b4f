#include "questionstyles/StylePlayer.h"

#include <map>

#include "engine/text/Text.h"
#include "engine/values/Chars.h"
#include "ui/keys/Keyboard.h"
#include "ui/keys/Keypad.h"

// --- Players by style code

static std::map<std::string, StylePlayer::Maker>& PlayersByCode() {
  static std::map<std::string, StylePlayer::Maker> players;
  return players;
}

bool StylePlayer::Register(Maker make, const std::vector<std::string>& codes) {
  for (const std::string& code : codes) {
    const bool isNew = PlayersByCode().emplace(code, make).second;
    if (!isNew) throw std::logic_error("two players play " + code);
  }
  return true;
}

bool StylePlayer::Knows(const std::string& code, Hands hands) {
  const auto found = PlayersByCode().find(code);
  return found != PlayersByCode().end() && (hands == Hands::Finger || found->second()->HasKeyboard());
}

std::unique_ptr<StylePlayer> StylePlayer::For(Hand& hand, QuestionStyle& style, Hands hands) {
  const Question& row = style.ExerciseManager()->questionData;
  if (!Knows(row.StyleCode(), hands)) throw std::runtime_error("no STYLE_PLAYER plays " + row.StyleCode() + " so");

  std::unique_ptr<StylePlayer> player = PlayersByCode().at(row.StyleCode())();
  player->hand = &hand;
  player->hands = hands;
  player->row = row;
  player->style = style.object;
  hand.Settle();
  return player;
}

// --- Finding visible objects

static Ref<SceneObject> ShownBelow(const SceneObject& object, const std::string& path) {
  if (Ref<SceneObject> found = object.Find(path); found && found->IsActive()) return found;
  for (const Ref<SceneObject>& child : object.Children()) {
    if (!child->ActiveSelf()) continue;
    if (child->name == path) return child;  // Find may have stopped at a hidden object of the same name
    if (Ref<SceneObject> found = ShownBelow(*child, path)) return found;
  }
  return {};
}

bool StylePlayer::IsShown(const std::string& name) const { return style && ShownBelow(*style, name); }

Ref<SceneObject> StylePlayer::Shown(const std::string& name) const {
  if (!IsShown(name)) throw std::runtime_error("the player sees no " + name);
  return ShownBelow(*style, name);
}

// --- Pressing

static bool HasFocusRing(Hand& hand, const SceneObject& control) {
  const Ref<SceneObject> ring = hand.Find("KeyboardNavigation/ring");
  return ring && ring->IsActive() && Distance(ring->Position(), control.CanvasCentre()) < 1;
}

void StylePlayer::PressWith(Hand& hand, Hands hands, const SceneObject& control) {
  if (hands == Hands::Finger) return hand.Tap(control);
  constexpr int maxPresses = 60;
  for (int presses = 0; presses < maxPresses && !HasFocusRing(hand, control); ++presses) hand.PressKey(Key::Tab);
  if (!HasFocusRing(hand, control)) throw std::runtime_error("the keyboard does not reach " + control.Path());
  hand.PressKey(Key::Return);
  hand.Frame();
}

void StylePlayer::PressDone(const std::string& name) {
  if (ByKeyboard()) hand->PressKey(Key::Return);
  else Press(name);
}

// --- Typing

void StylePlayer::TypeOnKeypad(const std::string& digits) {
  for (char digit : digits) {
    const std::string key(1, digit);
    if (ByKeyboard()) hand->Type(key);
    else hand->Tap(ShownBelow(*style->GetInSubtree<Keypad>()->object, key == "." ? "Point" : key));
  }
}

void StylePlayer::DeleteOnKeypad(int times) {
  for (int i = 0; i < times; ++i) {
    if (ByKeyboard()) hand->PressKey(Key::Backspace);
    else Press("Delete");
  }
}

// Returns what's on the key for this letter, which is a dash for a hyphen, and a straight apostrophe for a curly one.
static std::string CaptionOfKey(const std::string& letter) {
  if (letter == "-") return "–";
  if (letter == "’") return "'";
  return letter;
}

// The key may only be visible after switching to capitals, to symbols, or back to letters.
void StylePlayer::TapLetter(const std::string& letter) {
  const Ref<Keyboard> keyboard = style->GetInSubtree<Keyboard>();
  const std::string caption = CaptionOfKey(letter);
  for (const char* switchKey : {"CapsLock", "Symbols", "CapsLock", "Symbols"}) {
    for (const Ref<Button>& key : keyboard->Buttons()) {
      if (key->object->GetInSubtree<Text>()->GetText() == caption) return hand->Tap(key);
    }
    hand->Tap(ShownBelow(*keyboard->object, switchKey));
  }
  throw std::runtime_error("the keyboard has no key for " + letter);
}

void StylePlayer::TypeOnKeyboard(const std::string& text) {
  for (char32_t code : Chars::ToCodePoints(text)) {
    const std::string letter = Chars::FromCodePoint(code);
    if (ByKeyboard()) hand->Type(letter == "’" ? "'" : letter);
    else TapLetter(letter);
  }
}

void StylePlayer::AnswerOnKeyboard(const std::string& text) {
  const Ref<Keyboard> keyboard = style->GetInSubtree<Keyboard>();
  for (int left = Chars::Length(keyboard->target->GetText()); left > 0; --left) {
    if (ByKeyboard()) hand->PressKey(Key::Backspace);
    else Press("Backspace");
  }
  TypeOnKeyboard(text);
  PressDone("Done");
  if (IsShown("ConfirmYes")) Press("ConfirmYes");
}
