#include "ui/keys/KeyboardNavigation.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/values/Clock.h"
#include "engine/widgets/Pressable.h"
#include "ui/buttons/CTAButton.h"
#include "ui/dialogs/ModalBackdrop.h"
#include "ui/keys/Keyboard.h"
#include "ui/keys/Keypad.h"

COMPONENT(KeyboardNavigation)

namespace {
constexpr int keyboardPointerId = 100;  // the ID of the finger that presses by keyboard; real fingers count from 0
constexpr double pauseToLook = 0.4;     // anyone who presses a key sooner hasn't read the question

bool IsPressable(const SceneObject& object) {
  for (Component* component : object.Components()) {
    if (!component->IsActiveAndEnabled()) continue;
    if (auto* pressable = dynamic_cast<Pressable*>(component)) return pressable->IsInteractable();
  }
  return object.Get<HandlesPointerClick>() || object.Get<HandlesPointerDown>();
}

// Buttons in a keyboard's "Are you sure?" don't count as keys, because no physical key matches them.
bool IsOnScreenKey(const SceneObject& object) {
  Ref<Keyboard> keyboard = object.GetInParents<Keyboard>();
  return object.GetInParents<Keypad>() || (keyboard && !object.IsInSubtreeOf(*keyboard->confirmationOverlay));
}

bool IsKeyboardActive(const Ref<ReplacesDeviceKeyboard>& keys) {
  return keys->IsSwitchedOn() && !ModalBackdrop::Covers(*dynamic_cast<const Component&>(*keys).object);
}

bool AcceptsCharacters(const Ref<ReplacesDeviceKeyboard>& keys) {
  auto* keyboard = dynamic_cast<const Keyboard*>(keys.Get());
  return IsKeyboardActive(keys) && !(keyboard && keyboard->IsDisabled());
}

// Returns true if a finger could press the object. It must also be on the screen, because a closed drawer, for example,
// is outside the screen, but not behind anything.
bool IsReachable(const SceneObject& object) {
  const Vec2 middle = object.CanvasCentre();
  if (!Rect(0, 0, Stage::Size().x, Stage::Size().y).Contains(middle)) return false;
  Ref<SceneObject> hit = Input::TopmostObjectAt(middle);
  return hit && hit->IsInSubtreeOf(object);
}

// True for backdrops, which never get the ring, because it would be invisible around the whole screen.
bool FillsScreen(const SceneObject& object) {
  const Rect box = object.CanvasBounds();
  return box.width > Stage::Size().x - 1 && box.height > Stage::Size().y - 1;
}

// True if the object is hidden, or behind a dialog that has opened since.
bool IsHiddenOrCovered(const SceneObject& object) {
  return !object.IsActive() || (ModalBackdrop::Covers(object) && !IsReachable(object));
}
}  // namespace

void KeyboardNavigation::Awake() { ring->SetActive(false); }

std::vector<Ref<SceneObject>> KeyboardNavigation::FocusableObjects() const {
  std::vector<Ref<SceneObject>> found;
  for (const Ref<SceneObject>& one : object->GetOutermostInParents<SceneObject>()->GetAllInSubtree<SceneObject>())
    if (IsPressable(*one) && !IsOnScreenKey(*one) && !FillsScreen(*one) && IsReachable(*one)) found.push_back(one);
  auto place = [](const Ref<SceneObject>& one) {
    constexpr float lineHeight = 80;
    Vec2 middle = one->CanvasCentre();
    return std::pair(-std::round(middle.y / lineHeight), middle.x);
  };
  std::ranges::sort(found, {}, place);
  return found;
}

std::vector<Ref<ReplacesDeviceKeyboard>> KeyboardNavigation::OnScreenKeyboards() const {
  return object->GetOutermostInParents<SceneObject>()->GetAllInSubtree<ReplacesDeviceKeyboard>();
}

bool KeyboardNavigation::IsTextInputActive() const {
  return Input::Focus() || std::ranges::any_of(OnScreenKeyboards(), IsKeyboardActive);
}

// Returns the "Yes" button of "Are you sure?", or a dialog's blue button, which is always the safe choice.
Ref<SceneObject> KeyboardNavigation::DefaultButton() const {
  for (const Ref<Keyboard>& keyboard : object->GetOutermostInParents<SceneObject>()->GetAllInSubtree<Keyboard>())
    if (IsReachable(*keyboard->confirmationYes->object)) return keyboard->confirmationYes->object;
  if (!ModalBackdrop::Any()) return {};
  for (const Ref<SceneObject>& one : FocusableObjects()) {
    const Ref<CTAButton> button = one->Get<CTAButton>();
    const bool isBlue = button && button->colourTheme == CTAButton::ColourTheme::Blue;
    // Skip buttons that a tour explains. They can be pressed, but they are behind its backdrop.
    if (isBlue && !ModalBackdrop::Covers(*one)) return one;
  }
  return {};
}

