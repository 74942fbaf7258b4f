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
  const Rect screen = {0, 0, Stage::Size().x, Stage::Size().y};
  const Vec2 middle = object.CanvasCentre();
  if (!screen.Contains(middle)) return false;
  const Ref<SceneObject> hit = Input::TopmostObjectAt(middle);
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
  std::vector<Ref<SceneObject>> focusable;
  const Ref<SceneObject> scene = object->GetOutermostInParents<SceneObject>();
  for (const Ref<SceneObject>& candidate : scene->GetAllInSubtree<SceneObject>()) {
    const bool mayHaveRing = IsPressable(*candidate) && !IsOnScreenKey(*candidate) && !FillsScreen(*candidate);
    if (mayHaveRing && IsReachable(*candidate)) focusable.push_back(candidate);
  }

  // Sort by line, from top to bottom, and then from left to right.
  auto readingPosition = [](const Ref<SceneObject>& candidate) {
    constexpr float lineHeight = 80;
    const Vec2 middle = candidate->CanvasCentre();
    const float line = -std::round(middle.y / lineHeight);
    return std::pair(line, middle.x);
  };
  std::ranges::sort(focusable, {}, readingPosition);
  return focusable;
}

std::vector<Ref<ReplacesDeviceKeyboard>> KeyboardNavigation::OnScreenKeyboards() const {
  return object->GetOutermostInParents<SceneObject>()->GetAllInSubtree<ReplacesDeviceKeyboard>();
}

bool KeyboardNavigation::IsTextInputActive() const {
  return Input::Focus() || std::ranges::any_of(OnScreenKeyboards(), IsKeyboardActive);
}

// Returns the "Yes" button of "Are you sure?", or a dialog's blue button. In exercises, the expected answer is always
// blue, because children who can't read look for the colour.
Ref<SceneObject> KeyboardNavigation::DefaultButton() const {
  const Ref<SceneObject> scene = object->GetOutermostInParents<SceneObject>();
  for (const Ref<Keyboard>& keyboard : scene->GetAllInSubtree<Keyboard>()) {
    const Ref<SceneObject> yesButton = keyboard->confirmationYes->object;
    if (IsReachable(*yesButton)) return yesButton;
  }

  const bool isDialogOpen = ModalBackdrop::Any();
  if (!isDialogOpen) return {};
  for (const Ref<SceneObject>& candidate : FocusableObjects()) {
    const Ref<CTAButton> button = candidate->Get<CTAButton>();
    const bool isBlue = button && button->colourTheme == CTAButton::ColourTheme::Blue;
    // Skip buttons that a tour explains. They can be pressed, but they are behind its backdrop.
    if (isBlue && !ModalBackdrop::Covers(*candidate)) return candidate;
  }
  return {};
}

// After typing an answer, children also press Return to answer a dialog. The first press only moves the ring to the
// expected button, because many children hit the key twice.
void KeyboardNavigation::FocusDefaultButtonOnReturn() {
  for (Key key : {Key::Return, Key::KeypadEnter}) {
    if (!Input::WasKeyPressed(key)) continue;
    const Ref<SceneObject> answer = DefaultButton();
    const bool isTaken = answer && Input::ConsumeKeyPress(key);
    if (!isTaken) continue;
    FocusOn(answer);
    returnIgnoredUntil = Clock::Now() + pauseToLook;
    return;
  }
}

// True if the child goes on typing, so the ring has to go. Return then means "Done" again, instead of pressing the
// ring's target, such as the speaker or "Help".
bool KeyboardNavigation::ShouldHideForTyping() const {
  if (!target || !startFrom) return false;
  const bool hasTyped = Input::Typed().find_first_not_of(' ') != std::string::npos;  // Space presses the target
  if (!hasTyped) return false;

  const bool isInStartArea = target->IsInSubtreeOf(*startFrom);
  if (!isInStartArea) return IsTextInputActive();
  // If the target is the cover of a word to spell, the keyboard is disabled until the child has pressed it. Until then,
  // the ring must stay there.
  return std::ranges::any_of(OnScreenKeyboards(), AcceptsCharacters);
}

