#include "engine/input/DeviceKeyboard.h"

#include "engine/input/SdlInput.h"

bool DeviceKeyboard::IsAvailable() { return false; }
bool DeviceKeyboard::IsVisible() { return false; }

void DeviceKeyboard::SetTextInputRect(const Rect& field) {
  SDL_Window* window = SDL_GetKeyboardFocus();
  if (!window) return;
  int width = 0, height = 0;
  SDL_GetWindowSize(window, &width, &height);
  const Vec2 windowSize = {float(width), float(height)};
  const Vec2 topLeft = CanvasToWindow({field.Left(), field.Top()}, windowSize);
  const Vec2 bottomRight = CanvasToWindow({field.Right(), field.Bottom()}, windowSize);
  const Vec2 fieldSize = bottomRight - topLeft;
  const SDL_Rect rect = {int(topLeft.x), int(topLeft.y), int(fieldSize.x), int(fieldSize.y)};
  SDL_SetTextInputRect(&rect);
}