// After typing an answer, children also press Return to answer a dialog. The first press only moves the ring to the
// expected button, because many children hit the key twice.
void KeyboardNavigation::FocusDefaultButtonOnReturn() {
  for (Key key : {Key::Return, Key::KeypadEnter}) {
    if (!Input::WasKeyPressed(key)) continue;
    if (Ref<SceneObject> answer = DefaultButton(); answer && Input::ConsumeKeyPress(key)) {
      FocusOn(answer);
      returnIgnoredUntil = Clock::Now() + pauseToLook;
      return;
    }
  }
}

// True if the child goes on typing, so the ring has to go. Return then means "Done" again, instead of pressing the
// ring's target, such as the speaker or "Help".
bool KeyboardNavigation::ShouldHideForTyping() const {
  if (!target || !startFrom || Input::Typed().find_first_not_of(' ') == std::string::npos) return false;
  return target->IsInSubtreeOf(*startFrom) ? std::ranges::any_of(OnScreenKeyboards(), AcceptsCharacters)
                                           : IsTextInputActive();
}

void KeyboardNavigation::Update() {
  if (pressing != Key::None) return EndPressIfKeyReleased();
  if (Input::IsFingerDown() || (target && IsHiddenOrCovered(*target)) || ShouldHideForTyping()) FocusOn({});

  if (Input::ConsumeKeyPress(Key::Escape)) return target ? FocusOn({}) : Step(1);
  if (!target && IsTextInputActive()) return;

  bool isBack = Input::IsShiftHeld();
  if (Input::ConsumeKeyPress(Key::Tab)) Step(isBack ? -1 : 1);
  if (!target) return FocusDefaultButtonOnReturn();
  if (Input::ConsumeKeyPress(Key::Left)) Move({-1, 0});
  if (Input::ConsumeKeyPress(Key::Right)) Move({1, 0});
  if (Input::ConsumeKeyPress(Key::Up)) Move({0, 1});
  if (Input::ConsumeKeyPress(Key::Down)) Move({0, -1});
  for (Key key : {Key::Return, Key::KeypadEnter, Key::Space})
    if (Input::ConsumeKeyPress(key)) {
      if (Clock::Now() < returnIgnoredUntil) {
        returnIgnoredUntil = Clock::Now() + pauseToLook;
        return;
      }
      if (!IsReachable(*target)) return FocusOn({});  // the press would hit something else
      pressing = key;
      Input::ReportPointerPressed(keyboardPointerId, target->CanvasCentre());
      return;
    }
}

// The press lasts as long as the key is held.
void KeyboardNavigation::EndPressIfKeyReleased() {
  if (Input::IsKeyHeld(pressing)) return;
  pressing = Key::None;
  Input::ReportPointerReleased(keyboardPointerId, Input::PointerPosition());
}

void KeyboardNavigation::Step(int direction) {
  std::vector<Ref<SceneObject>> all = FocusableObjects();
  if (all.empty()) return FocusOn({});
  int count = int(all.size());
  auto present = std::ranges::find(all, target);
  if (target && present != all.end()) return FocusOn(all[(present - all.begin() + count + direction) % count]);

  auto isInStart = [this](const Ref<SceneObject>& one) { return startFrom && one->IsInSubtreeOf(*startFrom); };
  auto first = std::ranges::find_if(all, isInStart);
  FocusOn(first == all.end() ? all.front() : *first);
}

// Moves the ring to the nearest button that is roughly in this direction.
void KeyboardNavigation::Move(Vec2 direction) {
  Ref<SceneObject> nearest;
  float smallest = INFINITY;
  for (const Ref<SceneObject>& one : FocusableObjects()) {
    Vec2 way = one->CanvasCentre() - target->CanvasCentre();
    float ahead = Dot(way, direction), aside = std::abs(Cross(way, direction));
    if (ahead < 1 || aside > 2 * ahead || ahead + aside >= smallest) continue;
    smallest = ahead + aside;
    nearest = one;
  }
  if (nearest) FocusOn(nearest);
}

void KeyboardNavigation::FocusOn(Ref<SceneObject> newTarget) {
  target = newTarget;
  returnIgnoredUntil = 0;
  ring->SetActive(bool(target));
}

void KeyboardNavigation::LateUpdate() {
  ring->SetActive(target && target->IsActive());
  if (!ring->ActiveSelf()) return;
  constexpr float margin = 12;
  Vec2 scale = target->WorldScale();
  ring->SetSize(Vec2(target->Width() * scale.x, target->Height() * scale.y) + Vec2(2 * margin, 2 * margin));
  ring->SetPosition(target->CanvasCentre());
}
