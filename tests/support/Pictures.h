// Where a test keeps a picture, the screen check looks at the screen, and the test fails for what it finds. The
// picture itself is drawn only with PICTURES=folder in the environment.
#pragma once

#include <string>

#include "engine/scenes/Application.h"

Window::Kind WindowOfTests();  // one that can draw, if pictures are wanted
void KeepPicture(Application& app, const std::string& name);
// The same in each of the three shapes of window; afterwards the window is as it was.
void KeepPictureInAllShapes(Application& app, const std::string& name);
