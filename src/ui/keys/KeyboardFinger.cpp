#include "ui/keys/KeyboardFinger.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/values/Clock.h"
#include "engine/widgets/Pressable.h"
#include "ui/buttons/CTAButton.h"
#include "ui/dialogs/CoversScreen.h"
#include "ui/keys/Keyboard.h"
#include "ui/keys/Keypad.h"

COMPONENT(KeyboardFinger)

namespace {
constexpr int keyboardsFinger = 100;  // the ID of the finger that presses by keyboard; real fingers count from 0
constexpr double pauseToLook = 0.4;   // anyone who presses a key sooner hasn't read the question

bool TakesFinger(const SceneObject& object) {
  for (Component* component : object.Components()) {
    if (!component->IsRunning()) continue;
    if (auto* pressable = dynamic_cast<Pressable*>(component)) return pressable->TakesPresses();
  }
  return object.Get<HandlesPointerClick>() || object.Get<HandlesPointerDown>();
}

// Buttons in a keyboard's "Are you sure?" don't count as keys, because no physical key matches them.
bool IsKeyOnScreen(const SceneObject& object) {
  Ref<Keyboard> keyboard = object.GetAbove<Keyboard>();
  return object.GetAbove<Keypad>() || (keyboard && !object.IsBelow(*keyboard->confirmationOverlay));
}

bool IsTypedOn(const Ref<ReplacesDeviceKeyboard>& keys) {
  return keys->IsSwitchedOn() && !CoversScreen::Covers(*dynamic_cast<const Component&>(*keys).object);
}

bool TakesCharacters(const Ref<ReplacesDeviceKeyboard>& keys) {
  auto* keyboard = dynamic_cast<const Keyboard*>(keys.Get());
  return IsTypedOn(keys) && !(keyboard && keyboard->IsDisabled());
}

// Returns true if a finger could press the object. It must also be on the screen, because a closed drawer, for example,
// is outside the screen, but not behind anything.
bool IsReachable(const SceneObject& object) {
  const Vec2 middle = object.MiddleOnCanvas();
  if (!Rect(0, 0, Stage::Size().x, Stage::Size().y).Contains(middle)) return false;
  Ref<SceneObject> hit = Input::HitAt(middle);
  return hit && hit->IsBelow(object);
}

// True for backdrops, which never get the ring, because it would be invisible around the whole screen.
bool FillsScreen(const SceneObject& object) {
  const Rect box = object.BoxOnCanvas();
  return box.width > Stage::Size().x - 1 && box.height > Stage::Size().y - 1;
}

// True if the object is hidden, or behind a dialog that has opened since.
bool IsGone(const SceneObject& object) {
  return !object.IsActive() || (CoversScreen::Covers(object) && !IsReachable(object));
}
}  // namespace

void KeyboardFinger::Awake() { ring->SetActive(false); }

std::vector<Ref<SceneObject>> KeyboardFinger::Pressables() const {
  std::vector<Ref<SceneObject>> found;
  for (const Ref<SceneObject>& one : object->GetOutermost<SceneObject>()->GetAllBelow<SceneObject>())
    if (TakesFinger(*one) && !IsKeyOnScreen(*one) && !FillsScreen(*one) && IsReachable(*one)) found.push_back(one);
  auto place = [](const Ref<SceneObject>& one) {
    constexpr float lineHeight = 80;
    Vec2 middle = one->MiddleOnCanvas();
    return std::pair(-std::round(middle.y / lineHeight), middle.x);
  };
  std::ranges::sort(found, {}, place);
  return found;
}

std::vector<Ref<ReplacesDeviceKeyboard>> KeyboardFinger::KeysOnScreen() const {
  return object->GetOutermost<SceneObject>()->GetAllBelow<ReplacesDeviceKeyboard>();
}

bool KeyboardFinger::SomethingIsTyped() const {
  return Input::Focus() || std::ranges::any_of(KeysOnScreen(), IsTypedOn);
}

// Returns the "Yes" button of "Are you sure?", or a dialog's blue button, which is always the safe choice.
Ref<SceneObject> KeyboardFinger::ExpectedAnswer() const {
  for (const Ref<Keyboard>& keyboard : object->GetOutermost<SceneObject>()->GetAllBelow<Keyboard>())
    if (IsReachable(*keyboard->confirmationYes->object)) return keyboard->confirmationYes->object;
  if (!CoversScreen::Any()) return {};
  for (const Ref<SceneObject>& one : Pressables()) {
    const Ref<CTAButton> button = one->Get<CTAButton>();
    const bool isBlue = button && button->colourTheme == CTAButton::ColourTheme::Blue;
    // Skip buttons that a tour explains. They can be pressed, but they are behind its backdrop.
    if (isBlue && !CoversScreen::Covers(*one)) return one;
  }
  return {};
}

