// Opens the device's keyboard. Browsers only show it if one of their own fields gets the focus during a tap. So
// typing.js asks us which field was tapped, puts an invisible field over it, and passes on what is typed there.
#include "engine/input/DeviceKeyboard.h"

#include <SDL.h>
#include <emscripten.h>

#include "engine/browser/Page.h"
#include "engine/input/Keys.h"
#include "engine/input/Pointer.h"
#include "engine/input/SdlInput.h"
#include "engine/objects/Stage.h"
#include "engine/values/Chars.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/TextField.h"

bool DeviceKeyboard::IsAvailable() { return HasTouchKeyboard(); }
bool DeviceKeyboard::IsVisible() { return TouchKeyboardIsVisible(); }
void DeviceKeyboard::SetTextInputRect(const Rect&) {}  // not needed, because typing.js asks for the place

// Returns true if the child can reach the app's own keys. Keys behind a dialog don't count, as they don't type into its
// fields.
static bool CanReachAppKeyboard() {
  for (const Ref<Button>& key : Stage::Scene().GetAllInSubtree<Button>()) {
    if (!key->object->GetInParents<ReplacesDeviceKeyboard>()) continue;
    const Ref<SceneObject> hit = Input::TopmostObjectAt(key->object->CanvasCentre());
    if (hit && hit->IsInSubtreeOf(*key->object)) return true;
  }
  return false;
}

static Ref<TextField> TextFieldAt(Vec2 canvasPosition) {
  const Ref<SceneObject> hit = Input::TopmostObjectAt(canvasPosition);
  if (!hit) return {};
  const Ref<RedirectsTyping> redirector = hit->GetInParents<RedirectsTyping>();
  return redirector ? redirector->FieldForTyping()->Get<TextField>() : hit->GetInParents<TextField>();
}

static PageField ToPageField(const TextField& field, Vec2 windowSize) {
  const Rect bounds = field.object->CanvasBounds();
  const Vec2 topLeft = CanvasToWindow({bounds.Left(), bounds.Top()}, windowSize);
  const Vec2 bottomRight = CanvasToWindow({bounds.Right(), bounds.Bottom()}, windowSize);
  const Ref<ChoosesDeviceKeyboard> chooser = field.object->GetInParents<ChoosesDeviceKeyboard>();
  const DeviceKeyboard::Layout layout = chooser ? chooser->KeyboardLayout() : DeviceKeyboard::Layout::Default;
  return {.left = topLeft.x,
          .top = topLeft.y,
          .width = bottomRight.x - topLeft.x,
          .height = bottomRight.y - topLeft.y,
          .layout = int(layout),
          .isSecret = field.Kind() == FieldKind::Password};
}

EMSCRIPTEN_KEEPALIVE bool FindTappedField(float x, float y, float canvasElementWidth, float canvasElementHeight,
                                          PageField* found) {
  const Vec2 window(canvasElementWidth, canvasElementHeight);
  const Ref<TextField> field = TextFieldAt(WindowToCanvas({x, y}, window));
  if (!field || !field->IsInteractable() || CanReachAppKeyboard()) return false;
  *found = ToPageField(*field, window);
  return true;
}

EMSCRIPTEN_KEEPALIVE bool FindFocusedField(float canvasElementWidth, float canvasElementHeight, PageField* found) {
  const auto* field = dynamic_cast<const TextField*>(Input::Focus().Get());
  if (!field || CanReachAppKeyboard()) return false;
  *found = ToPageField(*field, {canvasElementWidth, canvasElementHeight});
  return true;
}

// Passwords can't be copied.
EMSCRIPTEN_KEEPALIVE char* SelectedText() {
  const auto* field = dynamic_cast<const TextField*>(Input::Focus().Get());
  const bool isReadable = field && field->Kind() != FieldKind::Password;
  return strdup(isReadable ? field->SelectedText().c_str() : "");
}

// Queues the text after the tap that chose the field, because in a slow frame, that tap may not have been handled yet.
EMSCRIPTEN_KEEPALIVE void OnTextTypedInField(const char* text) {
  for (char32_t character : Chars::ToCodePoints(text)) {
    SDL_Event event{.text = {.type = SDL_TEXTINPUT}};
    Chars::FromCodePoint(character).copy(event.text.text, sizeof event.text.text - 1);
    SDL_PushEvent(&event);
  }
}

static void PushKeyEvent(uint32_t type, int code) {
  SDL_Event event{.key = {.type = type, .keysym = {.sym = code}}};
  SDL_PushEvent(&event);
}

EMSCRIPTEN_KEEPALIVE void OnFieldKeyPressed(int code) {
  PushKeyEvent(SDL_KEYDOWN, code);
  PushKeyEvent(SDL_KEYUP, code);
}

EMSCRIPTEN_KEEPALIVE void SelectAllInField() {
  PushKeyEvent(SDL_KEYDOWN, SDLK_LCTRL);
  OnFieldKeyPressed(SDLK_a);
  PushKeyEvent(SDL_KEYUP, SDLK_LCTRL);
}

EMSCRIPTEN_KEEPALIVE void ClearFieldFocus() { Input::ClearFocus(); }
