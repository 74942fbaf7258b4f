// Keys that all come while one long frame lasts, as on an old tablet while speech or a picture loads.
//
//   TypeWithinOneFrame(app.App(), "2 6/8\r");   // \t, \b and \r are Tab, Backspace and Return
#pragma once

#include <SDL.h>

#include <string>

#include "engine/scenes/Application.h"

// As events of the system. The app ends with that frame.
inline void TypeWithinOneFrame(Application& app, const std::string& keys) {
  SDL_InitSubSystem(SDL_INIT_EVENTS);  // there may be no window
  auto send = [](SDL_Event event) { SDL_PushEvent(&event); };
  for (char key : keys) {
    send({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = key}}});
    if (key >= ' ') send({.text = {.type = SDL_TEXTINPUT, .text = {key}}});
    send({.key = {.type = SDL_KEYUP, .keysym = {.sym = key}}});
  }
  send({.type = SDL_QUIT});
  app.Run();
  SDL_QuitSubSystem(SDL_INIT_EVENTS);
}
