#include "engine/input/DeviceKeyboard.h"

#include "engine/input/SdlInput.h"

bool DeviceKeyboard::IsAvailable() { return false; }
bool DeviceKeyboard::IsVisible() { return false; }

void DeviceKeyboard::SetTextInputRect(const Rect& field) {
  SDL_Window* window = SDL_GetKeyboardFocus();
  if (!window) return;
  int width = 0, height = 0;
  SDL_GetWindowSize(window, &width, &height);
  const Vec2 size = {float(width), float(height)};
  const Vec2 corner = CanvasToWindow({field.Left(), field.Top()}, size);
  const Vec2 opposite = CanvasToWindow({field.Right(), field.Bottom()}, size);
  const SDL_Rect place = {int(corner.x), int(corner.y), int(opposite.x - corner.x), int(opposite.y - corner.y)};
  SDL_SetTextInputRect(&place);
}
