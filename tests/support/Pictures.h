// Each call runs the screen check, and the test fails for every problem found. The picture itself is only drawn if the
// environment variable PICTURES names a folder.
#pragma once

#include <string>

#include "engine/scenes/Application.h"

Window::Kind TestWindowKind();  // returns a kind that can only draw if PICTURES is set
void CheckScreen(Application& app, const std::string& name);
// The same in each of the three window shapes. Restores the window's size afterwards.
void CheckScreenInAllShapes(Application& app, const std::string& name);
