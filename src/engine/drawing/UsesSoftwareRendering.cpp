#include <SDL.h>
#include <SDL_opengl.h>

#include <string_view>

#include "engine/drawing/Window.h"

bool Window::UsesSoftwareRendering() {
  const GLubyte* name = SDL_GL_GetCurrentContext() ? glGetString(GL_RENDERER) : nullptr;
  return name && std::string_view(reinterpret_cast<const char*>(name)).starts_with("llvmpipe");
}