// After typing an answer, children also press Return to answer a dialog. The first press only moves the ring to the
// expected button, because many children hit the key twice.
void KeyboardFinger::CallToAnswer() {
  for (Key key : {Key::Return, Key::KeypadEnter}) {
    if (!Input::IsKeyDown(key)) continue;
    if (Ref<SceneObject> answer = ExpectedAnswer(); answer && Input::TakeKey(key)) {
      Aim(answer);
      answersFrom = Clock::Now() + pauseToLook;
      return;
    }
  }
}

// True if the child goes on typing, so the ring has to go. Return then means "Done" again, instead of pressing the
// ring's target, such as the speaker or "Help".
bool KeyboardFinger::IsLeftByTyping() const {
  if (!target || !startFrom || Input::Typed().find_first_not_of(' ') == std::string::npos) return false;
  return target->IsBelow(*startFrom) ? std::ranges::any_of(KeysOnScreen(), TakesCharacters) : SomethingIsTyped();
}

void KeyboardFinger::Update() {
  if (pressing != Key::None) return FollowPress();
  if (Input::IsFingerDown() || (target && IsGone(*target)) || IsLeftByTyping()) Aim({});

  if (Input::TakeKey(Key::Escape)) return target ? Aim({}) : Step(1);
  if (!target && SomethingIsTyped()) return;

  bool isBack = Input::IsShiftHeld();
  if (Input::TakeKey(Key::Tab)) Step(isBack ? -1 : 1);
  if (!target) return CallToAnswer();
  if (Input::TakeKey(Key::Left)) Move({-1, 0});
  if (Input::TakeKey(Key::Right)) Move({1, 0});
  if (Input::TakeKey(Key::Up)) Move({0, 1});
  if (Input::TakeKey(Key::Down)) Move({0, -1});
  for (Key key : {Key::Return, Key::KeypadEnter, Key::Space})
    if (Input::TakeKey(key)) {
      if (Clock::Now() < answersFrom) {
        answersFrom = Clock::Now() + pauseToLook;
        return;
      }
      if (!IsReachable(*target)) return Aim({});  // the press would hit something else
      pressing = key;
      Input::PointerPressed(keyboardsFinger, target->MiddleOnCanvas());
      return;
    }
}

// The press lasts as long as the key is held.
void KeyboardFinger::FollowPress() {
  if (Input::IsKeyHeld(pressing)) return;
  pressing = Key::None;
  Input::PointerReleased(keyboardsFinger, Input::PointerPosition());
}

void KeyboardFinger::Step(int direction) {
  std::vector<Ref<SceneObject>> all = Pressables();
  if (all.empty()) return Aim({});
  int count = int(all.size());
  auto present = std::ranges::find(all, target);
  if (target && present != all.end()) return Aim(all[(present - all.begin() + count + direction) % count]);

  auto isInStart = [this](const Ref<SceneObject>& one) { return startFrom && one->IsBelow(*startFrom); };
  auto first = std::ranges::find_if(all, isInStart);
  Aim(first == all.end() ? all.front() : *first);
}

// Moves the ring to the nearest button that is roughly in this direction.
void KeyboardFinger::Move(Vec2 direction) {
  Ref<SceneObject> nearest;
  float smallest = INFINITY;
  for (const Ref<SceneObject>& one : Pressables()) {
    Vec2 way = one->MiddleOnCanvas() - target->MiddleOnCanvas();
    float ahead = Dot(way, direction), aside = std::abs(Cross(way, direction));
    if (ahead < 1 || aside > 2 * ahead || ahead + aside >= smallest) continue;
    smallest = ahead + aside;
    nearest = one;
  }
  if (nearest) Aim(nearest);
}

void KeyboardFinger::Aim(Ref<SceneObject> newTarget) {
  target = newTarget;
  answersFrom = 0;
  ring->SetActive(bool(target));
}

void KeyboardFinger::LateUpdate() {
  ring->SetActive(target && target->IsActive());
  if (!ring->ActiveSelf()) return;
  constexpr float margin = 12;
  Vec2 scale = target->WorldScale();
  ring->SetSize(Vec2(target->Width() * scale.x, target->Height() * scale.y) + Vec2(2 * margin, 2 * margin));
  ring->SetPosition(target->MiddleOnCanvas());
}
