#include "engine/input/SdlInput.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "engine/input/CancelledTouches.h"
#include "engine/input/Keys.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"

// Returns the scale at which the canvas just fits into the window, where it is centred.
static float WindowUnitsPerCanvasUnit(Vec2 windowSize) {
  return std::min(windowSize.x / Stage::Size().x, windowSize.y / Stage::Size().y);
}

Vec2 WindowToCanvas(Vec2 point, Vec2 windowSize) {
  const float scale = WindowUnitsPerCanvasUnit(windowSize);
  if (scale <= 0) return {};
  const Vec2 corner = (windowSize - Stage::Size() * scale) / 2;
  return Vec2(point.x - corner.x, windowSize.y - point.y - corner.y) / scale;
}

Vec2 CanvasToWindow(Vec2 point, Vec2 windowSize) {
  const float scale = WindowUnitsPerCanvasUnit(windowSize);
  const Vec2 corner = (windowSize - Stage::Size() * scale) / 2;
  return {corner.x + point.x * scale, windowSize.y - corner.y - point.y * scale};
}

namespace {
// SDL's ids of the fingers that are down. The index is our finger number.
std::vector<SDL_FingerID> fingersDown;
constexpr SDL_FingerID noFinger = -1;  // marks a free number

std::optional<int> FindFinger(SDL_FingerID id) {
  const auto entry = std::ranges::find(fingersDown, id);
  return entry == fingersDown.end() ? std::nullopt : std::optional(int(entry - fingersDown.begin()));
}

// Gives the finger the lowest free number.
int AddFinger(SDL_FingerID id) {
  auto entry = std::ranges::find(fingersDown, noFinger);
  if (entry == fingersDown.end()) entry = fingersDown.insert(entry, noFinger);
  *entry = id;
  return int(entry - fingersDown.begin());
}

int FindOrAddFinger(SDL_FingerID id) {
  const std::optional<int> known = FindFinger(id);
  if (known) return *known;
  return AddFinger(id);
}

Key KeyOf(SDL_Keycode code) {
  if (code > 0 && code <= 127) return Key(code);
  if (code >= SDLK_F1 && code <= SDLK_F12) return Key(int(Key::F1) + code - SDLK_F1);
  if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return Key(int(Key::Keypad1) + code - SDLK_KP_1);
  switch (code) {
    case SDLK_KP_0: return Key::Keypad0;
    case SDLK_KP_PERIOD: return Key::KeypadPoint;
    case SDLK_KP_DIVIDE: return Key::KeypadDivide;
    case SDLK_KP_MULTIPLY: return Key::KeypadMultiply;
    case SDLK_KP_MINUS: return Key::KeypadMinus;
    case SDLK_KP_PLUS: return Key::KeypadPlus;
    case SDLK_KP_ENTER: return Key::KeypadEnter;
    case SDLK_KP_EQUALS: return Key::KeypadEquals;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_LEFT: return Key::Left;
    case SDLK_INSERT: return Key::Insert;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    case SDLK_PAGEUP: return Key::PageUp;
    case SDLK_PAGEDOWN: return Key::PageDown;
    case SDLK_RSHIFT: return Key::RightShift;
    case SDLK_LSHIFT: return Key::LeftShift;
    case SDLK_RCTRL: return Key::RightControl;
    case SDLK_LCTRL: return Key::LeftControl;
    case SDLK_RALT: return Key::RightAlt;
    case SDLK_LALT: return Key::LeftAlt;
    default: return Key::None;
  }
}

void HandleMouse(const SDL_Event& event, Vec2 windowSize) {
  if (event.type == SDL_MOUSEMOTION) {
    const SDL_MouseMotionEvent& motion = event.motion;
    Input::ReportPointerMoved(Input::mouse, WindowToCanvas(Vec2(float(motion.x), float(motion.y)), windowSize));
    return;
  }
  const SDL_MouseButtonEvent& button = event.button;
  if (button.button != SDL_BUTTON_LEFT) return;
  const Vec2 position = WindowToCanvas(Vec2(float(button.x), float(button.y)), windowSize);
  if (event.type == SDL_MOUSEBUTTONDOWN) Input::ReportPointerPressed(Input::mouse, position);
  else Input::ReportPointerReleased(Input::mouse, position);
}

void HandleFinger(const SDL_TouchFingerEvent& touch, Vec2 windowSize) {
  const Vec2 position = WindowToCanvas(Vec2(touch.x, touch.y) * windowSize, windowSize);
  const int finger = FindOrAddFinger(touch.fingerId);
  if (touch.type == SDL_FINGERMOTION) return Input::ReportPointerMoved(finger, position);
  if (touch.type == SDL_FINGERDOWN) return Input::ReportPointerPressed(finger, position);
  fingersDown[finger] = noFinger;
  Input::ReportPointerReleased(finger, position);
}

// Sent through SDL's queue to keep the order of events. Its `code` is SDL's finger id, cut to 32 bits. That's enough,
// because only browsers report cancelled touches, and their ids have no more.
constexpr Uint32 touchCancelledEvent = SDL_USEREVENT;

void HandleCancelledTouch(const SDL_UserEvent& event) {
  const std::optional<int> finger = FindFinger(event.code);
  if (finger) Input::ReportPointerCancelled(*finger);
}
}  // namespace

void Input::ReportTouchCancelled(int64_t sdlFingerId) {
  SDL_Event event = {.user = {.type = touchCancelledEvent, .code = Sint32(sdlFingerId)}};
  SDL_PushEvent(&event);
}

std::string Input::Clipboard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return {};
  std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void Input::SetClipboard(const std::string& text) {
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

void HandleSdlEvent(const SDL_Event& event, Vec2 windowSize) {
  switch (event.type) {
    // Ignore duplicates: SDL also reports each touch as a mouse event, and on some systems each mouse event as a touch.
    case SDL_MOUSEMOTION:
      if (event.motion.which != SDL_TOUCH_MOUSEID) HandleMouse(event, windowSize);
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.which != SDL_TOUCH_MOUSEID) HandleMouse(event, windowSize);
      break;
    case SDL_FINGERMOTION:
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
      if (event.tfinger.touchId != SDL_MOUSE_TOUCHID) HandleFinger(event.tfinger, windowSize);
      break;
    case touchCancelledEvent: HandleCancelledTouch(event.user); break;
    case SDL_MOUSEWHEEL: {
      const Vec2 notches(event.wheel.preciseX, event.wheel.preciseY);
      const bool isFlipped = event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED;
      Input::ReportWheelTurned(isFlipped ? -notches : notches);
      break;
    }
    case SDL_KEYDOWN: Input::ReportKeyPressed(KeyOf(event.key.keysym.sym)); break;
    case SDL_KEYUP: Input::ReportKeyReleased(KeyOf(event.key.keysym.sym)); break;
    case SDL_TEXTINPUT: Input::ReportCharactersTyped(event.text.text); break;
    default: break;
  }
}
