// Runs the screen check, and fails the test for every problem found. If the environment variable PICTURES names a
// folder, also saves a picture of the screen there.
#pragma once

#include <string>

#include "engine/scenes/Application.h"

Window::Kind TestWindowKind();  // returns a kind that can only draw if PICTURES is set
void CheckScreen(Application& app, const std::string& name);
// Checks the screen in each of the three window shapes. Restores the window's size afterwards.
void CheckScreenInAllShapes(Application& app, const std::string& name);
