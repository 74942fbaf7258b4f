// A browser brings up the keyboard only for a field of its own that gets the focus within the tap. So typing.js asks
// here what was tapped, lays an invisible field over ours, and hands on what is typed there.
#include "engine/input/DeviceKeyboard.h"

#include <emscripten.h>

#include "engine/browser/Page.h"
#include "engine/input/Keys.h"
#include "engine/input/Pointer.h"
#include "engine/input/SdlInput.h"
#include "engine/objects/Stage.h"
#include "engine/widgets/TextField.h"

bool DeviceKeyboard::IsThere() { return HasTouchKeyboard(); }

static bool HasOwnKeys() {
  for (const Ref<ReplacesDeviceKeyboard>& keys : Stage::Scene().GetAllBelow<ReplacesDeviceKeyboard>())
    if (auto* component = dynamic_cast<Component*>(keys.Get()); component && component->IsRunning()) return true;
  return false;
}

EMSCRIPTEN_KEEPALIVE bool FindField(float x, float y, float width, float height, TappedField* found) {
  const Vec2 window(width, height);
  const Ref<SceneObject> hit = Input::HitAt(WindowToCanvas({x, y}, window));
  const Ref<TextField> field = hit ? hit->GetAbove<TextField>() : Ref<TextField>();
  if (!field || !field->TakesPresses() || HasOwnKeys()) return false;
  const Rect box = field->object->BoxOnCanvas();
  const Vec2 corner = CanvasToWindow({box.Left(), box.Top()}, window);
  const Vec2 opposite = CanvasToWindow({box.Right(), box.Bottom()}, window);
  const Ref<ChoosesDeviceKeyboard> chooser = field->object->GetAbove<ChoosesDeviceKeyboard>();
  *found = {corner.x,
            corner.y,
            opposite.x - corner.x,
            opposite.y - corner.y,
            chooser ? int(chooser->KeyboardLayout()) : 0,
            field->Kind() == FieldKind::Password};
  return true;
}

EMSCRIPTEN_KEEPALIVE void FieldTyped(const char* text) { Input::CharactersTyped(text); }

EMSCRIPTEN_KEEPALIVE void FieldKey(int code) {
  Input::KeyPressed(Key(code));
  Input::KeyReleased(Key(code));
}

EMSCRIPTEN_KEEPALIVE bool IsTyping() { return bool(Input::Focus()); }
EMSCRIPTEN_KEEPALIVE void EndTyping() { Input::ClearFocus(); }