void KeyboardNavigation::Update() {
  const bool isPressing = pressing != Key::None;
  if (isPressing) return EndPressIfKeyReleased();

  const bool hasLostTarget = target && IsHiddenOrCovered(*target);
  const bool mustHide = Input::IsFingerDown() || hasLostTarget || ShouldHideForTyping();
  if (mustHide) FocusOn({});

  const bool isEscape = Input::ConsumeKeyPress(Key::Escape);
  if (isEscape) return ToggleRing();
  if (!target && IsTextInputActive()) return;  // all other keys are for typing until Escape shows the ring

  const bool isTab = Input::ConsumeKeyPress(Key::Tab);
  if (isTab) Step(Input::IsShiftHeld() ? -1 : 1);
  if (!target) return FocusDefaultButtonOnReturn();
  MoveWithArrowKeys();
  PressTargetWithKeys();
}

void KeyboardNavigation::ToggleRing() {
  if (target) FocusOn({});
  else Step(1);
}

void KeyboardNavigation::MoveWithArrowKeys() {
  if (Input::ConsumeKeyPress(Key::Left)) Move({-1, 0});
  if (Input::ConsumeKeyPress(Key::Right)) Move({1, 0});
  if (Input::ConsumeKeyPress(Key::Up)) Move({0, 1});
  if (Input::ConsumeKeyPress(Key::Down)) Move({0, -1});
}

void KeyboardNavigation::PressTargetWithKeys() {
  for (Key key : {Key::Return, Key::KeypadEnter, Key::Space}) {
    const bool isPressed = Input::ConsumeKeyPress(key);
    if (!isPressed) continue;
    const bool isTooSoon = Clock::Now() < returnIgnoredUntil;
    if (isTooSoon) {  // the child is still hitting the key repeatedly, so the wait begins again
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
  // This is still the position of the press, because the mouse is ignored while a key presses something.
  Input::ReportPointerReleased(keyboardPointerId, Input::PointerPosition());
}

void KeyboardNavigation::Step(int direction) {
  const std::vector<Ref<SceneObject>> buttons = FocusableObjects();
  if (buttons.empty()) return FocusOn({});

  const auto current = std::ranges::find(buttons, target);
  const bool hasCurrent = target && current != buttons.end();
  if (hasCurrent) {
    const int count = int(buttons.size());
    const int index = int(current - buttons.begin());
    return FocusOn(buttons[(index + count + direction) % count]);
  }

  // The ring has been hidden. If possible, it appears on a button inside `startFrom`.
  auto isInStart = [this](const Ref<SceneObject>& button) { return startFrom && button->IsInSubtreeOf(*startFrom); };
  const auto first = std::ranges::find_if(buttons, isInStart);
  FocusOn(first == buttons.end() ? buttons.front() : *first);
}

// Moves the ring to the nearest button that is roughly in this direction.
void KeyboardNavigation::Move(Vec2 direction) {
  Ref<SceneObject> nearest;
  float smallestDistance = INFINITY;
  for (const Ref<SceneObject>& candidate : FocusableObjects()) {
    const Vec2 offset = candidate->CanvasCentre() - target->CanvasCentre();
    const float ahead = Dot(offset, direction);
    const float aside = std::abs(Cross(offset, direction));
    const bool isInDirection = ahead >= 1 && aside <= 2 * ahead;
    const float distance = ahead + aside;
    if (!isInDirection || distance >= smallestDistance) continue;
    smallestDistance = distance;
    nearest = candidate;
  }
  if (nearest) FocusOn(nearest);
}

void KeyboardNavigation::FocusOn(Ref<SceneObject> newTarget) {
  target = newTarget;
  returnIgnoredUntil = 0;
  ring->SetActive(bool(target));
}

void KeyboardNavigation::LateUpdate() {
  constexpr float margin = 12;
  ring->SetActive(target && target->IsActive());
  if (!ring->ActiveSelf()) return;
  const Vec2 scale = target->CanvasScale();
  const Vec2 targetSize = {target->Width() * scale.x, target->Height() * scale.y};
  ring->SetSize(targetSize + Vec2(2 * margin, 2 * margin));
  ring->SetPosition(target->CanvasCentre());
}
