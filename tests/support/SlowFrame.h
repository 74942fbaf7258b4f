// Sends keys that all arrive during one long frame, as on an old tablet that is loading speech or a picture.
//
//   TypeWithinOneFrame(app.App(), "2 6/8\r");   // \t, \b and \r are Tab, Backspace and Return
#pragma once

#include <SDL.h>

#include <string>

#include "engine/scenes/Application.h"

// Sends system events, the last of which quits the app, so it only runs one frame.
inline void TypeWithinOneFrame(Application& app, const std::string& keys) {
  SDL_InitSubSystem(SDL_INIT_EVENTS);  // without a window, the events may not be initialised yet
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
